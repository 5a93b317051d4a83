import { canvasSettings } from '../boardSettings';
import { placedNodes } from '../document/readCanvas';
import type { BoardSession, SnapGuide } from '../session';
import { withGroupContents } from '../subBoard';
import type { Rect } from './rects';
import type { MovingSides } from './resizeRect';

/** In world units; null for what is switched off. */
interface SnapSettings {
  /** How near another card has to be. */
  readonly objects: number | null;
  readonly grid: number | null;
}

type Axis = SnapGuide['axis'];

/** What moves a value to its place; `at` is the line of another card that it meets there. */
interface Snap {
  readonly by: number;
  readonly at?: number;
}

const snapGridStep = 20;
const snapDistancePx = 6;

/** Null when nothing snaps, as while Space is held. */
function snapSettings({ held, camera }: BoardSession): SnapSettings | null {
  const { snapGrid, snapObjects } = canvasSettings.peek();
  if (held.space || !(snapGrid || snapObjects)) return null;
  return {
    objects: snapObjects ? snapDistancePx / camera.view.peek().zoom : null,
    grid: snapGrid ? snapGridStep : null,
  };
}

function movingIds({ store }: BoardSession): ReadonlySet<string> {
  return new Set(withGroupContents(placedNodes(store.doc.peek()), store.selection.peek().nodes).map(({ id }) => id));
}

/** The cards in sight that can be snapped to; unless told otherwise, all but those that move with the selection. */
function snapCandidates(session: BoardSession, excluded = movingIds(session)): Rect[] {
  const view = session.camera.viewport();
  return [...session.scene.groups.peek(), ...session.scene.nodes.peek()].filter(
    ({ id, x, y, width, height }) =>
      x <= view.x + view.width &&
      x + width >= view.x &&
      y <= view.y + view.height &&
      y + height >= view.y &&
      !excluded.has(id),
  );
}

function anchors({ x, y, width, height }: Rect, axis: Axis): [start: number, centre: number, end: number] {
  return axis === 'x' ? [x, x + width / 2, x + width] : [y, y + height / 2, y + height];
}

/** The nearest pair of a value and an anchor of a candidate wins. Without one, the first value goes to the grid. */
function snapAxis(values: readonly number[], axis: Axis, candidates: readonly Rect[], settings: SnapSettings): Snap {
  const { objects, grid } = settings;
  const lines = candidates.flatMap((candidate) => anchors(candidate, axis));
  let best: Snap | null = null;
  for (const value of values) {
    for (const at of lines) {
      const gap = Math.abs(at - value);
      if (objects !== null && gap <= objects && (!best || gap < Math.abs(best.by))) best = { by: at - value, at };
    }
  }
  const [first = 0] = values;
  return best ?? { by: grid === null ? 0 : Math.round(first / grid) * grid - first };
}

/** The line of a snap to a card, as long as the rectangle and all candidates that lie on it. */
function guidesOf({ at }: Snap, axis: Axis, rect: Rect, candidates: readonly Rect[]): SnapGuide[] {
  if (at === undefined) return [];
  const met = candidates.filter((other) => anchors(other, axis).some((anchor) => Math.abs(anchor - at) < 0.5));
  const ends = [rect, ...met].flatMap((each) => anchors(each, axis === 'x' ? 'y' : 'x'));
  return [{ axis, at, from: Math.min(...ends), to: Math.max(...ends) }];
}

/** Corrects a move of a rectangle, so that it lines up with other cards or else with the grid. */
export function snapMove(
  session: BoardSession,
  rect: Rect,
  dx: number,
  dy: number,
  excluded?: ReadonlySet<string>,
): { readonly dx: number; readonly dy: number; readonly guides: readonly SnapGuide[] } {
  const settings = snapSettings(session);
  if (!settings) return { dx, dy, guides: [] };
  const candidates = settings.objects === null ? [] : snapCandidates(session, excluded);
  const moved = { ...rect, x: rect.x + dx, y: rect.y + dy };
  const x = snapAxis(anchors(moved, 'x'), 'x', candidates, settings);
  const y = snapAxis(anchors(moved, 'y'), 'y', candidates, settings);
  const snapped = { ...moved, x: moved.x + x.by, y: moved.y + y.by };
  const guides = [...guidesOf(x, 'x', snapped, candidates), ...guidesOf(y, 'y', snapped, candidates)];
  return { dx: dx + x.by, dy: dy + y.by, guides };
}

/** Snaps each moving side of the card `id` by itself. The answer may be smaller than a card can be. */
export function snapResize(
  session: BoardSession,
  rect: Rect,
  sides: MovingSides,
  id: string,
): { readonly rect: Rect; readonly guides: readonly SnapGuide[] } {
  const settings = snapSettings(session);
  if (!settings) return { rect, guides: [] };
  const candidates = settings.objects === null ? [] : snapCandidates(session, new Set([id]));
  const snapSide = (side: keyof MovingSides, axis: Axis, value: number) => {
    const snap = sides[side] ? snapAxis([value], axis, candidates, settings) : { by: 0 };
    return { snap, axis, value: value + snap.by };
  };
  const left = snapSide('left', 'x', rect.x);
  const right = snapSide('right', 'x', rect.x + rect.width);
  const top = snapSide('top', 'y', rect.y);
  const bottom = snapSide('bottom', 'y', rect.y + rect.height);
  const snapped = { x: left.value, y: top.value, width: right.value - left.value, height: bottom.value - top.value };
  const guides = [left, right, top, bottom].flatMap(({ snap, axis }) => guidesOf(snap, axis, snapped, candidates));
  return { rect: snapped, guides };
}
