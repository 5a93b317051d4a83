import { effect, signal } from '@preact/signals';
import type { FoundNote } from '../core/search/searchNotes';
import { callHost } from './hostRoute';
import { searchText } from './searchText';

/** Notes whose text answers to what is typed into the search field. Null while they are looked for. */
export const foundNotes = signal<readonly FoundNote[] | null>([]);

const typingPauseMs = 150;

/** Looks into the notes once somebody has stopped typing for a moment. */
export function startWordSearch(): void {
  effect(() => {
    const query = searchText.value.trim();
    foundNotes.value = query === '' ? [] : null;
    if (query === '') return;
    const timer = setTimeout(async () => {
      const found = await callHost('app.searchNotes', query).catch(() => []);
      if (searchText.peek().trim() === query) foundNotes.value = found;
    }, typingPauseMs);
    return () => clearTimeout(timer);
  });
}
