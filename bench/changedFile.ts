/*
 * Rewrites an open note on disk, waits until the page shows the new text, and collects what was
 * recorded of the page's talk with the host meanwhile. The recorded questions are then sent again
 * on their own as the measure to compare with, so a replay depends on the change before it.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { answerTime } from './askHost';
import type { BenchContext } from './benchContext';
import { startedPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';

const rounds = 15;

/**
 * Another program changes the open note, one of 50,000: against what the page asks of the host then, asked alone. The rest
 * is for drawing the new text.
 */
export async function* changedFile(context: BenchContext): AsyncGenerator<Result> {
  const vault = await context.vault(50_000);
  const [path = ''] = vault.paths;
  const page = await startedPage(context, vault);
  await page.evaluate((path) => orvuContent.mount({ path, surface: 'markdown', editable: true }), path);
  let questions: readonly string[] = [];
  const readTrees: number[] = [];

  async function change(round: number): Promise<number> {
    // The number of the round makes each text new, so the wait below can't end on the text of the
    // round before.
    const text = `Changed ${round} times`;
    // Cleared before the write, so that earlier calls don't count towards this change.
    await page.evaluate(() => Object.assign(hostTalk, { calls: [], listening: 0 }));
    writeFileSync(join(vault.folder, path), `${text}\n\n`.repeat(10));
    await page.getByText(text).first().waitFor();
    const { calls, listening } = await page.evaluate(() => hostTalk);
    questions = calls;
    // The highest count of the rounds is reported, so a single read of the tree in one of them
    // shows.
    readTrees.push(calls.filter((question) => question.includes('"method":"tree"')).length);
    return listening;
  }

  const samples = await interleaved(rounds, change, () => answerTime(page, questions));
  await page.context().close();
  yield* [
    { name: 'shown anew, 50,000 in the vault', unit: 'ms', ...samples, limit: { ratio: 2 } },
    { name: 'whole lists read', unit: 'calls', ours: [Math.max(...readTrees)], limit: { most: 0 } },
  ];
}
