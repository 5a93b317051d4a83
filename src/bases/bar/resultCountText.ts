import { pluralize } from '../../shared/text/countTexts';

/** "1 result", or "12 of 40 results" when not all that match are shown. */
export function resultCountText(shown: number, total: number): string {
  return shown === total ? pluralize(total, 'result') : `${shown} of ${total} results`;
}
