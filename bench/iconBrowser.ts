import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { BenchContext } from './benchContext';
import { scrollAgainstPlain } from './longList';
import { bundled } from './pages';
import type { Result } from './report';

/** The grid of all icons, against a native scroller with the cells that pass by. */
export async function* iconBrowser(context: BenchContext): AsyncGenerator<Result> {
  const folder = join(context.project, 'static');
  const names = readdirSync(folder).filter((name) => /^(icon|emoji).*\.json$/.test(name));
  const files = Object.fromEntries(names.map((name) => [name, readFileSync(join(folder, name), 'utf8')]));
  const results = await scrollAgainstPlain(
    context,
    await bundled(context, 'iconGrid.tsx'),
    (page, kind) => page.evaluate(({ kind, files }) => showIconGrid(kind, files), { kind, files }),
    '.orvu-icon-scroll',
  );
  // A row here is eight drawings, so the time that a list of text may take on the main thread says nothing.
  yield* results.filter(({ limit }) => 'ratio' in limit);
}
