import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BenchContext } from './benchContext';
import { compareScrolling, styledPage } from './longList';
import { bundled, startedPage } from './pages';
import { startPreview } from './preview';
import type { Result } from './report';

const itemCount = 10_000;

/** The page of a folder with 10,000 notes in it, against a native scroller with the rows that pass by. */
export async function folderPage(context: BenchContext): Promise<readonly Result[]> {
  const folder = mkdtempSync(join(tmpdir(), 'orvu-bench-'));
  mkdirSync(join(folder, 'Many'));
  for (let item = 1; item <= itemCount; item++) writeFileSync(join(folder, 'Many', `Note ${item}.md`), 'A line\n');
  const preview = await startPreview(context.project, folder);
  try {
    const page = await startedPage(context, { ...preview, folder, paths: [] });
    await page.evaluate(() => orvuContent.mount({ path: 'Many', surface: 'folder', editable: true }));
    await page.getByTitle('Many/Note 1.md').waitFor();
    const plain = await styledPage(context, await bundled(context, 'longList.tsx'));
    await plain.evaluate(() => showLongList('plain'));
    return await compareScrolling(page, plain, '.orvu-note-scroll, body > main');
  } finally {
    preview.close();
    rmSync(folder, { recursive: true, force: true });
  }
}
