import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { compressedKb, startScriptLimitKb } from '../scripts/startScriptLimit';
import type { BenchContext } from './benchContext';
import type { Result } from './report';

/** Script that the page loads at its start, the note editor included. */
export async function* pageScript(context: BenchContext): AsyncGenerator<Result> {
  const { address } = await context.vault(10_000);
  const page = await context.newPage();
  await page.goto(`${address}content.html`);
  const loaded = await page.evaluate(async () => {
    // What a start function fetches counts too, but not what it leaves to idle moments.
    globalThis.requestIdleCallback = () => 0;
    orvuContent.init(await (await fetch('./host/session')).json());
    await new Promise((resolve) => setTimeout(resolve, 1000));
    const { href: folder } = new URL('.', location.href);
    return performance.getEntriesByType('resource').map(({ name }) => name.replace(folder, ''));
  });
  await page.context().close();

  // The preview adds a script of its own, which no app ships.
  const shipped = loaded.filter((path) => path.endsWith('.js')).map((path) => join(context.project, 'dist', path));
  const size = compressedKb(shipped.filter(existsSync).map((file) => readFileSync(file)));
  yield { name: 'loaded at the start, compressed', unit: 'KB', ours: [size], limit: { most: startScriptLimitKb } };
}
