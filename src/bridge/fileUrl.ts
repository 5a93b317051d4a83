import { currentVault, resourceLocations } from './vaultSettings';

/** Where the web view serves the vault: the origin, and the vault's folder below it. */
function fileUrlBase(): { readonly origin: string; readonly root: string } {
  return { origin: resourceLocations().fileOrigin, root: currentVault()?.path ?? '' };
}

/** The address under which the page can load a file of the vault. */
export function fileUrl(path: string): string {
  const { root } = fileUrlBase();
  return assetAddress(root ? `${root}/${path}` : path);
}

/** The address of what the host keeps outside the vault's folder, such as the pictures of link previews. */
export function assetOriginUrl(path: string | null): string | null {
  return path ? assetAddress(path) : null;
}

function assetAddress(path: string): string {
  const encoded = path.toWellFormed().replaceAll('\\', '/').split('/').map(encodeURIComponent).join('/');
  return `${fileUrlBase().origin}${encoded.startsWith('/') ? '' : '/'}${encoded}`;
}
