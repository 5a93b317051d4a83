import type { ChangeSpec, Text, Transaction } from '@codemirror/state';
import type { SyntaxNode } from '../dialect/noteParser';
import { endsWithReturn } from '../text/invisibleCharacters';
import { columnsInside, depthOf, indentOf, indentTo, inQuoteOf, type Move, moveIndent, quoteOf } from './indentation';
import { type ListLine, listLinesOf, listStartAbove, nodeBefore } from './listLine';

/** An item that the next lines may stand in, or the text around all items. */
interface Place {
  readonly outer: Place | null;
  /** Where the item began before the edit. */
  readonly start: number;
  /** The indentation of its mark, before and now, and that of what stands in it. */
  readonly move: Move;
  readonly inside: string;
  /** Whether the edit moved it, and not what follows from that. */
  readonly isEdited: boolean;
  /** Whether it has a number, or an item around it has. */
  readonly isNumbered: boolean;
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
  /** Whether its number stays as it is. */
  readonly isKept: boolean;
  readonly isBelowText: boolean;
}

const itemMark = /^(?:\d+[.)]|[-+*])(?:[ \t]{1,4}(?![ \t])|[ \t]|(?=\r?$))/;

const numberOf = (doc: Text, { from }: SyntaxNode) => Number.parseInt(doc.sliceString(from, from + 12), 10);

const isMoved = ({ from, to }: Move) => from !== to;

/** Reads the lines of an edited text in their order, and gathers what has to follow in them. */
class ListReader {
  readonly changes: ChangeSpec[] = [];
  readonly #root: Place = {
    outer: null,
    start: -1,
    move: { from: '', to: '' },
    inside: '',
    isEdited: false,
    isNumbered: false,
    last: null,
  };
  #place = this.#root;
  /** How the text moves that the line above is in. */
  #textMove = this.#place.move;
  /** By the beginnings of lists. */
  readonly #counted = new Map<number, boolean>();

  constructor(private readonly doc: Text) {}

  /** Returns whether the line begins something that stands in no item. */
  read(line: EditedLine): boolean {
    const { from, indent, mark, was } = line;
    const isItem = mark !== '' && (was?.item || !was?.words.startsWith(mark));
    const joinsText = was?.item && line.isBelowText && depthOf(was.indent) === depthOf(indent);
    if (!isItem && (was?.goesOn || joinsText)) {
      // Words may go on at the edge of the text, out of their item. The edit may have put them into a quote, or taken them out.
      const isInside = was && columnsInside(this.#place.move.from, was.indent) > 0;
      const goesAlong = isInside && depthOf(was.indent) === depthOf(indent);
      if (goesAlong && isMoved(this.#textMove)) this.#replace(from, indent, moveIndent(was.indent, this.#textMove));
      return false;
    }
    const above = this.#place;
    const to = this.#stand(line);
    this.#replace(from, indent, to);
    this.#textMove = { from: was?.indent ?? to, to };
    const isOutside = this.#place.outer === null;
    if (isItem) this.#beginItem(line, to, above);
    else this.#place.last = null;
    return isOutside;
  }

  #replace(from: number, text: string, insert: string): void {
    if (insert !== text) this.changes.push({ from, to: from + text.length, insert });
  }

  /** The innermost place that fits. */
  #find(fits: (place: Place) => boolean): Place | null {
    let place: Place | null = this.#place;
    while (place && !fits(place)) place = place.outer;
    return place;
  }

  /** Finds the item that a line stands in now, and its indentation there. */
  #stand({ indent, was }: EditedLine): string {
    const isEdited = was?.indent !== indent;
    // A line stays in its item and moves with that, unless the edit moved it alone.
    const start = was?.around?.from ?? -1;
    const before = was && this.#find((place) => place.start === start && (!isEdited || isMoved(place.move)));
    const to = was && before ? moveIndent(was.indent, before.move) : indent;
    const isWithin = ({ inside }: Place) => columnsInside(inside, to) >= 0;
    // What has lost its item goes into one that the edit has moved above it. Else it stands where Markdown puts it, but in
    // nothing that stood beside it before.
    const takesIn = ({ move, inside, isEdited }: Place) =>
      isEdited ? columnsInside(move.to, to) > 0 : columnsInside(inside, to) >= 0 && columnsInside(move.from, to) > 0;
    const written = this.#find(isWithin);
    this.#place =
      this.#find(before || isEdited ? (place) => place === before || isWithin(place) : takesIn) ?? this.#root;

    const inside = this.#place.outer ? this.#place.inside : quoteOf(to);
    // Four columns further in than what holds it, anything is code.
    if (!was || (this.#place === written && columnsInside(inside, to) < 4)) return to;
    if (isEdited && !before) return was.indent;
    // What stood in an item without its mark takes that one's place.
    const mark = was.around?.getChild('ListMark');
    const lost = mark ? indentTo(this.doc, mark.from) : '';
    return (columnsInside(inside, lost) > 0 ? lost : inside) + to.slice(inQuoteOf(inside, to).length);
  }

  #beginItem(line: EditedLine, indent: string, above: Place): void {
    const outer = this.#place;
    const item = line.was?.item ?? null;
    const [digits = ''] = /^\d*/.exec(line.mark) ?? [];
    const kind = depthOf(indent) + line.mark.charAt(digits.length);
    if (outer.last?.kind !== kind) outer.last = null;
    const number = line.isKept ? digits : digits && this.#count(line, digits);
    // Right below a text that is in no numbered list, any number but 1 would be one of its words. To other programs, so would
    // be one that has become the first in its item.
    const isAlone = !above.isNumbered || (above === outer && item && nodeBefore(item));
    if (!line.isKept && line.isBelowText && isAlone && Number(number) > 1) {
      const lineEnd = endsWithReturn(this.doc, this.doc.line(1).to) ? '\r\n' : '\n';
      this.changes.push({ from: line.from, insert: quoteOf(indent).trimEnd() + lineEnd });
    }
    this.#replace(line.from + line.indent.length, digits, number);
    outer.last = { kind, number: Number(number), item };
    this.#place = {
      outer,
      start: item?.from ?? Number.NaN,
      move: this.#textMove,
      inside: `${indent}${' '.repeat(number.length + 1)}${line.mark.slice(digits.length + 1) || ' '}`,
      isEdited: line.was?.indent !== line.indent,
      isNumbered: digits !== '' || outer.isNumbered,
      last: null,
    };
  }

  /** Items of lists that count do so wherever they stand now, and so does a new one. All other numbers stay. */
  #count({ was, isBelowText }: EditedLine, digits: string): string {
    const { last, start } = this.#place;
    // The first one keeps its number where it stood before, unless it would be one of the words above.
    if (!last && was && !isBelowText && start === (was.around?.from ?? -1)) return digits;
    const isCounted = this.#isCounted(was?.item) && this.#isCounted(last?.item);
    return isCounted ? `${(last?.number ?? 0) + 1}` : digits;
  }

  /** Whether the list of an item counts from 1 on without a gap. Dates and years don't. Any number is right for a new item. */
  #isCounted(item: SyntaxNode | null | undefined): boolean {
    const list = item?.parent;
    if (list?.name !== 'OrderedList') return true;
    const known = this.#counted.get(list.from);
    if (known !== undefined) return known;
    const isCounted = list.getChildren('ListItem').every((each, index) => numberOf(this.doc, each) === index + 1);
    this.#counted.set(list.from, isCounted);
    return isCounted;
  }
}

