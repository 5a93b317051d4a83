import { EventHub } from './eventHub';

/** Asks for what is written a moment after it changes, before the page may go. For code that loads only when it is needed. */
export const pendingWrites = new EventHub();
