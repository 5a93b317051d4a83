import { existsSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { checkedFilePath } from '../core/vaultPath';

/** Where the project has the files of its pages: what an app ships, our scripts around it, and our own pages. */
const folders = ['dist', 'dist-host/app', 'host/app/static'];

/** A file that browsers may load, by its name at the root of the page's address. */
export function builtFile(project: string, path: string): string | undefined {
  checkedFilePath(path);
  return folders.map((folder) => join(project, folder, path)).find((place) => existsSync(place));
}

/** A file that an app ships beside the page. */
export function bundleFile(project: string, path: string): Uint8Array | null {
  const place = join(project, 'dist', path);
  return existsSync(place) ? readFileSync(place) : null;
}

/**
 * A page of ours as an app would prepare it: its policy names the asset origin. In the one that the host drives, the bridge
 * is there before the page's own script, and learns the asset origin from its own element.
 */
export function ownPage(place: string, assetOrigin: string): string {
  // As for any host: a policy names origins.
  const html = readFileSync(place, 'utf8').replaceAll('%ASSET_ORIGIN%', new URL(assetOrigin).origin);
  const bridge = `<script type="module" src="./bridge.js" data-asset-origin="${assetOrigin}"></script>\n`;
  return basename(place) === 'content.html' ? html.replace('<script', () => `${bridge}<script`) : html;
}
