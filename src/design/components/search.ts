/*
 * Puts a search field, a status line and a result list into the element, and filters a fetched
 * page index in the browser. Focus or typing starts `load`, which fetches the index and then calls
 * `run` to answer what has been typed by then. `run` empties the list and refills it with matches,
 * while `report` sets the state and the status text together. A failed fetch leaves `index` null,
 * so the next focus or input tries again.
 */
import { fadeIn } from './motion';
import { part, ready, setAttributes, setState, UpgradingElement, uid } from './runtime';
import {
  loadSearchIndex,
  matchingPages,
  pageAddress,
  type SitePage,
  type SiteSearchIndex,
  summary,
} from './searchIndex';

const SEARCH_LIMIT = 10;

function row(index: SiteSearchIndex, page: SitePage): HTMLLIElement {
  const item = document.createElement('li');
  const link = item.appendChild(document.createElement('a'));
  link.setAttribute('href', pageAddress(index, page));
  // Set as text, so markup in a title is shown and not parsed.
  link.appendChild(document.createElement('strong')).textContent = page.title || page.path || 'Untitled';
  if (page.description) link.appendChild(document.createElement('span')).textContent = page.description;
  return item;
}

/** A field that filters the pages of a published site. The index is fetched when somebody first turns to it. */
export class OrvuSearch extends UpgradingElement {
  private readonly field = part('input', 'input', { type: 'search', autocomplete: 'off' });
  private readonly status = part('p', 'status', { role: 'status' });
  private readonly results = part('ul', 'results');
  private index: SiteSearchIndex | null = null;
  private isLoading = false;

  protected upgrade(): void {
    const { field, status, results } = this;
    status.id = uid('orvu-search-status');
    results.id = uid('orvu-search-results');
    setAttributes(field, {
      placeholder: this.getAttribute('placeholder') || 'Search',
      'aria-label': this.getAttribute('label') || 'Search this site',
      'aria-describedby': status.id,
      'aria-controls': results.id,
    });
    field.addEventListener('focus', () => void this.load());
    field.addEventListener('input', () => this.run());
    field.addEventListener('keydown', ({ key }) => {
      if (key !== 'Escape') return;
      // A value set by script fires no input event, so the search has to be run by hand.
      field.value = '';
      this.run();
    });
    this.setAttribute('role', 'search');
    this.prepend(field);
    this.append(status, results);
    ready(this);
  }

  private async load(): Promise<void> {
    if (this.index || this.isLoading) return;
    this.isLoading = true;
    try {
      this.index = await loadSearchIndex(this.getAttribute('src'));
      this.run();
    } catch (error) {
      this.report('error', `Search is unavailable — ${error instanceof Error ? error.message : error}.`);
    } finally {
      this.isLoading = false;
    }
  }

  private run(): void {
    void this.load();
    const { index, results } = this;
    const query = this.field.value.trim().toLowerCase();
    results.replaceChildren();
    // Nothing to search yet: `load` calls this method again once the index is there.
    if (!index) return;
    if (!query) {
      this.report(null, '');
      return;
    }
    const hits = matchingPages(index, query);
    // Without a `limit`, parsing gives NaN, which fails the test below just as 0 or -3 does, so at
    // most 10 rows are shown.
    const limit = Number.parseInt(this.getAttribute('limit') ?? '', 10);
    const shown = hits.slice(0, limit > 0 ? limit : SEARCH_LIMIT);
    for (const page of shown) results.append(row(index, page));
    // With 25 hits and the default limit, the status reads "25 pages match, showing 10."
    this.report(hits.length === 0 ? 'empty' : null, summary(index, query, hits.length, shown.length));
    fadeIn(results, '--orvu-dur-1');
  }

  private report(state: 'empty' | 'error' | null, text: string): void {
    setState(this, state);
    // An alert interrupts a screen reader, while a status waits for a pause.
    this.status.setAttribute('role', state === 'error' ? 'alert' : 'status');
    this.status.textContent = text;
  }
}
