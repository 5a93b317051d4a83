/*
 * Runs the chosen measurements one after another in a shared context and prints their rows as they
 * come. Each measurement is an async generator, which `main` steps by hand so that `inTime` can
 * set a limit on the wait for every row. A missed limit or a failure turns the final answer to
 * false, but the remaining measurements still run.
 */
import { availableParallelism, loadavg } from 'node:os';
import { setTimeout as pause } from 'node:timers/promises';
import { baseEvaluation } from './baseEvaluation';
import { baseTable } from './baseTable';
import { BenchContext } from './benchContext';
import { boardEditing } from './boardEditing';
import { calendarMonth } from './calendarMonth';
import { changedFile } from './changedFile';
import { everyScreen } from './everyScreen';
import { explorerSnapshot } from './explorerSnapshot';
import { folderPage } from './folderPage';
import { iconBrowser } from './iconBrowser';
import { largeBoard } from './largeBoard';
import { largeVault } from './largeVault';
import { longList } from './longList';
import { longNote } from './longNote';
import { longTranscript } from './longTranscript';
import { mailInbox } from './mailInbox';
import { meetingList } from './meetingList';
import { meetingPages } from './meetingPages';
import { openedFile } from './openedFile';
import { pageScript } from './pageScript';
import { printHead, printRow, type Result, verdictOn } from './report';
import { sharedNote } from './sharedNote';
import { slowNote } from './slowNote';
import { taskList } from './taskList';
import { longPdf, longSheet } from './viewers';

/** What is measured, by name. */
const measures: Readonly<Record<string, (context: BenchContext) => AsyncGenerator<Result>>> = {
  'page script': pageScript,
  'opened file': openedFile,
  'every screen': everyScreen,
  'long list': longList,
  'folder page': folderPage,
  'icon browser': iconBrowser,
  'large vault': largeVault,
  'explorer snapshot': explorerSnapshot,
  'changed file': changedFile,
  'large board': largeBoard,
  'board editing': boardEditing,
  'long note': longNote,
  'shared note': sharedNote,
  'note on a slow phone': slowNote,
  'long transcript': longTranscript,
  'mail inbox': mailInbox,
  'task list': taskList,
  'meeting list': meetingList,
  'meeting pages': meetingPages,
  calendar: calendarMonth,
  'base evaluation': baseEvaluation,
  'base table': baseTable,
  'long sheet': longSheet,
  'long pdf': longPdf,
};

/** No row takes this long, unless something is broken. */
const giveUpMs = 120_000;

/** Measures what has one of the words in its name, or everything, and prints each row at once. False when a limit is missed. */
export async function main(project: string, words: readonly string[]): Promise<boolean> {
  // Part of a name is enough, in the same case: `note` picks the long note, the shared note and
  // the note on a slow phone. They run in the order of the table, not of the words.
  const chosen = Object.entries(measures).filter(
    ([name]) => words.length === 0 || words.some((word) => name.includes(word)),
  );
  if (chosen.length === 0) {
    console.error(`Nothing has such a name. There are: ${Object.keys(measures).join(', ')}.`);
    return false;
  }
  const context = await BenchContext.open(project);
  let isWithinLimits = true;
  try {
    printHead();
    for (const [name, measure] of chosen) {
      // This only creates the generator. Its work starts with the first `next`, so preparing a
      // vault counts towards the time limit of the first row.
      const results = measure(context);
      try {
        for (let next = await inTime(results); !next.done; next = await inTime(results)) {
          printRow({ ...next.value, name: `${name}: ${next.value.name}` });
          if (verdictOn(next.value) === 'NO') isWithinLimits = false;
        }
      } catch (error) {
        // The error ends here, so that one broken measurement doesn't keep the others from
        // running. Rows it had already printed stay.
        console.log(`${name}: given up. ${error}`);
        isWithinLimits = false;
      }
      // Comes after a failure as well, when the measurement may not have reached the lines that
      // close its own pages.
      await context.endMeasurement();
    }
  } finally {
    await context.close();
  }
  // Only a warning: a busy machine doesn't change the answer.
  warnOfLoad();
  return isWithinLimits;
}

function inTime(results: AsyncGenerator<Result>): Promise<IteratorResult<Result>> {
  // The timer isn't cancelled when a row comes first. With `ref: false` it doesn't keep the
  // process alive, and its late rejection is already handled by the race.
  const givingUp = pause(giveUpMs, undefined, { ref: false }).then(() => {
    throw new Error(`No figure came for ${giveUpMs / 1000} s.`);
  });
  // Losing the race doesn't stop the generator: its pending step goes on by itself.
  return Promise.race([results.next(), givingUp]);
}

function warnOfLoad(): void {
  const [load = 0] = loadavg();
  const processors = availableParallelism();
  // On 8 processors the warning comes from a load of 4. Node gives a load of 0 on Windows, so it
  // stays quiet there.
  if (load < processors / 2) return;
  console.log(
    `\nThe machine was busy (load ${load.toFixed(0)} on ${processors} processors): don't trust these numbers.`,
  );
}
