import type { Page } from 'playwright';
import type { BenchContext, MeasuredVault } from './benchContext';
import { beAPhone } from './longList';
import { noteOpenTime } from './longNote';
import { startedPage } from './pages';
import type { Result } from './report';
import { slowDown } from './slowPhone';

const rounds = 3;
/** Four thousand pixels a second: a fast fling. */
const fling = { distance: 8000, speed: 4000 };
/** Until a new reader scrolls. */
const lookMs = 1500;
/** Pixels at the lower edge that may be empty between two paragraphs. */
const mostEmpty = 60;

/**
 * How many frames of a fast fling are white at their lower edge, since what is to stand there isn't drawn yet. The page may
 * answer each frame in time and still be late: phones scroll without asking it.
 */
export async function emptyFrames(context: BenchContext, vault: MeasuredVault, path: string): Promise<Result> {
  const eyes = await context.newPage();
  const counts: number[] = [];
  for (let round = 0; round < rounds; round++) {
    const page = await startedPage(context, vault);
    await page.evaluate(noteOpenTime, path);
    await beAPhone(page);
    await slowDown(page);
    await page.waitForTimeout(lookMs);
    const frames = await flingFrames(page);
    await page.context().close();
    counts.push(await eyes.evaluate(countEmpty, { frames, mostEmpty }));
  }
  await eyes.context().close();
  return { name: 'white frames in a first fling', unit: '', ours: counts, limit: { most: 10 } };
}

/** What was on the screen while the note was flung, as pictures in base 64. */
async function flingFrames(page: Page): Promise<readonly string[]> {
  const session = await page.context().newCDPSession(page);
  const frames: string[] = [];
  session.on('Page.screencastFrame', ({ data, sessionId }) => {
    frames.push(data);
    void session.send('Page.screencastFrameAck', { sessionId }).catch(() => {});
  });
  await session.send('Page.startScreencast', { format: 'jpeg', quality: 40, maxWidth: 195, maxHeight: 422 });
  await session.send('Input.synthesizeScrollGesture', {
    x: 200,
    y: 500,
    yDistance: -fling.distance,
    speed: fling.speed,
    gestureSourceType: 'mouse',
  });
  await session.send('Page.stopScreencast');
  return frames;
}

/** Runs in a page of its own. */
async function countEmpty({
  frames,
  mostEmpty,
}: {
  readonly frames: readonly string[];
  readonly mostEmpty: number;
}): Promise<number> {
  let count = 0;
  for (const frame of frames) {
    const picture = await createImageBitmap(await (await fetch(`data:image/jpeg;base64,${frame}`)).blob());
    const { width, height } = picture;
    const canvas = new OffscreenCanvas(width, height).getContext('2d');
    canvas?.drawImage(picture, 0, 0);
    // The pictures are half as large as the screen.
    const rows = mostEmpty / 2;
    const pixels = canvas?.getImageData(0, height - rows, width, rows).data ?? new Uint8ClampedArray();
    const greens = pixels.filter((_, index) => index % 4 === 1);
    if (Math.max(...greens) - Math.min(...greens) < 28) count++;
  }
  return count;
}
