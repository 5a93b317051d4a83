import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { BenchContext } from './benchContext';
import { scrollAgainstPlain } from './longList';
import { bundled } from './pages';
import type { Result } from './report';

/** A row is eight drawings, so every third frame will do. */
const limit = { most: 50 };

/** The grid of all icons, against a native scroller with the cells that pass by. */
export async function* iconBrowser(context: BenchContext): AsyncGenerator<Result> {
  const folder = join(context.project, 'static');
  const names = readdirSync(folder).filter((name) => /^(icon|emoji).*\.json$/.test(name));
  const files = Object.fromEntries(names.map((name) => [name, readFileSync(join(folder, name), 'utf8')]));
  const [nineOfTen] = await scrollAgainstPlain(
    context,
    await bundled(context, 'iconGrid.tsx'),
    (page, kind) => page.evaluate(({ kind, files }) => showIconGrid(kind, files), { kind, files }),
    '.orvu-icon-scroll',
  );
  if (nineOfTen) yield { ...nineOfTen, limit };
}
