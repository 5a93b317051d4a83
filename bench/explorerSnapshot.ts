import type { BenchContext } from './benchContext';
import { startedPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';

const rounds = 9;

/** 50,000 files: a snapshot built anew and written out, against writing out the finished one alone. */
export async function* explorerSnapshot(context: BenchContext): AsyncGenerator<Result> {
  const page = await startedPage(context, await context.vault(50_000));
  const samples = await interleaved(
    rounds,
    (round) => page.evaluate(snapshotTime, round),
    () => page.evaluate(stringifyTime),
  );
  await page.context().close();
  yield { name: '50,000 files', unit: 'ms', ...samples, limit: { ratio: 3 } };
}

/** Runs in the page. A changed setting leaves nothing of the last snapshot to use. */
function snapshotTime(round: number): number {
  orvuContent.setDeviceOverrides({ folderNoteRow: round % 2 === 0 });
  const start = performance.now();
  orvuContent.explorerSnapshot();
  return performance.now() - start;
}

/** Runs in the page. */
function stringifyTime(): number {
  const snapshot: unknown = JSON.parse(orvuContent.explorerSnapshot());
  const start = performance.now();
  JSON.stringify(snapshot);
  return performance.now() - start;
}
