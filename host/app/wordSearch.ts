import { effect, signal } from '@preact/signals';
import type { FoundNotes } from '../core/search/searchNotes';
import { currentRoute } from './currentRoute';
import { callHost } from './hostRoute';
import { searchText } from './searchText';
import { snapshot } from './snapshot';

const noNotes: FoundNotes = { notes: [], total: 0 };

/** Notes whose text answers to what is typed into the search field. Null while they are looked for. */
export const foundNotes = signal<FoundNotes | null>(noNotes);

const typingPauseMs = 150;
const pageLength = 60;
const wanted = signal(pageLength);

/** Looks for more of them, as somebody scrolls to the end of those that were found. */
export function findMoreNotes(): void {
  wanted.value += pageLength;
}

/**
 * Looks into the notes once somebody has stopped typing for a moment, and again when the list is back in sight or its files
 * have changed.
 */
export function startWordSearch(): void {
  let lastQuery = '';
  effect(() => {
    const query = searchText.value.trim();
    const isResting = currentRoute.value !== null || snapshot.value === null;
    if (query !== lastQuery) {
      foundNotes.value = query === '' ? noNotes : null;
      wanted.value = pageLength;
    }
    lastQuery = query;
    const most = wanted.value;
    if (query === '' || isResting) return;
    const timer = setTimeout(async () => {
      const found = await callHost('app.searchNotes', query, most).catch(() => noNotes);
      if (searchText.peek().trim() === query) foundNotes.value = found;
    }, typingPauseMs);
    return () => clearTimeout(timer);
  });
}
