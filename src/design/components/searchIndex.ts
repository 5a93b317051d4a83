import { fromRoot, resolveAddress } from './siteRoot';

const SEARCH_FORMAT = 1;
const indexPath = '_orvu/search.json';

/** A page of the site. Its text is searched, never shown. */
export interface SitePage {
  readonly path: string;
  readonly title: string;
  readonly description: string;
  readonly text: string;
}

/** What the publishing server lists of a site. */
export interface SiteSearchIndex {
  readonly pages: readonly SitePage[];
  /** The server has cut the list short. */
  readonly isTruncated: boolean;
  /** What the paths of pages are relative to. */
  readonly base: string;
}

function fieldOf(record: unknown, name: string): unknown {
  return typeof record === 'object' && record !== null ? Reflect.get(record, name) : undefined;
}

function pageOf(record: unknown): SitePage {
  const text = (name: string) => {
    const value = fieldOf(record, name);
    return typeof value === 'string' ? value : '';
  };
  return { path: text('p'), title: text('t'), description: text('d'), text: text('x') };
}

function baseOf(address: string): string {
  return address.endsWith(indexPath) ? address.slice(0, -indexPath.length) : new URL('.', address).href;
}

/** Fetches the index at `src`, else the site's own. Fails with a message that can be shown. */
export async function loadSearchIndex(src: string | null): Promise<SiteSearchIndex> {
  const address = src ? new URL(src, document.baseURI).href : fromRoot(indexPath);
  const base = src ? baseOf(address) : fromRoot('');
  const reply = await fetch(address, { credentials: 'same-origin' });
  if (!reply.ok) throw new Error(`HTTP ${reply.status}`);
  const index: unknown = await reply.json();
  const format = fieldOf(index, 'v');
  if (format !== SEARCH_FORMAT) throw new Error(`index format ${format}, expected ${SEARCH_FORMAT}`);
  const docs = fieldOf(index, 'docs');
  return { pages: Array.isArray(docs) ? docs.map(pageOf) : [], isTruncated: fieldOf(index, 'more') === true, base };
}

/** The pages that hold a lower-case query, those with it in their title first. */
export function matchingPages({ pages }: SiteSearchIndex, query: string): readonly SitePage[] {
  const byTitle: SitePage[] = [];
  const byBody: SitePage[] = [];
  for (const page of pages) {
    if (page.title.toLowerCase().includes(query)) byTitle.push(page);
    else if (`${page.description} ${page.text}`.toLowerCase().includes(query)) byBody.push(page);
  }
  return [...byTitle, ...byBody];
}

/** Where a page is. A colon in its first segment doesn't make the path an address of its own, such as "javascript:". */
export function pageAddress({ base }: SiteSearchIndex, { path }: SitePage): string {
  const address = resolveAddress(path, base);
  if (!address) return path;
  if (base.startsWith(address.protocol)) return address.href;
  return resolveAddress(`./${path}`, base)?.href ?? `./${path}`;
}

/** What the status line says of a search. */
export function summary({ isTruncated }: SiteSearchIndex, query: string, total: number, shown: number): string {
  if (total === 0) return `No pages match "${query}".`;
  const count = total === 1 ? '1 page matches' : `${total} pages match`;
  const showing = shown < total ? `, showing ${shown}` : '';
  return `${count}${showing}${isTruncated ? '. The index is truncated, so some pages are not searchable' : ''}.`;
}
