import { signal } from '@preact/signals';

export type ShareTab = 'people' | 'link';

/** The tab that the Share popover shows. Every opening sets it. */
export const shareTab = signal<ShareTab>('people');
