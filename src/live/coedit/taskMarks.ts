import * as Y from 'yjs';
import { lineEnd, lineStart } from '../../shared/text/lineBounds';
import { type TextChange, withChanges } from '../../shared/text/textChanges';
import { applyTextChanges, coeditRemoteOrigin } from './sharedText';

/** A task whose box has more than one mark, up to the first of them; then the others. */
const crowdedBox = /^([ \t>]*(?:[-*+]|\d+[.)]) \[[ xX])([ xX]+)\]/;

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

/**
 * Of two people who tick one box within the same moment, or take that back, each puts a mark into it. Everybody who sees that
 * takes away all but the first: it is the same one for all, so one stays. The mark of a task that another has removed in that
 * moment goes, too.
 */
export function keepTaskMarksSingle(text: Y.Text): void {
  const suspects: number[] = [];
  text.observe(({ delta }, { origin }) => {
    if (origin !== coeditRemoteOrigin) return;
    let at = 0;
    for (const { retain = 0, insert = '' } of delta) {
      at += retain;
      if (typeof insert !== 'string') continue;
      if (/^[ xX]$/.test(insert)) suspects.push(at);
      at += insert.length;
    }
  });
  // While Yjs still tidies up after a change, it can tell nobody of a next one's deletion: editors would keep what is gone.
  text.doc?.on('afterAllTransactions', () => {
    if (suspects.length === 0) return;
    const now = text.toString();
    const marks = [...new Set(suspects.splice(0))];
    const lines = new Set(marks.map((at) => lineStart(now, at)));
    const changes = [...lines].flatMap((start): TextChange[] => {
      const [, first = '', others] = crowdedBox.exec(now.slice(start, lineEnd(now, start))) ?? [];
      const from = start + first.length;
      return others ? [{ from, to: from + others.length, insert: '' }] : [];
    });
    for (const at of marks) {
      if (/[ xX]/.test(now.charAt(at)) && isLeftOver(text, at)) changes.push({ from: at, to: at + 1, insert: '' });
    }
    applyTextChanges(
      text,
      changes.sort((a, b) => a.from - b.from),
    );
  });
}

const taskLine = /^([ \t>]*(?:[-*+]|\d+[.)]) \[)([ xX])(\].*)$/gm;

interface TaskMark {
  readonly at: number;
  readonly mark: string;
}

/** The marks of all tasks, by the rest of their lines. Lines that stand more than once are left out. */
function taskMarks(text: string): ReadonlyMap<string, TaskMark> {
  const marks = new Map<string, TaskMark | null>();
  for (const { 1: start = '', 2: mark = '', 3: end = '', index } of text.matchAll(taskLine)) {
    marks.set(start + end, marks.has(start + end) ? null : { at: index + start.length, mark });
  }
  return new Map([...marks].flatMap(([line, mark]) => (mark ? [[line, mark]] : [])));
}

/** Whether a task has gone from a text, rather than been written anew: between those around it is nothing else. */
function isRemoved(line: string, before: ReadonlyMap<string, TaskMark>, after: ReadonlyMap<string, TaskMark>): boolean {
  const [lines, left] = [[...before.keys()], [...after.keys()]];
  const at = lines.indexOf(line);
  const last = lines.slice(0, at).findLast((other) => after.has(other));
  const next = lines.slice(at).find((other) => after.has(other));
  return left.indexOf(last ?? '') + 1 === (next === undefined ? left.length : left.indexOf(next));
}

/**
 * Merges the ticks of tasks by the rest of their lines, so that no mark is taken for a word. Answers those that change, and
 * both foreign texts with marks that leave only words to be merged: where one side has removed a task, its tick goes, too.
 */
export function mergeTaskMarks(
  mine: string,
  base: string,
  theirs: string,
  isOld: (at: number, mark: string) => boolean,
): { readonly changed: ReadonlyMap<string, string>; readonly base: string; readonly theirs: string } {
  const [own, before, after] = [taskMarks(mine), taskMarks(base), taskMarks(theirs)];
  const changed = new Map<string, string>();
  for (const [line, { at, mark }] of own) {
    const other = after.get(line)?.mark ?? mark;
    if (other !== mark && other !== before.get(line)?.mark && !isOld(at, other)) changed.set(line, other);
  }
  const withMarks = (text: string, marks: ReadonlyMap<string, TaskMark>) => {
    const changes = [...marks].flatMap(([line, { at, mark }]): TextChange[] => {
      const insert = (own.get(line) ?? before.get(line))?.mark ?? mark;
      if (insert === mark) return [];
      const isMerged = (own.has(line) && after.has(line)) || isRemoved(line, before, own.has(line) ? after : own);
      return isMerged ? [{ from: at, to: at + 1, insert }] : [];
    });
    return withChanges(text, changes);
  };
  return { changed, base: withMarks(base, before), theirs: withMarks(theirs, after) };
}

/** Sets marks in the text that a list of changes makes: a task may have moved. */
export function withTaskMarks(
  text: string,
  changes: readonly TextChange[],
  marks: ReadonlyMap<string, string>,
): TextChange[] {
  const places = [...taskMarks(withChanges(text, changes))].flatMap(([line, { at }]) => {
    const mark = marks.get(line);
    return mark === undefined ? [] : [{ at, mark }];
  });
  let [next, grown] = [0, 0];
  const placesUntil = (end: number, shift: number) => {
    const first = next;
    while ((places[next]?.at ?? end) < end) next++;
    return places.slice(first, next).map(({ at, mark }) => ({ from: at - shift, to: at - shift + 1, insert: mark }));
  };
  const marked = changes.flatMap(({ from, to, insert }): TextChange[] => {
    const start = from + grown;
    const before = placesUntil(start, grown);
    grown += insert.length - (to - from);
    return [...before, { from, to, insert: withChanges(insert, placesUntil(start + insert.length, start)) }];
  });
  return [...marked, ...placesUntil(Number.POSITIVE_INFINITY, grown)];
}
