import { bracketMatching } from '@codemirror/language';
import type { Extension } from '@codemirror/state';
import { highlightActiveLine, highlightActiveLineGutter, lineNumbers } from '@codemirror/view';

/** What a code file has beyond a note: line numbers, a mark on the current line and on matching brackets. */
export function codeExtensions(): Extension[] {
  return [lineNumbers(), highlightActiveLine(), highlightActiveLineGutter(), bracketMatching()];
}
