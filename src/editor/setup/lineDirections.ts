import { type EditorState, type Extension, type Line, RangeSetBuilder } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView } from '@codemirror/view';
import { decorateView } from '../text/decorateView';
import { visibleLines } from '../text/visibleLines';

/** What may stand before the first word of a line: "> - [x] ", "[!tip]- ", "[[Name|". */
const openingMarks = /^(?:[^\p{L}[]|\[\[[^\]|]*\||\[!?[\w\s-]?\]|\[![\w-]+\]|\[)*/u;
const rightToLeftLetter = /^[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

/**
 * A line runs as its first word does; null for one without words. Marks count for nothing: they come and go with the caret.
 */
export function isRightToLeft(line: string): boolean | null {
  const words = line.slice(0, 500).replace(openingMarks, '');
  return words === '' ? null : rightToLeftLetter.test(words);
}

/** How the text runs above a line. Blank lines are few where it matters. */
function isRightToLeftAbove({ doc }: EditorState, { number }: Line): boolean {
  for (let above = number - 1; above > 0 && above > number - 10; above -= 1) {
    const direction = isRightToLeft(doc.line(above).text);
    if (direction !== null) return direction;
  }
  return false;
}

const rightToLeftLine = Decoration.line({ attributes: { dir: 'rtl' } });

function decorate(view: EditorView): DecorationSet {
  const lines = new RangeSetBuilder<Decoration>();
  let isLineRightToLeft: boolean | null = null;
  for (const line of visibleLines(view)) {
    isLineRightToLeft = isRightToLeft(line.text) ?? isLineRightToLeft ?? isRightToLeftAbove(view.state, line);
    if (isLineRightToLeft) lines.add(line.from, line.from, rightToLeftLine);
  }
  return lines.finish();
}

/** Each line runs in the direction of its own script, and one without words like the text above it. */
export const lineDirections: Extension = [decorateView(decorate), EditorView.perLineTextDirection.of(true)];
