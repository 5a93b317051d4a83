import { scrollToRow } from '../../shared/windowedList/scrollToRow';
import { leaveAndApplyMailOp } from '../operations/leavingRows';
import type { MailListRow, MailTarget } from './mailRows';
import { clearMailBulk, mailCursor, mailOpenThread, setMailCursor, setMailOpenThread } from './mailSelection';

/** A list as it is on the screen now. */
export interface ShownList {
  readonly leafId: string;
  readonly account: string | null;
  /** Whether the reader stands beside it. */
  readonly split: boolean;
  readonly rows: readonly MailListRow[];
  /** The scroller. */
  readonly element: HTMLElement;
}

/** -1 without a cursor on a loaded row. */
export function cursorIndex({ leafId, rows }: Pick<ShownList, 'leafId' | 'rows'>): number {
  const cursor = mailCursor(leafId);
  return cursor === null ? -1 : rows.findIndex(({ key }) => key === cursor);
}

/** The height of a row; all rows of a list have the same. */
export function rowHeight(list: HTMLElement): number {
  return list.querySelector<HTMLElement>('.orvu-mail-row')?.offsetHeight ?? 0;
}

export function rowElement(list: HTMLElement, key: string | undefined): HTMLElement | null {
  return key === undefined ? null : list.querySelector(`[data-key="${CSS.escape(key)}"]`);
}

/** Scrolls no further than needed, and focuses the row: at once, for the next key may follow, or when it is drawn. */
export function revealRow({ element, rows }: ShownList, index: number): void {
  scrollToRow(element, index, rowHeight(element));
  const row = () => rowElement(element, rows[index]?.key);
  if (row()) row()?.focus({ preventScroll: true });
  else requestAnimationFrame(() => row()?.focus({ preventScroll: true }));
}

export function openRow(leafId: string, { thread, key }: MailListRow): void {
  setMailOpenThread(leafId, thread, key);
}

/** A reader that is showing follows the cursor. */
export function moveCursor(list: ShownList, index: number): void {
  const row = list.rows[index];
  if (!row) return;
  if (list.split || mailOpenThread(list.leafId) !== null) openRow(list.leafId, row);
  else setMailCursor(list.leafId, row.key);
  revealRow(list, index);
}

/**
 * Archives or trashes conversations. Cursor and reader move on to the row after them, or else the one before; where the
 * list had lost them already, the cursor has moved on.
 */
export function removeAndAdvance(list: ShownList, verb: 'archive' | 'trash', removed: readonly MailTarget[]): void {
  const { leafId, rows, element, split } = list;
  const keys = new Set(removed.map(({ key }) => key));
  const first = rows.findIndex(({ key }) => keys.has(key));
  const after = first >= 0 ? rows.slice(first).find(({ key }) => !keys.has(key)) : rows[cursorIndex(list)];
  const next = after ?? rows[first - 1];
  if (element.contains(document.activeElement))
    (rowElement(element, next?.key) ?? element).focus({ preventScroll: true });
  leaveAndApplyMailOp(verb, [...keys]);
  clearMailBulk(leafId);

  const wasOpen = removed.some(({ thread }) => thread === mailOpenThread(leafId));
  if (wasOpen || keys.has(mailCursor(leafId) ?? '')) setMailCursor(leafId, next?.key ?? null);
  if (!wasOpen) return;
  if (split && next) openRow(leafId, next);
  else setMailOpenThread(leafId, null);
}
