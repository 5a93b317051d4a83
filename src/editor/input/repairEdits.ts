import {
  ChangeSet,
  type ChangeSpec,
  EditorState,
  StateEffect,
  type Text,
  type Transaction,
  type TransactionSpec,
} from '@codemirror/state';
import { byteOrderMark, endsWithReturn, hasByteOrderMark, splitsLineEnd } from '../text/invisibleCharacters';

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

/**
 * Edits are made as if a line end were one character and the text began at its first letter. This makes them true: line
 * ends stay whole, new ones are like those around them, and a byte-order mark stays in front.
 */
export const repairEdits = EditorState.transactionFilter.of((tr) => {
  if (!tr.docChanged || !editsOfPeople.some((event) => tr.isUserEvent(event))) return tr;
  const repairs = [...byteOrderMarkRepairs(tr), ...lineEndRepairs(tr)];
  return repairs.length ? repaired(tr, ChangeSet.of(repairs, tr.changes.newLength, '\n')) : tr;
});
