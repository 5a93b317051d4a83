import '../../src/design/sheets/app.css';
import { expect } from 'vitest';
import { cdp } from 'vitest/browser';
import { host } from './pageHost';
import { filePathSet } from '../../src/bridge/vaultTree';
import { activeCanvasSession } from '../../src/canvas/activeBoard';
import type { Point } from '../../src/canvas/geometry/rects';
import { orvuContent } from '../../src/shell/orvuContent';

let boardCount = 0;

/** A text card that says its id. */
export function card(id: string, x = 0, y = 0, more: object = {}) {
  return { id, type: 'text', text: id, x, y, width: 200, height: 100, ...more };
}

/** The first element of the page that matches, once there is one. */
export async function shown<Found extends Element = HTMLElement>(selector: string): Promise<Found> {
  await expect.poll(() => document.querySelector(selector), { message: selector }).not.toBeNull();
  const found = document.querySelector<Found>(selector);
  if (!found) throw new Error(`${selector} is gone`);
  return found;
}

/** Writes a board under a new name, and waits until the page knows the file. */
export async function writeBoard(board: object | string, path = `board ${++boardCount}.canvas`): Promise<string> {
  host.files.write(path, typeof board === 'string' ? board : JSON.stringify(board));
  await expect.poll(() => filePathSet.value.has(path)).toBe(true);
  return path;
}

/** Shows a board as the screen, and answers its session once the cards are there. */
export async function openBoard(board: object, options: { editable?: boolean; anchor?: string; path?: string } = {}) {
  const path = await writeBoard(board, options.path);
  orvuContent.mount({ path, surface: 'canvas', editable: options.editable ?? true, anchor: options.anchor ?? null });
  await shown('.orvu-canvas-world');
  const session = activeCanvasSession.value;
  if (!session) throw new Error('No board is open');
  return session;
}

/** Real fingers, in the page's pixels. "touchEnd" without points lifts them all. */
export async function touch(type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: Point[]): Promise<void> {
  const { left = 0, top = 0 } = window.frameElement?.getBoundingClientRect() ?? {};
  const touchPoints = points.map(({ x, y }, id) => ({ x: left + x, y: top + y, id }));
  await cdp().send('Input.dispatchTouchEvent', { type, touchPoints });
}
