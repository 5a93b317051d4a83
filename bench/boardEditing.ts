/*
 * Measures how leading a pointer over a large board compares with the same movement on a small
 * cut-out of it. Both boards are written to one folder and opened in a page each, and for each
 * motion the two pages run the same synthetic pointer path. A run gives two numbers, the time from
 * frame to frame and the work within a frame, which become two results.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import type { BenchContext, MeasuredVault } from './benchContext';
import { makeBoard } from './largeBoard';
import { startedPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';

const rounds = 4;
/** The card that is looked at and dragged. */
const anchor = 'n2525';

/**
 * A run has `frames` times `pointsPerFrame` points: 60 for the mouse, and 125 * 16 = 2,000 for the
 * pen.
 */
const motions = [
  { name: 'dragging a card', pointerType: 'mouse', frames: 60, pointsPerFrame: 1 },
  { name: 'a stroke of 2,000 points', pointerType: 'pen', frames: 125, pointsPerFrame: 16 },
] as const;

type Motion = (typeof motions)[number];

/** Dragging and drawing among 5,000 cards, against the same among the 50 of them around the dragged one. */
export async function* boardEditing(context: BenchContext): AsyncGenerator<Result> {
  const large = makeBoard({ width: 260, height: 120, gap: 60 });
  // A row has 50 cards, so the remainder is the column. Columns 23 to 27 of rows 45 to 54 stay: 5
  // * 10 = 50 cards, with `n2525` (row 50, column 25) among them.
  const nodes = large.nodes.filter((_, index) => Math.abs((index % 50) - 25) <= 2 && index >= 2250 && index < 2750);
  const edges = large.edges.filter(({ fromNode }) => nodes.some(({ id }) => id === fromNode));
  const folder = context.newFolder();
  writeFileSync(join(folder, 'large.canvas'), JSON.stringify(large));
  writeFileSync(join(folder, 'small.canvas'), JSON.stringify({ nodes, edges }));
  const vault = await context.serve(folder);
  yield* measure(context, vault);
}

async function pageWithBoard(context: BenchContext, vault: MeasuredVault, path: string): Promise<Page> {
  const page = await startedPage(context, vault);
  await page.evaluate((at) => orvuContent.mount({ ...at, surface: 'canvas', editable: true }), { path, anchor });
  // `leadPointer` looks up the same element and throws without it.
  await page.waitForSelector(`[data-canvas-node="${anchor}"]`);
  return page;
}

async function* measure(context: BenchContext, vault: MeasuredVault): AsyncGenerator<Result> {
  const large = await pageWithBoard(context, vault, 'large.canvas');
  const small = await pageWithBoard(context, vault, 'small.canvas');
  for (const motion of motions) {
    const run = (page: Page) => async () => {
      // Until the round before is saved, which has had the other page's round for it, too.
      await page.waitForTimeout(500);
      return page.evaluate(leadPointer, { ...motion, anchor });
    };
    const { ours, peer } = await interleaved(rounds, run(large), run(small));
    // Both numbers come from the same runs, so one series of rounds is split into two rows.
    const row = (name: string, key: 'frameMs' | 'workMs', ratio: number): Result => ({
      name: `${motion.name}, ${name}`,
      unit: 'ms',
      ours: ours.map((sample) => sample[key]),
      peer: peer.map((sample) => sample[key]),
      limit: { ratio },
    });
    yield row('from frame to frame', 'frameMs', 1.05);
    yield row('work of a frame', 'workMs', 2);
  }
  for (const page of [large, small]) await page.context().close();
}

/** Runs in the page: a pointer goes down on the card and once around a loop. A pen draws, whatever the tool. */
async function leadPointer({ pointerType, frames, pointsPerFrame, anchor }: Motion & { readonly anchor: string }) {
  const card = document.querySelector(`[data-canvas-node="${anchor}"]`);
  const board = card?.closest('.orvu-canvas');
  if (!card || !board) throw new Error('The card is not shown');
  const { x, y } = card.getBoundingClientRect();
  const eventAt = (type: string, point: number, coalescedEvents: PointerEvent[] = []) => {
    // Sideways the angle counts double, which gives a figure of eight: point 15 of 60 is a quarter
    // turn, 0 across and 240 down. The last point falls on the first, so the pointer is released
    // where it went down.
    const angle = (2 * Math.PI * point) / (frames * pointsPerFrame);
    const place = { clientX: x + 100 + 120 * Math.sin(2 * angle), clientY: y + 60 + 240 * Math.sin(angle) };
    return new PointerEvent(type, {
      ...place,
      pointerId: 100,
      pointerType,
      pressure: 0.5,
      bubbles: true,
      coalescedEvents,
    });
  };
  const { port1, port2 } = new MessageChannel();
  card.dispatchEvent(eventAt('pointerdown', 0));
  await painted();
  // The loop starts from an animation frame, so the first step is sent at the beginning of a frame
  // and `now - start` runs from one frame's timestamp to another's.
  const start = await new Promise(requestAnimationFrame);
  let [now, work] = [start, 0];
  for (let frame = 0; frame < frames; frame++) {
    const first = frame * pointsPerFrame + 1;
    const steps = Array.from({ length: pointsPerFrame }, (_, step) => eventAt('pointermove', first + step));
    const before = performance.now();
    // The event stands at the last of the points it gathers: for the pen, points 1 to 16 in the
    // first frame and 1,985 to 2,000 in the last.
    board.dispatchEvent(eventAt('pointermove', first + pointsPerFrame - 1, steps));
    // A message sent from an animation frame arrives when that frame is painted.
    await new Promise((resolve) => {
      port1.onmessage = resolve;
      port2.postMessage(null);
    });
    // Taken before the wait for the next frame, so that idle time counts in `frameMs` but not in
    // `workMs`.
    work += performance.now() - before;
    now = await new Promise(requestAnimationFrame);
  }
  // Read while the pointer is still down. A run in which the board took the movement for something
  // else throws below instead of passing for a quick one.
  const gesture = board.getAttribute('data-gesture');
  board.dispatchEvent(eventAt('pointerup', frames * pointsPerFrame));
  if (gesture !== (pointerType === 'pen' ? 'draw' : 'move')) throw new Error(`The pointer started "${gesture}"`);
  return { frameMs: (now - start) / frames, workMs: work / frames };
}
