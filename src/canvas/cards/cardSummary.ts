import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { baseName } from '../../shared/pathParts';
import { firstPlainLine } from '../../shared/text/fileTitles';

/** A text of a record; "" where the file holds something else. */
export function cardText(value: unknown): string {
  return typeof value === 'string' ? value : '';
}

/** The one line that a card shows from afar. */
export function cardSummary(node: CanvasNodeRecord): string {
  switch (node.type) {
    case 'text':
      return firstPlainLine(cardText(node.text));
    case 'file':
      return baseName(cardText(node.file));
    case 'link':
      return cardText(node.url).replace(/^https?:\/\/(www\.)?/i, '');
    default:
      return cardText(node.label);
  }
}
