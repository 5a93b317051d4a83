import { isRange, MAX_COLS, MAX_ROWS, parseA1Ref, stringifyA1Ref, tokenize } from '@borgar/fx';
import type { SheetStructuralEdit } from '../../../src/bridge/records/sheets';

type Range = Extract<NonNullable<ReturnType<typeof parseA1Ref>>, { range: unknown }>['range'];

const axes = {
  row: { from: 'top', to: 'bottom', last: MAX_ROWS },
  col: { from: 'left', to: 'right', last: MAX_COLS },
} as const;

export const isFormula = (text: string): boolean => text.length > 1 && text[0] === '=';

/** The cells of its own sheet that a reference names. Null for a name, and for a place in another sheet. */
export function rangeOf(reference: string): Range | null {
  const parsed = parseA1Ref(reference);
  return parsed && 'range' in parsed && !parsed.context?.length ? parsed.range : null;
}

/** `move` changes a range in place, and answers false when its cells are gone. All else stays as it was typed. */
function moveRanges(formula: string, move: (range: Range) => boolean): string {
  const texts = tokenize(formula).map((token) => {
    const range = isRange(token) ? rangeOf(token.value) : null;
    if (!range) return token.value;
    const before = stringifyA1Ref({ range });
    if (!move(range)) return '#REF!';
    const after = stringifyA1Ref({ range });
    return after === before ? token.value : after;
  });
  return texts.join('');
}

/** A formula as it reads so many rows and columns further on. What is fixed by `$` stays. */
export function shiftReferences(formula: string, rows: number, columns: number): string {
  const shift = (range: Range, { from, to, last }: (typeof axes)['row' | 'col'], by: number) =>
    [from, to].every((side) => {
      const at = range[side];
      if (at == null || range[`$${side}`]) return true;
      range[side] = at + by;
      return at + by >= 0 && at + by <= last;
    });
  return moveRanges(formula, (range) => shift(range, axes.row, rows) && shift(range, axes.col, columns));
}

/** A formula that names the same cells after a row or column was inserted or removed. */
export function followRestructuring(formula: string, edit: SheetStructuralEdit, index: number): string {
  const { from, to } = axes[edit.endsWith('row') ? 'row' : 'col'];
  const isInsert = edit.startsWith('insert');
  return moveRanges(formula, (range) => {
    const [first, last] = [range[from], range[to]];
    if (first == null || last == null) return true;
    if (!isInsert && first === index && last === index) return false;
    const by = isInsert ? 1 : -1;
    if (isInsert ? first >= index : first > index) range[from] = first + by;
    if (last >= index) range[to] = last + by;
    return true;
  });
}
