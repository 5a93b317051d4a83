import { signal } from '@preact/signals';

/** What is typed into the search field of the file list. */
export const searchText = signal('');
