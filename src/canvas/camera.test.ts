/*
 * Checks the camera's arithmetic, how views are remembered by path, and where board settings are
 * stored, against a simulated host. The remembered cameras live at module level and carry over
 * from test to test, so the order of the tests matters. Saving is delayed, so tests flush before
 * they read the host's files.
 */
import { expect, test } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { userStatePath } from '../bridge/userFiles';
import { setVaultSettings } from '../bridge/vaultSettings';
import { notifyPathMoved, notifyPathTrashed } from '../state/files/pathMoves';
import { flushUserState, reloadUserState } from '../state/userState';
import { flushWorkspaceState, workspaceStatePath } from '../state/workspaceState';
import {
  canvasCamera,
  flushCanvasCameras,
  rememberCanvasCamera,
  startBoardCameras,
  touchCanvasCamera,
} from './boardCameras';
import { canvasSettings, patchCanvasSettings, startCanvasSettings } from './boardSettings';
import { Camera } from './camera';

setVaultSettings(host.initOptions());

/**
 * The size is set by hand, as no element is laid out here; its middle is at 200, 400. Without a
 * path nothing is remembered.
 */
function sized(path: string | null = null): Camera {
  const camera = new Camera(path === null ? null : { path });
  camera.size.value = { width: 400, height: 800 };
  return camera;
}

test('zooming stops at the limit, with the point under the fingers in its place', () => {
  const camera = sized();
  // Zoom 50 is clamped to 4, which puts the corner at 100 - 100 / 4 = 75 and 200 - 200 / 4 = 150.
  camera.zoomAt({ x: 100, y: 200 }, 50);
  expect([camera.view.value.zoom, camera.toScreen({ x: 100, y: 200 })]).toEqual([4, { x: 100, y: 200 }]);
});

test('fitting centres a rectangle and never enlarges it, at once or in a flight', async () => {
  const camera = sized();
  // An empty rectangle counts as one unit wide and high, so the zoom stays at its cap of 1.
  camera.fit({ x: 0, y: 0, width: 0, height: 0 });
  expect(camera.view.value).toEqual({ x: -200, y: -400, zoom: 1 });
  camera.fit({ x: 0, y: 0, width: 640, height: 100 }, 40, true);
  // The margins leave 400 - 2 * 40 = 320 pixels for 640 units, hence zoom 0.5; x is 320 - 200 /
  // 0.5 = -80. The flight takes several frames, so the result is polled.
  await expect.poll(() => camera.view.value).toEqual({ x: -80, y: -750, zoom: 0.5 });
});

// In the long case the whole board would need zoom 0.1, below `textZoom`, so its top is shown at
// zoom 1. In the last case even the start would reach only 368 / 3200 = 0.115, so the whole is
// kept.
test.each([
  ['whole, where that can be read', { width: 640, height: 1440 }, { x: -80, y: -80, zoom: 0.5 }],
  ['at its top, when it is long', { width: 320, height: 9000 }, { x: -40, y: -16, zoom: 1 }],
  ['at its left, when it is wide', { width: 9000, height: 720 }, { x: -16, y: -40, zoom: 1 }],
  ['whole, when a part of it is no easier to read', { width: 3200, height: 7200 }, { x: -400, y: -400, zoom: 0.1 }],
])('a board opens %s', (_, size, view) => {
  expect(sized().opening({ x: 0, y: 0, ...size })).toEqual(view);
});

test('a board opens where it was left, and a pan asks the host nothing', () => {
  const camera = sized('a.canvas');
  const calls = host.calls.length;
  camera.set({ x: 10.123, y: -3.456, zoom: 1.234567 });
  expect(host.calls).toHaveLength(calls);
  // Positions are rounded to two decimals and the zoom to four before they are remembered.
  const view = { x: 10.12, y: -3.46, zoom: 1.2346 };
  expect([camera.restored, sized('a.canvas').restored, sized('a.canvas').view.value]).toEqual([false, true, view]);
  flushCanvasCameras();
  flushWorkspaceState();
  // Matches the complete record, so no earlier test may remember a camera under another path.
  expect(JSON.parse(host.files.read(workspaceStatePath)).canvas.views).toEqual({ 'a.canvas': view });
});

test('a camera goes with its board, and a later board of the same name has none', () => {
  startBoardCameras();
  rememberCanvasCamera('plans/Untitled.canvas', { x: 1, y: 2, zoom: 0.2 });
  notifyPathMoved('plans', 'old');
  notifyPathMoved('old/Untitled.canvas', 'old/Plan.canvas');
  expect([canvasCamera('plans/Untitled.canvas'), canvasCamera('old/Plan.canvas')?.zoom]).toEqual([null, 0.2]);
  notifyPathTrashed('old');
  expect(canvasCamera('old/Plan.canvas')).toBeNull();
});

test('of too many cameras the one used longest ago is forgotten', () => {
  for (let number = 0; number <= 200; number++) {
    // Moves board 0 behind board 99 before the limit is reached, which leaves board 1 as the
    // oldest of the numbered ones.
    if (number === 100) touchCanvasCamera('0.canvas');
    rememberCanvasCamera(`${number}.canvas`, { x: 0, y: 0, zoom: 1 });
  }
  expect([0, 1, 2].map((number) => canvasCamera(`${number}.canvas`) !== null)).toEqual([true, false, true]);
});

test('the pen mode stays with the device when the other settings come from elsewhere', () => {
  startCanvasSettings();
  patchCanvasSettings({ penMode: 'on', grid: 'none' });
  flushUserState();
  const path = userStatePath('local');
  const stored = JSON.parse(host.files.read(path));
  expect([stored.canvas.grid, stored.canvas.penMode]).toEqual(['none', undefined]);
  // The new file has no `grid`, so that falls back to 'dots', while the pen mode is read from the
  // workspace state and stays 'on'.
  host.files.write(path, JSON.stringify({ ...stored, canvas: { minimap: true } }));
  reloadUserState();
  expect(canvasSettings.value).toMatchObject({ penMode: 'on', grid: 'dots', minimap: true });
});
