import type { Page } from 'playwright';
import { answerTime, questionFrom } from './askHost';
import type { BenchContext } from './benchContext';
import type { Result } from './report';
import { interleaved } from './samples';

const rounds = 7;

/** 50,000 files: the page starts with all of them, against fetching and reading the same list alone. */
export async function* largeVault(context: BenchContext): AsyncGenerator<Result> {
  const vault = await context.vault(50_000);
  /** Nothing is left over from the round before in a new page. */
  const inNewPage = async (measure: (page: Page) => Promise<number>) => {
    const page = await context.newPage();
    await page.goto(`${vault.address}content.html`);
    const time = await measure(page);
    await page.context().close();
    return time;
  };
  const samples = await interleaved(
    rounds,
    () => inNewPage((page) => page.evaluate(initTime)),
    () => inNewPage(async (page) => answerTime(page, [await questionFrom(page, 'tree')])),
  );
  yield { name: 'start with 50,000 files', unit: 'ms', ...samples, limit: { ratio: 1.5 } };
}

/** Runs in the page. The tree is there when `init` returns. */
async function initTime(): Promise<number> {
  const options = await (await fetch('./host/session')).json();
  const start = performance.now();
  orvuContent.init(options);
  return performance.now() - start;
}
