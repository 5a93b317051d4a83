import { signal } from '@preact/signals';

/** The desktop numbers its windows; a phone has one. */
export const windowSlot = 0;

export const currentWindowRole = signal<'primary'>('primary');
