import { type ReadonlySignal, signal } from '@preact/signals';
import { isPlainObject, isText } from '../shared/recordRules';
import { activeLeaf } from './leaves';
import { type LinkClickIntent, showInActiveLeaf } from './navigate';
import { workspaceState } from './workspaceState';

function newTabState(leafId: string, query: string) {
  const entry: unknown = Reflect.get(workspaceState().search, leafId);
  const stored = isPlainObject(entry) ? entry : {};
  return {
    query: signal(isText(stored.query) ? stored.query : query),
    sort: signal(isText(stored.sort) ? stored.sort : 'relevance'),
    hits: signal<readonly unknown[]>([]),
    /** The query that the hits answer. */
    ran: signal(''),
    running: signal(false),
    refusal: signal<string | null>(null),
    ms: signal(0),
    selected: signal(0),
  };
}

type SearchTabState = ReturnType<typeof newTabState>;

const tabStates = new Map<string, SearchTabState>();
const focusRequests = signal(0);

/** Goes up whenever a search view should put the caret in its field. */
export const searchFocusRequests: ReadonlySignal<number> = focusRequests;

/** The state of a search tab, made at first use and kept for the page's life. The phone mounts no such tab. */
function searchTabState(leafId: string, query = ''): SearchTabState {
  const state = tabStates.get(leafId) ?? newTabState(leafId, query);
  tabStates.set(leafId, state);
  return state;
}

/** Shows the search, which on the phone is a screen of the app. */
export function openSearch(query?: string, _options?: LinkClickIntent): void {
  const leaf = activeLeaf.peek();
  const target = query ?? (leaf?.kind === 'search' ? leaf.target : null) ?? '';
  const leafId = showInActiveLeaf('search', target, query ? `Search: ${query}` : 'Search');
  if (leafId !== null && query !== undefined) searchTabState(leafId, query).query.value = query;
  focusRequests.value++;
}
