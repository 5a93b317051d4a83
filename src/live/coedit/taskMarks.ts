import type * as Y from 'yjs';
import { lineEnd, lineStart } from '../../shared/text/lineBounds';
import { type TextChange, withChanges } from '../../shared/text/textChanges';
import { applyTextChanges, coeditRemoteOrigin } from './sharedText';

/** A task whose box has more than one mark, up to the first of them; then the others. */
const crowdedBox = /^([ \t>]*(?:[-*+]|\d+[.)]) \[[ xX])([ xX]+)\]/;

/**
 * Of two people who tick one box within the same moment, or take that back, each puts a mark into it. Everybody who sees that
 * takes away all but the first: it is the same one for all, so one stays.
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
    const lines = new Set(suspects.splice(0).map((at) => lineStart(now, at)));
    const changes = [...lines].flatMap((start): TextChange[] => {
      const [, first = '', others] = crowdedBox.exec(now.slice(start, lineEnd(now, start))) ?? [];
      const from = start + first.length;
      return others ? [{ from, to: from + others.length, insert: '' }] : [];
    });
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

/**
 * Merges the ticks of tasks whose lines both texts have, so that no mark is taken for a word. Answers their changes, and
 * both foreign texts with the marks of `mine`.
 */
export function mergeTaskMarks(
  mine: string,
  base: string,
  theirs: string,
  isOld: (at: number, mark: string) => boolean,
): { readonly changes: readonly TextChange[]; readonly base: string; readonly theirs: string } {
  const [own, before, after] = [taskMarks(mine), taskMarks(base), taskMarks(theirs)];
  const marksOfMine = (marks: ReadonlyMap<string, TaskMark>) =>
    [...marks].flatMap(([line, { at, mark }]): TextChange[] => {
      const insert = after.has(line) ? own.get(line)?.mark : undefined;
      return insert === undefined || insert === mark ? [] : [{ from: at, to: at + 1, insert }];
    });
  const changes = [...own].flatMap(([line, { at, mark }]): TextChange[] => {
    const insert = after.get(line)?.mark ?? mark;
    const isNew = insert !== mark && insert !== before.get(line)?.mark && !isOld(at, insert);
    return isNew ? [{ from: at, to: at + 1, insert }] : [];
  });
  return { changes, base: withChanges(base, marksOfMine(before)), theirs: withChanges(theirs, marksOfMine(after)) };
}
