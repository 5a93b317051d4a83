/*
 * Compares typing in a long note that two pages have open with typing in a long note that one page
 * has open. All three pages run over one vault, whose files are written before the first page
 * starts. Nothing is measured until the reader shows a caret from elsewhere, which proves that the
 * two pages are connected. Then the writer and the lone page take turns, while the reader only
 * listens.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Page } from 'playwright';
import { sharedFolderFiles } from '../tests/support/sharedFolderFiles';
import type { BenchContext, MeasuredVault } from './benchContext';
import { beginParagraph, longText, middle, quietMs, typingTime } from './longNote';
import { startedPage } from './pages';
import type { Result } from './report';
import { interleaved } from './samples';

const rounds = 8;
const sharedPath = 'shared/Long note.md';
const ownPath = 'Own long note.md';

/** A letter in a note of 1 MB that somebody else has open, too, against the same note alone. */
export async function* sharedNote(context: BenchContext): AsyncGenerator<Result> {
  const vault = await context.vault(100);
  for (const [path, text] of [...sharedFolderFiles, [sharedPath, longText()], [ownPath, longText()]]) {
    mkdirSync(dirname(join(vault.folder, path)), { recursive: true });
    writeFileSync(join(vault.folder, path), text);
  }
  const alone = await pageWith(context, vault, ownPath, '');
  const writer = await pageWith(context, vault, sharedPath, 'as=first');
  const reader = await pageWith(context, vault, sharedPath, 'as=second');
  // A caret is published at its first move after the editor is bound.
  while ((await reader.locator('.orvu-peer-caret').count()) === 0) {
    // The click and the End key both move the caret, so each try gives the writer something to
    // publish.
    await writer.getByText(middle).click();
    await writer.keyboard.press('End');
    await writer.waitForTimeout(quietMs);
  }
  for (const page of [writer, alone]) await beginParagraph(page);

  const typeIn = (page: Page) => async () => {
    // This wait lies outside the measured time and lets work from the round before come to its
    // end.
    await page.waitForTimeout(2 * quietMs);
    return typingTime(page);
  };
  const typed = await interleaved(rounds, typeIn(writer), typeIn(alone));
  for (const page of [alone, writer, reader]) await page.context().close();
  yield { name: 'a letter typed in 1 MB', unit: 'ms', ...typed, limit: { ratio: 1.5 } };
}

async function pageWith(context: BenchContext, vault: MeasuredVault, path: string, scene: string): Promise<Page> {
  const page = await startedPage(context, vault, scene);
  await page.evaluate((note) => orvuContent.mount({ path: note, surface: 'markdown', editable: true }), path);
  await page.locator('.cm-content').waitFor();
  // The editor draws only the lines near the viewport, so the heading must be revealed before a
  // click can find its text.
  await page.evaluate((slug) => orvuContent.revealHeading(slug), middle.toLowerCase());
  return page;
}
