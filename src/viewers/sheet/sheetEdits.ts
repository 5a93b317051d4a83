import { errorText } from '../../bridge/hostErrors';
import type { CellEdit, SheetStructuralEdit, SheetTab } from '../../bridge/records/sheets';
import { vaultStore } from '../../bridge/vaultStore';
import { toast, toastIfFails } from '../../shared/toast/toast';
import { type CellPos, columnLetters, type GridRect, isSameCell, mapRect } from './cells';
import { stripSheetErrorPrefix } from './sheetBook';

export interface SheetUndoEntry {
  /** The name of the worksheet that it belongs to. */
  readonly tab: string;
  readonly before: readonly CellEdit[];
  readonly after: readonly CellEdit[];
  readonly at: number;
}

/** The newest step is the last. */
export type SheetSteps = readonly SheetUndoEntry[];

/** What every operation is given by the view. */
export interface SheetOps {
  readonly path: string;
  readonly tab: SheetTab;
  /** Of the file when the book was loaded. */
  readonly hash: string | null;
  readonly locked: boolean;
  readonly setUndo: (change: (steps: SheetSteps) => SheetSteps) => void;
  readonly setRedo: (change: (steps: SheetSteps) => SheetSteps) => void;
  /** Reads the book again, after a write with what was written. After a change that this doesn't explain, some steps may be gone. */
  readonly reload: (written?: readonly CellEdit[] | SheetStructuralEdit) => void;
}

const sheetEditMergeMs = 600;

/** Says what didn't work in an ordinary toast: one of an error would lie over the grid for 15 seconds. */
export function toastSheetProblem(text: string): void {
  toast(text, undefined, 'success', undefined, { icon: 'circle-alert' });
}

export function toastSheetFailure(error: unknown): void {
  toastSheetProblem(stripSheetErrorPrefix(errorText(error)));
}

export function toastSheetChanged(): void {
  toastSheetProblem('That sheet changed on disk; reloading rather than overwriting it.');
}

/**
 * False when the host refused a write, which `tell` is told. A sheet that others have changed is read again, so that the next
 * try finds it as it is.
 */
function isWritten(ops: SheetOps, write: () => void, tell = toastSheetFailure): boolean {
  return toastIfFails(write, (error) => {
    if (!errorText(error).includes('changed on disk')) return tell(error);
    toastSheetChanged();
    ops.reload();
  });
}

/** One step for two quick edits of the same cell, else null. */
export function mergeSheetEdits(previous: SheetUndoEntry | undefined, next: SheetUndoEntry): SheetUndoEntry | null {
  if (!previous || previous.tab !== next.tab || next.at - previous.at > sheetEditMergeMs) return null;
  const [older, newer] = [previous, next].map(({ after }) => (after.length === 1 ? after[0] : undefined));
  return older && newer && isSameCell(older, newer) ? { ...next, before: previous.before } : null;
}

/**
 * The steps that can still be taken after a change by others, where their cells now stand. One whose cells others have
 * written in ends them, and so does a formula: what it refers to may have moved.
 */
export function followSteps(
  steps: SheetSteps,
  tab: string,
  follow: (cell: CellPos) => CellPos | null,
): readonly SheetUndoEntry[] {
  const followEdits = (edits: readonly CellEdit[]) =>
    edits.flatMap((edit) => {
      const cell = edit.text.startsWith('=') ? null : follow(edit);
      return cell ? [{ ...cell, text: edit.text }] : [];
    });
  const followed = steps.map((step) => {
    const [before, after] = [followEdits(step.before), followEdits(step.after)];
    const isWhole = before.length === step.before.length && after.length === step.after.length;
    return step.tab === tab && isWhole ? { ...step, before, after } : null;
  });
  return followed.slice(followed.lastIndexOf(null) + 1).filter((step) => step !== null);
}

/** Writes cells as one step that can be undone. False when the host refused, which `tell` is told. */
export function applySheetEdits(ops: SheetOps, edits: readonly CellEdit[], tell = toastSheetFailure): boolean {
  const { path, tab, hash } = ops;
  const before = edits.map(({ row, col }) => ({ row, col, text: tab.cells[row]?.[col] ?? '' }));
  if (ops.locked || edits.every(({ text }, index) => text === before[index]?.text)) return true;
  if (!isWritten(ops, () => vaultStore().sheetSetMany(path, tab.name, edits, hash), tell)) return false;
  const step = { tab: tab.name, before, after: edits, at: Date.now() };
  ops.setUndo((steps) => {
    const merged = mergeSheetEdits(steps.at(-1), step);
    return merged ? [...steps.slice(0, -1), merged] : [...steps, step];
  });
  ops.setRedo(() => []);
  ops.reload(edits);
  return true;
}

/** Edits that put one text into every cell of a rectangle. */
export function sameTextEdits(rect: GridRect, text: string): readonly CellEdit[] {
  return mapRect(rect, (row, col) => ({ row, col, text })).flat();
}

export function clearSheetRange(ops: SheetOps, rect: GridRect): void {
  if (!ops.locked) applySheetEdits(ops, sameTextEdits(rect, ''));
}

/** Takes back, or makes again, the newest step of `source`, and moves it to the other stack. */
export function replaySheetUndo(ops: SheetOps, source: SheetSteps, other: SheetSteps, isRedo: boolean): void {
  const step = source.at(-1);
  if (!step) return;
  const edits = isRedo ? step.after : step.before;
  if (!isWritten(ops, () => vaultStore().sheetSetMany(ops.path, step.tab, edits, ops.hash))) return;
  (isRedo ? ops.setRedo : ops.setUndo)(() => source.slice(0, -1));
  (isRedo ? ops.setUndo : ops.setRedo)(() => [...other, step]);
  ops.reload(edits);
}

/** Inserts or removes a row or column. The recorded steps would then name other cells, so they go. */
export function applySheetStructural(ops: SheetOps, edit: SheetStructuralEdit, index: number): void {
  if (ops.locked) return;
  if (!isWritten(ops, () => vaultStore().sheetStructural(ops.path, ops.tab.name, edit, index, ops.hash))) return;
  ops.setUndo(() => []);
  ops.setRedo(() => []);
  ops.reload(edit);
  const what = edit.endsWith('row') ? `row ${index + 1}` : `column ${columnLetters(index)}`;
  toast(`${edit.startsWith('insert') ? 'Inserted' : 'Deleted'} ${what}`);
}
