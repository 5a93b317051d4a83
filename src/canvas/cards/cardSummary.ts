/*
 * Picks a card's single line by its type; any type other than text, file or link, such as a group,
 * gives its label.
 */
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { baseName } from '../../shared/pathParts';
import { text } from '../../shared/recordRules';
import { firstPlainLine } from '../../shared/text/fileTitles';

/** The one line that a card shows from afar. */
export function cardSummary(node: CanvasNodeRecord): string {
  switch (node.type) {
    case 'text':
      return firstPlainLine(text(node.text, ''));
    case 'file':
      return baseName(text(node.file, ''));
    case 'link':
      return text(node.url, '').replace(/^https?:\/\/(www\.)?/i, '');
    default:
      return text(node.label, '');
  }
}
