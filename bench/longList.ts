import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import type { BenchContext } from './benchContext';
import { mainThreadTime } from './mainThread';
import { bundled } from './pages';
import type { ListKind } from './pages/longList';
import type { Result } from './report';
import { interleaved } from './samples';

const rounds = 6;
const frames = 150;
/** Eight thousand pixels a second. */
const pixelsInFrame = 133;

/** What is left of a frame on a phone, whose processor takes four times as long. */
const quarterFrameMs = 4;

interface Scrolled {
  readonly betweenFrames: number;
  readonly onMainThread: number;
}

/** A list of 50,000 rows that only draws what is in view, against a native scroller with the rows that pass by. */
export async function longList(context: BenchContext): Promise<readonly Result[]> {
  const script = await bundled(context, 'longList.tsx');
  return scrollAgainstPlain(context, script, (page, kind) => page.evaluate((kind) => showLongList(kind), kind));
}

/** Scrolls the two lists that `show` draws with a script of `bench/pages/`, and compares their frames. */
export async function scrollAgainstPlain(
  context: BenchContext,
  script: string,
  show: (page: Page, kind: ListKind) => Promise<void>,
  scroller = 'main',
): Promise<readonly Result[]> {
  const [windowed, plain] = [await styledPage(context, script), await styledPage(context, script)];
  await show(windowed, 'windowed');
  await show(plain, 'plain');
  return compareScrolling(windowed, plain, scroller);
}

/** Scrolls a list of ours and a plain one in turn, and closes their pages. `scroller` is a selector for both. */
export async function compareScrolling(
  windowed: Page,
  plain: Page,
  scroller: string,
  beforeRound?: () => Promise<unknown>,
): Promise<readonly Result[]> {
  const { ours, peer } = await interleaved(
    rounds,
    async () => {
      await beforeRound?.();
      return scroll(windowed, scroller);
    },
    () => scroll(plain, scroller),
  );
  for (const page of [windowed, plain]) await page.context().close();
  const samplesOf = (figure: keyof Scrolled) => ({
    unit: 'ms',
    ours: ours.map((scrolled) => scrolled[figure]),
    peer: peer.map((scrolled) => scrolled[figure]),
  });
  return [
    { name: 'from frame to frame', ...samplesOf('betweenFrames'), limit: { ratio: 1.05 } },
    { name: 'main thread in a frame', ...samplesOf('onMainThread'), limit: { most: quarterFrameMs } },
  ];
}

/** The peer of a screen's long list: a native scroller with the rows that pass by. */
export async function plainListPage(context: BenchContext): Promise<Page> {
  const page = await styledPage(context, await bundled(context, 'longList.tsx'));
  await page.evaluate(() => showLongList('plain'));
  return page;
}

/** An empty page with the sheets of lists, in which a script has run. */
async function styledPage(context: BenchContext, script: string): Promise<Page> {
  const page = await context.newPage();
  for (const sheet of ['tokens', 'layout', 'components']) {
    await page.addStyleTag({ content: readFileSync(join(context.project, 'dist', `${sheet}.css`), 'utf8') });
  }
  await page.evaluate(script);
  return page;
}

async function scroll(page: Page, selector: string): Promise<Scrolled> {
  let elapsed = 0;
  const spent = await mainThreadTime(page, async () => {
    elapsed = await page.evaluate(scrollFrames, { selector, frames, pixelsInFrame });
  });
  return { betweenFrames: elapsed / frames, onMainThread: spent / frames };
}

/** Runs in the page: scrolls a step a frame, from the top. Gives the milliseconds from the first frame to the last. */
function scrollFrames({
  selector,
  frames,
  pixelsInFrame,
}: {
  readonly selector: string;
  readonly frames: number;
  readonly pixelsInFrame: number;
}): Promise<number> {
  const scroller = document.querySelector(selector);
  return new Promise((resolve) => {
    let start = 0;
    const step = (now: number, frame: number) => {
      if (frame === 0) start = now;
      if (frame === frames) resolve(now - start);
      else {
        scroller?.scrollTo(0, frame * pixelsInFrame);
        requestAnimationFrame((next) => step(next, frame + 1));
      }
    };
    requestAnimationFrame((now) => step(now, 0));
  });
}
