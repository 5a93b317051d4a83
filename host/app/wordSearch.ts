import { effect, signal } from '@preact/signals';
import type { FoundNote } from '../core/search/searchNotes';
import { currentRoute } from './currentRoute';
import { callHost } from './hostRoute';
import { searchText } from './searchText';
import { snapshot } from './snapshot';

/** Notes whose text answers to what is typed into the search field. Null while they are looked for. */
export const foundNotes = signal<readonly FoundNote[] | null>([]);

const typingPauseMs = 150;

/**
 * Looks into the notes once somebody has stopped typing for a moment, and again when the list is back in sight or its files
 * have changed.
 */
export function startWordSearch(): void {
  let lastQuery = '';
  effect(() => {
    const query = searchText.value.trim();
    const isResting = currentRoute.value !== null || snapshot.value === null;
    if (query !== lastQuery) foundNotes.value = query === '' ? [] : null;
    lastQuery = query;
    if (query === '' || isResting) return;
    const timer = setTimeout(async () => {
      const found = await callHost('app.searchNotes', query).catch(() => []);
      if (searchText.peek().trim() === query) foundNotes.value = found;
    }, typingPauseMs);
    return () => clearTimeout(timer);
  });
}
