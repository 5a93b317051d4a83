import { signal } from '@preact/signals';
import { imagePattern, pdfPattern } from './fileKind';
import type { WatchEvent } from './records/vault';
import { currentVault, resourceLocations } from './vaultSettings';

const versions = signal<ReadonlyMap<string, number>>(new Map());

/** How often a picture or a PDF has changed since the page began. Whoever shows one is drawn again with each change. */
export function fileVersion(path: string): number {
  return versions.value.get(path) ?? 0;
}

/** What is made anew, and was not there before, has no other version. */
export function raiseFileVersions(events: readonly WatchEvent[]): void {
  const before = versions.peek();
  const raised = events
    .filter(
      ({ path, kind }) => (kind !== 'create' || before.has(path)) && (imagePattern.test(path) || pdfPattern.test(path)),
    )
    .map(({ path }) => [path, (before.get(path) ?? 0) + 1] as const);
  if (raised.length > 0) versions.value = new Map([...before, ...raised]);
}

/** Where the web view serves the vault: the origin, and the vault's folder below it. */
function fileUrlBase(): { readonly origin: string; readonly root: string } {
  return { origin: resourceLocations().fileOrigin, root: currentVault()?.path ?? '' };
}

/** The address under which the page can load a file of the vault. */
export function fileUrl(path: string): string {
  const { root } = fileUrlBase();
  const address = assetAddress(root ? `${root}/${path}` : path);
  // A picture that a page has shown once it never asks for again.
  const version = imagePattern.test(path) ? fileVersion(path) : 0;
  return version > 0 ? `${address}?v=${version}` : address;
}

/** The address of what the host keeps outside the vault's folder, such as the pictures of link previews. */
export function assetOriginUrl(path: string | null): string | null {
  return path ? assetAddress(path) : null;
}

function assetAddress(path: string): string {
  const encoded = path.toWellFormed().replaceAll('\\', '/').split('/').map(encodeURIComponent).join('/');
  return `${fileUrlBase().origin}${encoded.startsWith('/') ? '' : '/'}${encoded}`;
}
