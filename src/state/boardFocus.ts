import { type ReadonlySignal, signal } from '@preact/signals';
import { canvasPattern } from '../bridge/fileKind';
import { linkAnchor } from '../shared/text/linkText';

/** The card that each board shall show next, by the board's path. */
const queuedCards = new Map<string, string>();
const revision = signal(0);

/** Changes whenever a card is queued, so that an open board can look. */
export const canvasFocusRevision: ReadonlySignal<number> = revision;

export function queueCanvasFocus(path: string, cardId: string): void {
  queuedCards.set(path, cardId);
  revision.value++;
}

/** The queued card, which is forgotten by this; null when there is none. */
export function takeCanvasFocus(path: string): string | null {
  const cardId = queuedCards.get(path) ?? null;
  queuedCards.delete(path);
  return cardId;
}

/** Queues the card that a link like "[[Plan.canvas#card|the plan]]" names. */
export function queueCanvasFocusFromLink(linkText: string, targetPath: string): void {
  if (!canvasPattern.test(targetPath)) return;
  const cardId = linkAnchor(linkText);
  if (cardId) queueCanvasFocus(targetPath, cardId);
}
