/*
 * Scrolls the table of a vault with 2,000 meetings against a plain list, and writes such meetings
 * for other measurements too. `writeMeetings` gives back the paths it wrote, which are handed on
 * when the folder is served.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { BenchContext } from './benchContext';
import { compareScrolling, plainListPage } from './longList';
import { startedPage } from './pages';
import type { Result } from './report';

const meetingCount = 2000;
const hoursBetween = 13;

export function writeMeetings(
  folder: string,
  count: number,
  actionItem = (_index: number) => 'Write it down',
): string[] {
  // Throws if the directory is already there, so a folder can be filled only once.
  mkdirSync(join(folder, 'meetings'));
  return Array.from({ length: count }, (_, index) => {
    const path = `meetings/Meeting ${index + 1}.md`;
    // The first meeting starts now and each later one 13 hours earlier, so 2,000 of them reach
    // back almost three years. The cut leaves date, hour and minute in UTC, without a zone.
    const start = new Date(Date.now() - index * hoursBetween * 3_600_000).toISOString().slice(0, 16);
    // Drops up to four names from the front, so the list is never empty: index 2 leaves Bo, Mira
    // and Osman. Ruth is in two of five meetings.
    const attendees = ['Ines', 'Ruth', 'Bo', 'Mira', 'Osman'].slice(index % 5).join(', ');
    const properties = `type: meeting\nstart: ${start}\nduration: ${600 + index}\nattendees: [${attendees}]\nsource: call`;
    writeFileSync(join(folder, path), `---\n${properties}\n---\n## Action items\n\n- [ ] ${actionItem(index)}\n`);
    return path;
  });
}

/** A vault of 2,000 meetings: scrolling their table. */
export async function* meetingList(context: BenchContext): AsyncGenerator<Result> {
  const folder = context.newFolder();
  const paths = writeMeetings(folder, meetingCount);
  const vault = await context.serve(folder, paths);
  const page = await startedPage(context, vault);
  await page.evaluate(() => orvuContent.mount({ path: 'meetings', surface: 'voice', editable: true }));
  // The rows have to be there before the scrolling starts.
  await page.locator('.orvu-voice-row').first().waitFor();
  const plain = await plainListPage(context);
  yield* await compareScrolling(page, plain, '.orvu-voice-view, body > main');
}
