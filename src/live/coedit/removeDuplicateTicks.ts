import * as Y from 'yjs';
import { lineEnd, lineStart } from '../../shared/text/lineBounds';
import type { TextChange } from '../../shared/text/textChanges';
import { applyTextChanges, coeditExternalOrigin, coeditRemoteOrigin } from './sharedText';

/** A task whose box has more than one mark, up to the first of them; then the others. */
const crowdedBox = /^([ \t>]*(?:[-*+]|\d+[.)]) \[[ xX])([ xX]+)\]/;

/** One change may bring the marks of several ticks, and words beside them. Nobody ticks more at once than this. */
const marksAtEnds = /^[ xX]{1,99}|[ xX]{1,99}$/g;

/** Whether the letter at this place is the mark of a box that was deleted around it. */
function isLeftOver(text: Y.Text, at: number): boolean {
  let [stood, before, after] = [0, '', ''];
  for (let item = text._start; item && stood <= at + 1; item = item.right) {
    const letters = item.content instanceof Y.ContentString ? item.content.str : '';
    if (!item.deleted) stood += letters.length;
    else if (stood === at) before += letters;
    else if (stood === at + 1) after += letters;
  }
  return /\[[ xX]*$/.test(before) && /^[ xX]*\]/.test(after);
}

/** A redo brings back the mark with its task. */
function joinLastSteps(steps: Y.UndoManager['undoStack']): void {
  const last = steps.pop();
  const before = steps.at(-1);
  if (last && before) before.deletions = Y.mergeDeleteSets([before.deletions, last.deletions]);
}

/**
 * Of two people who tick one box within the same moment, or take that back, each puts a mark into it. Everybody who sees that
 * takes away all but the first: it is the same one for all, so one stays. The mark of a task that another has removed in that
 * moment goes, too, as does the one in a new task that is undone. Where news is late, one may take away just the mark that was
 * the first for another: whoever then finds the box empty puts a blank into it.
 */
export function removeDuplicateTicks(text: Y.Text): void {
  const suspects: number[] = [];
  /** Where others have deleted something. */
  const gaps: number[] = [];
  /** Those that stayed here when others were taken away. */
  const firstMarks: Y.RelativePosition[] = [];
  text.observe(({ delta }, { origin }) => {
    const isRemote = origin === coeditRemoteOrigin;
    const isUndo = origin instanceof Y.UndoManager;
    let at = 0;
    for (const { retain = 0, insert = '', delete: deleted } of delta) {
      // Undoing a task leaves the mark that another has put into it.
      if (retain === 1 && isUndo) suspects.push(at);
      at += retain;
      if (deleted && isRemote && firstMarks.length > 0) gaps.push(at);
      if (typeof insert !== 'string') continue;
      for (const { 0: marks, index } of isRemote || isUndo ? insert.matchAll(marksAtEnds) : [])
        suspects.push(...Array.from(marks, (_, place) => at + index + place));
      at += insert.length;
    }
  });
  // While Yjs still tidies up after a change, it can tell nobody of a next one's deletion: editors would keep what is gone.
  text.doc?.on('afterAllTransactions', (doc, [cause]) => {
    if (suspects.length + gaps.length === 0) return;
    const now = text.toString();
    const marks = [...new Set(suspects.splice(0))];
    const lines = new Set(marks.map((at) => lineStart(now, at)));
    const changes = [...lines].flatMap((start): TextChange[] => {
      const [, first = '', others] = crowdedBox.exec(now.slice(start, lineEnd(now, start))) ?? [];
      const from = start + first.length;
      if (!others) return [];
      firstMarks.push(Y.createRelativePositionFromTypeIndex(text, from - 1));
      return [{ from, to: from + others.length, insert: '' }];
    });
    const isFirstMark = (at: number) =>
      firstMarks.some((mark) => Y.createAbsolutePositionFromRelativePosition(mark, doc)?.index === at);
    for (const at of gaps.splice(0)) {
      if (now.slice(at - 1, at + 1) === '[]' && isFirstMark(at)) changes.push({ from: at, to: at, insert: ' ' });
    }
    for (const at of marks) {
      if (/[ xX]/.test(now.charAt(at)) && isLeftOver(text, at)) changes.push({ from: at, to: at + 1, insert: '' });
    }
    if (changes.length === 0) return;
    const inOrder = changes.sort((a, b) => a.from - b.from);
    const undo = cause?.origin instanceof Y.UndoManager ? cause.origin : null;
    doc.transact(() => applyTextChanges(text, inOrder), undo ?? coeditExternalOrigin);
    if (undo) joinLastSteps(undo.undoing ? undo.redoStack : undo.undoStack);
  });
}
