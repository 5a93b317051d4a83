import type { Extension } from '@codemirror/state';
import { highlightSpecialChars } from '@codemirror/view';

/**
 * Characters that can't be seen and that nobody means to write. Others are left alone: the carriage return of a Windows
 * line end, a byte-order mark before the text, and what ordinary prose has: soft hyphens and, beside right-to-left
 * script, the marks of direction.
 */
const specialChars = /(?!\t|\r$)\p{Cc}|(?<!^)\ufeff|[\u200b\u2028\u2029\u202d\u202e\u2066\u2067\u2069\ufff9-\ufffc]/gu;

/** Draws stray control characters as small signs, so that they can be found and deleted. */
export function showSpecialChars(): Extension {
  return highlightSpecialChars({ specialChars });
}
