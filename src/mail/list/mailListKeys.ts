import type { MailKeyAction } from '../../shared/shortcuts/appShortcuts';
import { createMailDraft, type ReplyMode } from '../drafts/createMailDraft';
import { applyMailOp, undoLastMailOp } from '../operations/applyMailOp';
import { labelOrMove } from '../operations/labelOrMove';
import type { MailboxMode } from '../operations/mailboxChoices';
import { pickAndSnooze } from '../operations/SnoozePicker';
import {
  cursorIndex,
  moveCursor,
  openRow,
  removeAndAdvance,
  revealRow,
  rowElement,
  type ShownList,
} from './listCursor';
import type { MailListRow } from './mailRows';
import { clearMailBulk, mailBulkSelection, mailOpenThread, setMailOpenThread, toggleMailBulk } from './mailSelection';

/** False lets the key go on to older handlers. */
type ListKey = (list: ShownList) => boolean;

const cursorRow = (list: ShownList) => list.rows[cursorIndex(list)];
const keysOf = (rows: readonly MailListRow[]) => rows.map(({ key }) => key);
const pickerAnchor = (list: ShownList) => rowElement(list.element, cursorRow(list)?.key) ?? list.element;

/** A key that is used whenever `find` finds something to act on. */
function on<T>(
  find: (list: ShownList) => T | null | undefined | false,
  act: (list: ShownList, found: T) => void,
): ListKey {
  return (list) => {
    const found = find(list);
    if (found) act(list, found);
    return Boolean(found);
  };
}

const always = (act: (list: ShownList) => void) => on(() => true, act);

/** The checked rows, else the cursor's. */
function targets(list: ShownList): readonly MailListRow[] | null {
  const checked = mailBulkSelection(list.leafId);
  const cursor = cursorRow(list);
  const rows = list.rows.filter((row) => (checked.size > 0 ? checked.has(row.key) : row === cursor));
  return rows.length > 0 ? rows : null;
}

const mark = (verb: 'read' | 'unread') =>
  on(targets, ({ leafId }, rows) => {
    applyMailOp(verb, keysOf(rows));
    clearMailBulk(leafId);
  });

const file = (mode: MailboxMode) =>
  on(targets, (list, rows) => labelOrMove(pickerAnchor(list), mode, rows, () => clearMailBulk(list.leafId)));

const answer = (mode: ReplyMode) =>
  on(
    (list) => list.rows.find(({ thread }) => thread === mailOpenThread(list.leafId)) ?? cursorRow(list),
    (_, { key, account }) => createMailDraft({ mode, replyTo: key, account }),
  );

const back = on(
  ({ split, leafId }) => !split && mailOpenThread(leafId),
  (list) => {
    const index = cursorIndex(list);
    setMailOpenThread(list.leafId, null);
    if (index >= 0) revealRow(list, index);
  },
);

const clearSelection = on(
  ({ leafId }) => mailBulkSelection(leafId).size > 0,
  ({ leafId }) => clearMailBulk(leafId),
);

/** What a list does with each key. */
export const mailListKeys: Readonly<Record<MailKeyAction, ListKey>> = {
  next: always((list) => moveCursor(list, Math.min(cursorIndex(list) + 1, list.rows.length - 1))),
  prev: always((list) => moveCursor(list, Math.max(cursorIndex(list) - 1, 0))),
  open: on(cursorRow, ({ leafId }, row) => openRow(leafId, row)),
  back,
  archive: on(targets, (list, rows) => removeAndAdvance(list, 'archive', rows)),
  trash: on(targets, (list, rows) => removeAndAdvance(list, 'trash', rows)),
  star: on(targets, (_, rows) => applyMailOp(rows.every(({ starred }) => starred) ? 'unstar' : 'star', keysOf(rows))),
  read: mark('read'),
  unread: mark('unread'),
  label: file('label'),
  move: file('move'),
  snooze: on(targets, (list, rows) =>
    pickAndSnooze(pickerAnchor(list), keysOf(rows), () => clearMailBulk(list.leafId)),
  ),
  select: on(cursorRow, ({ leafId }, { key }) => toggleMailBulk(leafId, key)),
  clear: (list) => clearSelection(list) || back(list),
  undo: undoLastMailOp,
  compose: always(({ account }) => createMailDraft({ mode: 'new', account })),
  reply: answer('reply'),
  replyAll: answer('reply-all'),
  forward: answer('forward'),
  search: on(
    ({ element }) => element.closest('.orvu-mail-view')?.querySelector<HTMLInputElement>('.orvu-mail-search'),
    (_, input) => {
      input.focus();
      input.select();
    },
  ),
};
