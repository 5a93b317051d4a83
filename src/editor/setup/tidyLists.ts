import type { ChangeSpec, EditorState, Text, Transaction } from '@codemirror/state';
import type { SyntaxNode } from '../dialect/noteParser';
import { columnOf, depthOf, indentOf, type Move, moveIndent, quoteOf } from './indentation';
import { type ListLine, listStartAbove, readListLine } from './listLine';

/** An item that the next lines may stand in, or the text around all items. */
interface Place {
  readonly outer: Place | null;
  /** Where the item began before the edit. */
  readonly start: number;
  /** The indentation of its mark, before and now, and that of what stands in it. */
  readonly move: Move;
  readonly inside: string;
  /** The item that came last in it. */
  last: { readonly kind: string; readonly number: number; readonly item: SyntaxNode | null } | null;
}

/** A line after the edit, and before it. Null for a new one. */
interface EditedLine {
  readonly from: number;
  readonly indent: string;
  /** The mark that may begin an item, with the blanks up to its words. */
  readonly mark: string;
  readonly was: ListLine | null;
  readonly isAboveEdit: boolean;
  readonly isBelowText: boolean;
}

const itemMark = /^(?:\d+[.)]|[-+*])(?:[ \t]{1,4}(?![ \t])|[ \t]|(?=\r?$))/;

const numberOf = (doc: Text, { from }: SyntaxNode) => Number.parseInt(doc.sliceString(from, from + 12), 10);

/** Reads the lines of an edited text in their order, and gathers what has to follow in them. */
class ListReader {
  readonly changes: ChangeSpec[] = [];
  #place: Place = { outer: null, start: -1, move: { from: '', to: '' }, inside: '', last: null };
  /** How the text moves that the line above is in. */
  #textMove = this.#place.move;
  /** By the beginnings of lists. */
  readonly #counted = new Map<number, boolean>();

  constructor(private readonly state: EditorState) {}

  /** Returns whether the line begins something that stands in no item. */
  read(line: EditedLine): boolean {
    const { from, indent, mark, was } = line;
    const isItem = mark !== '' && (was?.item || !was?.words.startsWith(mark));
    const isMoved = was?.indent !== indent;
    const joinsText = was?.item && line.isBelowText && depthOf(was.indent) === depthOf(indent);
    if (!isItem && (was?.goesOn || joinsText)) {
      // Words may go on at the edge of the text, out of their item.
      const isInside = was && columnOf(was.indent) > columnOf(this.#place.move.from);
      const goesAlong = this.#textMove.from !== this.#textMove.to;
      if (isInside && goesAlong) this.#replace(from, indent, moveIndent(was.indent, this.#textMove));
      return false;
    }
    const before = was && this.#placeBefore(was, indent);
    const { inside } = this.#place;
    const to = this.#stand(line, before);
    const isOutside = this.#place.outer === null;
    this.#replace(from, indent, to);
    this.#textMove = { from: was && (isItem || before || !isMoved) ? was.indent : to, to };
    if (isItem) this.#beginItem(line, to);
    else this.#place.last = null;
    // A new item takes over the text that was behind the caret.
    if (isItem && !was) this.#textMove = { from: inside, to: this.#place.inside };
    return isOutside;
  }

  #replace(from: number, text: string, insert: string): void {
    if (insert !== text) this.changes.push({ from, to: from + text.length, insert });
  }

