import { indentService, language } from '@codemirror/language';
import {
  ChangeSet,
  type ChangeSpec,
  countColumn,
  EditorSelection,
  EditorState,
  type Extension,
  StateEffect,
  type Text,
  type Transaction,
  type TransactionSpec,
} from '@codemirror/state';
import {
  Decoration,
  type DecorationSet,
  Direction,
  EditorView,
  keymap,
  ViewPlugin,
  type ViewUpdate,
} from '@codemirror/view';
import { visibleLines } from './visibleLines';

/*
 * A text keeps what its file has and nobody sees: the "\r" of Windows line ends and a byte-order mark. They stand in the
 * document, so a file that is opened and left alone stays the same to the byte. Whoever writes never meets them: a line
 * end is one thing, and the text begins at its first letter.
 */

const byteOrderMark = '\uFEFF';

const hasByteOrderMark = (doc: Text) => doc.sliceString(0, 1) === byteOrderMark;
const endsWithReturn = (doc: Text, position: number) => doc.sliceString(position - 1, position) === '\r';
const splitsLineEnd = (doc: Text, position: number) => doc.sliceString(position - 1, position + 1) === '\r\n';

const hiddenReturn = Decoration.replace({});

function hiddenReturns(view: EditorView): DecorationSet {
  const ends = [...visibleLines(view)].filter(({ text }) => text.endsWith('\r')).map(({ to }) => to);
  return Decoration.set(ends.map((end) => hiddenReturn.range(end - 1, end)));
}

const hideReturns = ViewPlugin.fromClass(
  class {
    decorations: DecorationSet;

    constructor(view: EditorView) {
      this.decorations = hiddenReturns(view);
    }

    update(update: ViewUpdate): void {
      if (update.docChanged || update.viewportChanged) this.decorations = hiddenReturns(update.view);
    }
  },
  { decorations: (plugin) => plugin.decorations },
);

/** Where a caret goes that was meant for `position`. */
function caretPosition(doc: Text, position: number): number {
  if (position === 0) return hasByteOrderMark(doc) ? 1 : 0;
  return endsWithReturn(doc, position) && doc.lineAt(position).to === position ? position - 1 : position;
}

const keepCaretInText = EditorState.transactionFilter.of((tr) => {
  if (!tr.selection) return tr;
  const { ranges, mainIndex } = tr.selection;
  const moved = ranges.map((range) => {
    const anchor = caretPosition(tr.newDoc, range.anchor);
    const head = caretPosition(tr.newDoc, range.head);
    if (anchor === range.anchor && head === range.head) return range;
    return EditorSelection.range(anchor, head, range.goalColumn, undefined, range.assoc);
  });
  if (moved.every((range, i) => range === ranges[i])) return tr;
  return [tr, { selection: EditorSelection.create(moved, mainIndex), sequential: true }];
});

/** Forward from before a "\r" is the next line; the editor alone would stop behind the "\r", and be sent back. */
function stepOverLineEnd(view: EditorView, event: KeyboardEvent): boolean {
  const { doc, selection } = view.state;
  const { anchor, head, empty } = selection.main;
  const forward = view.textDirectionAt(head) === Direction.LTR ? 'ArrowRight' : 'ArrowLeft';
  if (event.key !== forward || event.metaKey || selection.ranges.length > 1) return false;
  if (!(empty || event.shiftKey) || !splitsLineEnd(doc, head + 1)) return false;
  const next = head + 2;
  view.dispatch({
    selection: { anchor: event.shiftKey ? anchor : next, head: next },
    scrollIntoView: true,
    userEvent: 'select',
  });
  return true;
}

/** Whether the line at `position` ends like those of Windows; the last one goes by the line before it. */
function isWindowsLine(doc: Text, position: number): boolean {
  const line = doc.lineAt(position);
  return endsWithReturn(doc, line.number === doc.lines && line.number > 1 ? line.from - 1 : line.to);
}

