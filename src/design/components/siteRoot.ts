/** The address of this script. Only a classic script can read it, and only while its top level runs. */
const SCRIPT_SRC = document.currentScript instanceof HTMLScriptElement ? document.currentScript.src : '';

/** A published site keeps the script in `_assets/`, directly below its root. */
const SITE_ROOT = /^(.*\/)_assets\/[^/]*$/.exec(SCRIPT_SRC)?.[1] ?? null;

/** The absolute address of a path, or null when there is none. */
export function resolveAddress(path: string, base: string): URL | null {
  try {
    return new URL(path, base);
  } catch {
    return null;
  }
}

/** The address of a path below the site's root; where there is no site, beside the document. */
export function fromRoot(path: string): string {
  return resolveAddress(path, SITE_ROOT ?? document.baseURI)?.href ?? path;
}
