import { currentVault, resourceLocations } from './vaultSettings';

/** Where the web view serves the vault: the origin, and the vault's folder below it. */
export function fileUrlBase(): { readonly origin: string; readonly root: string } {
  return { origin: resourceLocations().fileOrigin, root: currentVault()?.path ?? '' };
}

/** The address under which the page can load a file of the vault. */
export function fileUrl(path: string): string {
  const { origin, root } = fileUrlBase();
  const fullPath = (root ? `${root}/${path}` : path).replaceAll('\\', '/');
  const encoded = fullPath.split('/').map(encodeURIComponent).join('/');
  return `${origin}${encoded.startsWith('/') ? '' : '/'}${encoded}`;
}

/** The address of what the host keeps below its asset origin beside the vault, such as pictures of link previews. */
export function assetOriginUrl(path: string): string;
export function assetOriginUrl(path: string | null): string | null;
export function assetOriginUrl(path: string | null): string | null {
  return path === null ? null : `${fileUrlBase().origin}${encodeURI(path)}`;
}
