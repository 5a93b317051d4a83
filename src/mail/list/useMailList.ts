import { type ReadonlySignal, signal } from '@preact/signals';
import { useLayoutEffect, useMemo } from 'preact/hooks';
import { mailStore } from '../../bridge/mailStore';
import { preferences } from '../../state/settings/preferences';
import { parseMailError } from '../mailErrors';
import { mailRevision } from '../mailState';
import { fetchMailPage, type MailPage } from './mailRows';

const pageSize = 100;
const noRows: MailPage = { rows: [], next: null };

interface ListState extends MailPage {
  readonly loading: boolean;
  readonly error: string | null;
}

/** Mail that arrives between two requests pushes rows from one page into the next. */
function appended(page: MailPage, { rows, next }: MailPage): MailPage {
  const known = new Set(page.rows.map(({ key }) => key));
  return { rows: [...page.rows, ...rows.filter(({ key }) => !known.has(key))], next };
}

/** The loaded pages of one view. Of several requests only the latest counts. */
class MailPages {
  readonly #state = signal<ListState>({ ...noRows, loading: true, error: null });
  readonly state: ReadonlySignal<ListState> = this.#state;
  #request = 0;

  constructor(private readonly fetchPage: (cursor: unknown) => Promise<MailPage>) {}

  /** Reads as many pages as are shown, so that the list doesn't shrink under the reader. */
  refresh(): void {
    const wanted = Math.max(1, Math.ceil(this.#state.peek().rows.length / pageSize)) * pageSize;
    void this.#load(async () => {
      let page = await this.fetchPage(null);
      while (page.next !== null && page.rows.length < wanted) page = appended(page, await this.fetchPage(page.next));
      return page;
    });
  }

  readonly loadMore = (): void => {
    const page = this.#state.peek();
    if (page.next !== null && !page.loading)
      void this.#load(async () => appended(page, await this.fetchPage(page.next)));
  };

  async #load(read: () => Promise<MailPage>): Promise<void> {
    const request = ++this.#request;
    this.#patch({ loading: true });
    const outcome = await read().then(
      (page) => ({ ...page, error: null }),
      (failure: unknown) => ({ error: parseMailError(failure).message }),
    );
    if (request === this.#request) this.#patch({ ...outcome, loading: false });
  }

  #patch(changes: Partial<ListState>): void {
    this.#state.value = { ...this.#state.peek(), ...changes };
  }
}

/** The rows of a view, a hundred at a time, read again with every revision. A failure leaves the rows that were shown. */
export function useMailList(view: string, account: string | null) {
  const conversations = preferences.value.mailConversations;
  const pages = useMemo(
    () =>
      new MailPages(async (cursor) => {
        const store = mailStore();
        return store ? fetchMailPage(store, view, account, cursor, pageSize, conversations) : noRows;
      }),
    [view, account, conversations],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: every revision reads again
  useLayoutEffect(() => pages.refresh(), [pages, mailRevision.value]);
  const { rows, next, loading, error } = pages.state.value;
  return { rows, loading, error, more: next !== null, loadMore: pages.loadMore };
}