/**
 * An edit of lists, with all that follows from it: what stands in an item goes with it, and lists that count from 1 on still
 * do. Any other line changes only where it would become something else.
 */
export function tidyLists(edit: Transaction): Transaction {
  const { startState, newDoc, changes, newSelection } = edit;
  const { doc } = startState;
  let start = newDoc.length;
  let end = 0;
  changes.iterChangedRanges((_, __, from, to) => {
    start = Math.min(start, from);
    end = to;
  });
  // All new lines come right behind the first one that has changed, unless there are several carets.
  const first = newDoc.lineAt(start).number;
  const added = newDoc.lines - doc.lines;
  if (added > 0 && newSelection.ranges.length > 1) return edit;
  const caret = newDoc.lineAt(newSelection.main.head).number;
  const oldLine = listLinesOf(startState);
  const reader = new ListReader(doc);
  let isBelowText = false;
  for (let number = listStartAbove(doc, oldLine, first); number <= newDoc.lines; number++) {
    const { from, text } = newDoc.line(number);
    const indent = indentOf(text);
    if (indent === text) {
      // Words are about to come where the caret is.
      isBelowText = number === caret && newSelection.main.empty;
      continue;
    }
    const isNew = number > first && number <= first + added;
    const was = isNew ? null : oldLine(number > first ? number - added : number);
    const [mark = ''] = itemMark.exec(text.slice(indent.length)) ?? [];
    const { length } = reader.changes;
    // A number stays above the edit, and where it was a word behind marks that are gone.
    const words = text.slice(indent.length);
    const wasWord = was !== null && was.words !== words && was.words.endsWith(words);
    const isKept = from + indent.length < start || wasWord;
    const isOutside = reader.read({ from, indent, mark, was, isKept, isBelowText });
    if (from > end && isOutside && was && !was.around && reader.changes.length === length) break;
    isBelowText = was?.isOpen ?? true;
  }
  if (reader.changes.length === 0) return edit;
  return startState.update(edit, { changes: reader.changes, sequential: true, filter: false });
}
