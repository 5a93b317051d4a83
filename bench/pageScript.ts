import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import type { Ground } from './ground';
import type { Result } from './report';

/** Script that the page loads until it has mounted something that needs no feature. */
export async function pageScript(ground: Ground): Promise<readonly Result[]> {
  const { address } = await ground.vault(10_000);
  const page = await ground.newPage();
  await page.goto(`${address}content.html`);
  const loaded = await page.evaluate(async () => {
    orvuContent.init(await (await fetch('/host/session')).json());
    orvuContent.mount({ path: 'inbox', surface: 'mail', editable: false });
    return performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname);
  });
  await page.context().close();

  // The preview adds a script of its own, which no app ships.
  const shipped = loaded.filter((path) => path.endsWith('.js')).map((path) => join(ground.project, 'dist', path));
  const sizes = shipped.filter(existsSync).map((file) => gzipSync(readFileSync(file)).length);
  const size = sizes.reduce((sum, bytes) => sum + bytes, 0) / 1024;
  return [{ name: 'before any feature, compressed', unit: 'KB', ours: [size], limit: { most: 120 } }];
}
