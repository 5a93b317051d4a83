import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import type { CanvasFile } from '../src/bridge/records/boards';
import type { BenchContext, MeasuredVault } from './benchContext';
import { bundled, emptyPage, startedPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';

const cardCount = 5000;
const columns = 50;
const rounds = 4;
const frames = 60;

/** To be in sight at the smallest zoom, the cards have to be small. `anchor` is the card that is looked at. */
const views = [
  { name: 'close up', path: 'near.canvas', width: 260, height: 120, gap: 60, anchor: 'n2525' },
  { name: 'whole board', path: 'far.canvas', width: 40, height: 40, gap: 22, anchor: null },
] as const;

type View = (typeof views)[number];
type Motion = 'pan' | 'pinch';

/** Cards in rows, each with an edge to the one above. */
export function makeBoard({ width, height, gap }: Readonly<Record<'width' | 'height' | 'gap', number>>): CanvasFile {
  const nodes = Array.from({ length: cardCount }, (_, index) => ({
    id: `n${index}`,
    type: 'text' as const,
    text: `## Card ${index}\nA line of **text** on it.`,
    x: (index % columns) * (width + gap),
    y: Math.floor(index / columns) * (height + gap),
    width,
    height,
  }));
  const edges = nodes.map(({ id }, index) => ({
    id: `e${index}`,
    fromNode: id,
    toNode: `n${index < columns ? index + 1 : index - columns}`,
  }));
  return { nodes, edges };
}

/** A board of 5,000 cards and as many edges, against the same boxes and lines as plain elements under one transform. */
export async function* largeBoard(context: BenchContext): AsyncGenerator<Result> {
  const folder = context.newFolder();
  for (const view of views) writeFileSync(join(folder, view.path), JSON.stringify(makeBoard(view)));
  writeFileSync(join(folder, 'between.md'), 'A line\n');
  const vault = await context.serve(folder);
  for (const view of views) yield* measureView(context, vault, view);
}

async function* measureView(context: BenchContext, vault: MeasuredVault, view: View): AsyncGenerator<Result> {
  const page = await startedPage(context, vault);
  const plain = await emptyPage(context, vault);
  await plain.evaluate(await bundled(context, 'plainBoard.ts'));
  const text = JSON.stringify(makeBoard(view));
  const opening = await interleaved(
    rounds,
    () => page.evaluate(openBoard, view),
    () => plain.evaluate(({ text, anchor }) => showPlainBoard(text, anchor), { text, anchor: view.anchor }),
  );
  yield { name: `${view.name}, opening`, unit: 'ms', ...opening, limit: { ratio: 3 } };

  for (const motion of ['pan', 'pinch'] as const) {
    const { ours, peer } = await interleaved(
      rounds,
      async () => {
        // Until the camera of the round before is saved: that is no call of this pan.
        await page.waitForTimeout(1500);
        return move(page, motion);
      },
      () => move(plain, motion),
    );
    const name = `${view.name}, ${motion}`;
    const times = { ours: ours.map(({ frameMs }) => frameMs), peer: peer.map(({ frameMs }) => frameMs) };
    yield { name: `${name}, from frame to frame`, unit: 'ms', ...times, limit: { ratio: 1.05 } };
    if (motion === 'pan') {
      // What a pan sets off comes in every round.
      const calls = Math.min(...ours.map((moved) => moved.calls));
      yield { name: `${name}, host calls`, unit: '', ours: [calls], limit: { most: 0 } };
    }
  }
  for (const each of [page, plain]) await each.context().close();
}

/** Runs in the page. Gives the milliseconds from `mount` until the cards are painted. */
async function openBoard({ path, anchor }: View): Promise<number> {
  orvuContent.mount({ path: 'between.md', surface: 'markdown', editable: false });
  await painted();
  const start = performance.now();
  orvuContent.mount({ path, surface: 'canvas', editable: false, anchor });
  do await painted();
  while (!document.querySelector('.orvu-canvas-card'));
  return performance.now() - start;
}

function move(page: Page, motion: Motion) {
  return page.evaluate(moveFingers, { motion, frames });
}

/** Runs in the page: fingers move a step a frame, there and back. */
async function moveFingers({ motion, frames }: { readonly motion: Motion; readonly frames: number }) {
  const board = document.querySelector('.orvu-canvas');
  const send = (type: string, way: number) => {
    const heights = motion === 'pan' ? [750 - 700 * way] : [360 - 50 * way, 480 + 50 * way];
    heights.forEach((clientY, finger) => {
      const init = { pointerId: 100 + finger, pointerType: 'touch', isPrimary: finger === 0, clientX: 195, clientY };
      board?.dispatchEvent(new PointerEvent(type, init));
    });
  };
  const callsSoFar = () => globalThis.hostTalk?.calls.length ?? 0;
  send('pointerdown', 0);
  const start = await new Promise(requestAnimationFrame);
  const callsBefore = callsSoFar();
  let now = start;
  for (let frame = 1; frame <= frames; frame++) {
    send('pointermove', Math.sin((Math.PI * frame) / frames));
    now = await new Promise(requestAnimationFrame);
  }
  const calls = callsSoFar() - callsBefore;
  send('pointerup', 0);
  return { frameMs: (now - start) / frames, calls };
}