/** What a person's edit needs so that every line end stays whole, and those it adds are like the ones around them. */
function lineEndRepairs(tr: Transaction): ChangeSpec[] {
  const { doc } = tr.startState;
  const repairs: ChangeSpec[] = [];
  tr.changes.iterChanges((fromA, toA, fromB, toB, inserted) => {
    const returnStays = splitsLineEnd(doc, fromA);
    const breakStays = splitsLineEnd(doc, toA);
    if (inserted.length === 0) {
      if (returnStays && breakStays) return;
      if (breakStays && toA === fromA + 1 && tr.isUserEvent('delete')) {
        repairs.push({ from: toB, to: toB + 1 });
        return;
      }
    }
    if (returnStays) repairs.push({ from: fromB - 1, to: fromB });
    if (inserted.lines > 1 && isWindowsLine(doc, fromA)) {
      for (let number = 1; number < inserted.lines; number++) {
        const { to } = inserted.line(number);
        if (!endsWithReturn(inserted, to)) repairs.push({ from: fromB + to, insert: '\r' });
      }
    }
    if (endsWithReturn(inserted, inserted.length)) repairs.push({ from: toB - 1, to: toB });
    if (breakStays) repairs.push({ from: toB, insert: '\r' });
  });
  return repairs;
}

function byteOrderMarkRepairs(tr: Transaction): ChangeSpec[] {
  if (!hasByteOrderMark(tr.startState.doc) || hasByteOrderMark(tr.newDoc)) return [];
  const moved = tr.changes.mapPos(0, 1);
  const isLeft = tr.newDoc.sliceString(moved, moved + 1) === byteOrderMark;
  return [{ from: 0, insert: byteOrderMark }, ...(isLeft ? [{ from: moved, to: moved + 1 }] : [])];
}

/**
 * One edit out of an edit and its repairs. A "\r" that was taken away and put back stays where it is, or undoing would
 * lose the place of the caret.
 */
function repaired(tr: Transaction, repairs: ChangeSet): TransactionSpec {
  const { doc } = tr.startState;
  const changes: ChangeSpec[] = [];
  tr.changes.compose(repairs).iterChanges((from, to, _fromB, _toB, inserted) => {
    const kept = to > from && endsWithReturn(doc, to) && endsWithReturn(inserted, inserted.length) ? 1 : 0;
    changes.push({ from, to: to - kept, insert: inserted.slice(0, inserted.length - kept) });
  });
  return {
    ...tr,
    changes,
    selection: tr.selection?.map(repairs),
    effects: StateEffect.mapEffects(tr.effects, repairs),
  };
}

/** Undoing, other people's edits and texts from the disk are exact already, and carry none of these events. */
const editsOfPeople = ['input', 'delete', 'move'];

const repairEdits = EditorState.transactionFilter.of((tr) => {
  if (!tr.docChanged || !editsOfPeople.some((event) => tr.isUserEvent(event))) return tr;
  const repairs = [...byteOrderMarkRepairs(tr), ...lineEndRepairs(tr)];
  return repairs.length ? repaired(tr, ChangeSet.of(repairs, tr.changes.newLength, '\n')) : tr;
});

/** A new line starts as far in as the one before it, where the editor would count the "\r" of a blank line as a column. */
const indentLikeBlankLine = indentService.of(({ state }, position) => {
  const grammar = state.facet(language)?.name;
  if (grammar && grammar !== 'markdown') return undefined;
  const blanks = /^([ \t]*)\r$/.exec(state.doc.lineAt(position).text)?.[1];
  return blanks === undefined ? undefined : countColumn(blanks, state.tabSize);
});

/** Keeps the invisible characters of a file in the text and out of people's way. */
export function keepFileCharacters(): Extension {
  return [
    hideReturns,
    keepCaretInText,
    repairEdits,
    indentLikeBlankLine,
    keymap.of([{ any: stepOverLineEnd }]),
    EditorView.clipboardInputFilter.of((text) => text.replace(/\r\n?/g, '\n')),
    EditorView.clipboardOutputFilter.of((text) => text.replace(/\r(?=\n|$)/g, '')),
  ];
}