  /** The item that a line was in, if that is still around it and the line goes along with it. */
  #placeBefore(was: ListLine, indent: string): Place | null {
    let place: Place | null = this.#place;
    while (place && place.start !== (was.around?.from ?? -1)) place = place.outer;
    return place && (was.indent === indent || place.move.from !== place.move.to) ? place : null;
  }

  /** Finds the item that a line stands in now, and its indentation there. */
  #stand({ indent, was }: EditedLine, before: Place | null): string {
    const isMoved = was?.indent !== indent;
    const to = was && before ? moveIndent(was.indent, before.move) : indent;
    const column = columnOf(to);
    // What has lost its item goes into the one whose mark is further out.
    const startOf = ({ move, inside }: Place) => (before || isMoved ? columnOf(inside) : columnOf(move.to) + 1);
    while (this.#place.outer && this.#place !== before && startOf(this.#place) > column)
      this.#place = this.#place.outer;

    const inside = this.#place.outer ? this.#place.inside : quoteOf(to);
    const outer = to.split('>', depthOf(inside)).join('>');
    const further = columnOf(outer) - columnOf(inside);
    // Four columns further in than what holds it, anything is code.
    if (!was || (further >= 0 && further < 4)) return to;
    if (isMoved && !before) return further < 0 ? to : was.indent;
    return was.around ? inside + to.slice(outer.length) : to;
  }

  #beginItem(line: EditedLine, indent: string): void {
    const outer = this.#place;
    const item = line.was?.item ?? null;
    const [digits = ''] = /^\d*/.exec(line.mark) ?? [];
    const kind = depthOf(indent) + line.mark.charAt(digits.length);
    if (outer.last?.kind !== kind) outer.last = null;
    const number = line.isAboveEdit ? digits : digits && this.#count(line, digits);
    this.#replace(line.from + line.indent.length, digits, number);
    outer.last = { kind, number: Number(number), item };
    const inside = `${indent}${' '.repeat(number.length + 1)}${line.mark.slice(digits.length + 1) || ' '}`;
    this.#place = { outer, start: item?.from ?? Number.NaN, move: this.#textMove, inside, last: null };
  }

  /** Items of lists that count do so wherever they stand now, and so does a new one. All other numbers stay. */
  #count({ from, indent, was, isBelowText }: EditedLine, digits: string): string {
    const { last } = this.#place;
    if (!this.#isCounted(was?.item)) {
      // Right below a text, it would be one of its words.
      if (!last && isBelowText && Number(digits) !== 1)
        this.changes.push({ from, insert: quoteOf(indent).trimEnd() + this.state.lineBreak });
      return digits;
    }
    // The first one keeps its number where it stood before, unless it would be one of the words above.
    if (!last) return was && !isBelowText && this.#place.start === (was.around?.from ?? -1) ? digits : '1';
    return this.#isCounted(last.item) ? `${last.number + 1}` : digits;
  }

  /** Whether the list of an item counts from 1 on without a gap. Dates and years don't. Any number is right for a new item. */
  #isCounted(item: SyntaxNode | null | undefined): boolean {
    const list = item?.parent;
    if (list?.name !== 'OrderedList') return true;
    const known = this.#counted.get(list.from);
    if (known !== undefined) return known;
    const { doc } = this.state;
    const isCounted = list.getChildren('ListItem').every((each, index) => numberOf(doc, each) === index + 1);
    this.#counted.set(list.from, isCounted);
    return isCounted;
  }
}

/**
 * An edit of lists, with all that follows from it: what stands in an item goes with it, and lists that count from 1 on still
 * do.
 */
export function tidyLists(edit: Transaction): Transaction {
  const { startState, newDoc, changes, newSelection } = edit;
  let start = newDoc.length;
  let end = 0;
  changes.iterChangedRanges((_, __, from, to) => {
    start = Math.min(start, from);
    end = to;
  });
  // All new lines come right behind the first one that has changed, unless there are several carets.
  const first = newDoc.lineAt(start).number;
  const added = newDoc.lines - startState.doc.lines;
  if (added > 0 && newSelection.ranges.length > 1) return edit;
  const reader = new ListReader(startState);
  let isBelowText = false;
  for (let number = listStartAbove(startState, first); number <= newDoc.lines; number++) {
    const { from, text } = newDoc.line(number);
    const indent = indentOf(text);
    if (indent !== text) {
      const isNew = number > first && number <= first + added;
      const was = isNew ? null : readListLine(startState, number > first ? number - added : number);
      const [mark = ''] = itemMark.exec(text.slice(indent.length)) ?? [];
      const { length } = reader.changes;
      const isAboveEdit = from + indent.length < start;
      const isOutside = reader.read({ from, indent, mark, was, isAboveEdit, isBelowText });
      if (from > end && isOutside && was && !was.around && reader.changes.length === length) break;
    }
    isBelowText = indent !== text;
  }
  if (reader.changes.length === 0) return edit;
  return startState.update(edit, { changes: reader.changes, sequential: true, filter: false });
}
