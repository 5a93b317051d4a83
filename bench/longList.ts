import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright';
import type { BenchContext } from './benchContext';
import { bundled } from './pages';
import type { ListKind } from './pages/longList';
import type { Result } from './report';
import { interleaved, quantile } from './samples';
import { slowDown } from './slowPhone';

/** Of two rounds, one with a hiccup of the machine would decide. */
const rounds = 3;
const frames = 100;
/** Four thousand pixels a second: a fast fling. */
const pixelsInFrame = 67;
const restMs = 300;

/** A frame at sixty a second, and two, in which one was dropped. Chromium reports them to a tenth. */
const frameMs = 17;
const droppedFrameMs = 34;

interface Scrolled {
  readonly nineOfTen: number;
  readonly longest: number;
}

/** A list of 50,000 rows that only draws what is in view, against a native scroller with the rows that pass by. */
export async function* longList(context: BenchContext): AsyncGenerator<Result> {
  const script = await bundled(context, 'longList.tsx');
  yield* await scrollAgainstPlain(context, script, (page, kind) => page.evaluate((kind) => showLongList(kind), kind));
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

/**
 * Scrolls a list of ours and a plain one in turn, both as on a phone whose processor takes four times as long, and closes
 * their pages. `scroller` is a selector for both.
 */
export async function compareScrolling(
  windowed: Page,
  plain: Page,
  scroller: string,
  beforeRound?: () => Promise<unknown>,
): Promise<readonly Result[]> {
  for (const page of [windowed, plain]) {
    await beAPhone(page);
    await slowDown(page);
  }
  const { ours, peer } = await interleaved(
    rounds,
    async () => {
      await beforeRound?.();
      return scroll(windowed, scroller);
    },
    () => scroll(plain, scroller),
    rounds,
  );
  for (const page of [windowed, plain]) await page.context().close();
  const samplesOf = (figure: keyof Scrolled) => ({
    unit: 'ms',
    ours: ours.map((scrolled) => scrolled[figure]),
    peer: peer.map((scrolled) => scrolled[figure]),
  });
  return [
    { name: 'nine of ten frames on a slow phone', ...samplesOf('nineOfTen'), limit: { most: frameMs } },
    { name: 'the longest frame there', ...samplesOf('longest'), limit: { most: droppedFrameMs } },
  ];
}

/** The peer of a screen's long list: a native scroller with the rows that pass by. */
export async function plainListPage(context: BenchContext): Promise<Page> {
  const page = await styledPage(context, await bundled(context, 'longList.tsx'));
  await page.evaluate(() => showLongList('plain'));
  return page;
}

/** Lays the page out and scrolls it as a phone's browser does: with thin scrollbars that take no room, say. */
export async function beAPhone(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const size = page.viewportSize() ?? { width: 390, height: 844 };
  await session.send('Emulation.setDeviceMetricsOverride', { ...size, deviceScaleFactor: 2, mobile: true });
}

/** An empty page with the sheets of lists, in which a script has run. */
async function styledPage(context: BenchContext, script: string): Promise<Page> {
  const page = await context.newPage();
  await page.setContent('<!doctype html><meta name="viewport" content="width=device-width">');
  for (const sheet of ['tokens', 'layout', 'components']) {
    await page.addStyleTag({ content: readFileSync(join(context.project, 'dist', `${sheet}.css`), 'utf8') });
  }
  await page.evaluate(script);
  return page;
}

async function scroll(page: Page, selector: string): Promise<Scrolled> {
  const times = await page.evaluate(scrollFrames, { selector, frames, pixelsInFrame, restMs });
  return { nineOfTen: quantile(times, 0.9), longest: Math.max(...times) };
}

/**
 * Runs in the page: scrolls a step a frame, from the top. Gives the milliseconds from each frame to the next. The leap back
 * to the top, which draws all rows at once, doesn't count: it is none of the steps.
 */
function scrollFrames({
  selector,
  frames,
  pixelsInFrame,
  restMs,
}: {
  readonly selector: string;
  readonly frames: number;
  readonly pixelsInFrame: number;
  readonly restMs: number;
}): Promise<number[]> {
  const scroller = document.querySelector(selector);
  return new Promise((resolve) => {
    const times: number[] = [];
    const step = (now: number, frame: number) => {
      if (frame === frames) resolve(times);
      else {
        scroller?.scrollTo(0, frame * pixelsInFrame);
        requestAnimationFrame((next) => {
          times.push(next - now);
          step(next, frame + 1);
        });
      }
    };
    scroller?.scrollTo(0, 0);
    setTimeout(() => requestAnimationFrame((now) => step(now, 0)), restMs);
  });
}
