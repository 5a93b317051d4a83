import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { newestPaths, recentExisting } from '../bridge/paths';
import { filePathSet, vaultFiles } from '../bridge/vaultTree';
import { isAtOrUnder, movedPath } from '../shared/pathParts';
import { stableList } from '../shared/sameItems';
import { matchesAnyGlob } from '../shared/text/globs';
import { onPathMoved, onPathTrashed } from '../state/files/pathMoves';
import { preferences } from '../state/settings/preferences';
import { maxCanvasCameras } from '../state/stateLimits';
import { patchWorkspaceState, workspaceState } from '../state/workspaceState';
import type { CanvasCamera } from '../state/workspaceStateFormat';

type Cameras = Readonly<Record<string, CanvasCamera>>;

const saveDelayMs = 500;

/** Null while they are as the workspace state has them. */
const changedCameras = signal<Cameras | null>(null);
let saveTimer: ReturnType<typeof setTimeout> | undefined;

/** Where each board was left, by its path; the one used last stands at the end. */
const canvasCameras: ReadonlySignal<Cameras> = computed(() => changedCameras.value ?? workspaceState().canvas.views);

export function canvasCamera(path: string): CanvasCamera | null {
  return canvasCameras.peek()[path] ?? null;
}

/** Makes the board the most recent one, too. Asks nothing of the host until the camera has come to rest. */
export function rememberCanvasCamera(path: string, { x, y, zoom }: CanvasCamera): void {
  const camera = { x: Math.round(x * 100) / 100, y: Math.round(y * 100) / 100, zoom: Math.round(zoom * 1e4) / 1e4 };
  const others = Object.entries(canvasCameras.peek()).filter(([other]) => other !== path);
  changedCameras.value = Object.fromEntries([...others.slice(1 - maxCanvasCameras), [path, camera]]);
  clearTimeout(saveTimer);
  saveTimer = setTimeout(saveCanvasWorkspace, saveDelayMs);
}

/** A board takes its camera along when it is moved, and leaves none to a later one of its name. */
export function startBoardCameras(): void {
  onPathMoved((from, to) => followPaths((path) => movedPath(path, from, to)));
  onPathTrashed((trashed) => followPaths((path) => (isAtOrUnder(path, trashed) ? null : path)));
}

function followPaths(newPath: (path: string) => string | null): void {
  const before = Object.entries(canvasCameras.peek());
  const after = before.flatMap(([path, camera]) => {
    const to = newPath(path);
    return to === null ? [] : [[to, camera] as const];
  });
  if (after.length === before.length && after.every(([path], index) => path === before[index]?.[0])) return;
  changedCameras.value = Object.fromEntries(after);
  saveCanvasWorkspace();
}

/** Makes a board the most recent one, if its camera is remembered. */
export function touchCanvasCamera(path: string): void {
  const camera = canvasCamera(path);
  if (camera && Object.keys(canvasCameras.peek()).at(-1) !== path) rememberCanvasCamera(path, camera);
}

/** Hands the cameras and the pen mode to the workspace state. */
export function saveCanvasWorkspace(penMode = workspaceState().canvas.penMode): void {
  clearTimeout(saveTimer);
  saveTimer = undefined;
  patchWorkspaceState({ canvas: { penMode, views: canvasCameras.peek() } });
}

/** Hands over a camera that still waits for it, before the page goes away. */
export function flushCanvasCameras(): void {
  if (saveTimer !== undefined) saveCanvasWorkspace();
}

/** Paths of the boards used last; while there are none, of those changed last. */
export const recentCanvases = stableList(() => {
  const used = recentExisting(Object.keys(canvasCameras.value), filePathSet.value);
  if (used.length > 0) return used;
  const { hiddenPaths } = preferences.value;
  return newestPaths(
    vaultFiles.value.filter(({ kind, path }) => kind === 'canvas' && !matchesAnyGlob(hiddenPaths, path)),
  );
});
