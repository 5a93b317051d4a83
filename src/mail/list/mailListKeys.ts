/*
 * Turns each mail key action into a function that acts on the list it is given and answers whether
 * the key was used. Entries other than `clear` and `undo` come from `on`, which joins a finder to
 * an action: the finder picks a row, a set of rows or an element, and the action runs only if
 * there is one. Open conversation and checked rows are looked up by the list's `leafId`, so one
 * table serves any list.
 */
import type { MailKeyAction } from '../../shared/shortcuts/appShortcuts';
import { createMailDraft, type ReplyMode } from '../drafts/createMailDraft';
import { withMailStore } from '../mailErrors';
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
import type { MailTarget } from './mailRows';
import { clearMailBulk, mailBulkSelection, mailOpenThread, setMailOpenThread, toggleMailBulk } from './mailSelection';

/** False lets the key go on to older handlers. */
type ListKey = (list: ShownList) => boolean;

const cursorRow = (list: ShownList) => list.rows[cursorIndex(list)];
const keysOf = (rows: readonly MailTarget[]) => rows.map(({ key }) => key);
/**
 * Falls back to the whole list when the cursor has no row or its row has no element.
 */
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

/**
 * The key counts as used even if nothing changes, as with `next` on the last row.
 */
const always = (act: (list: ShownList) => void) => on(() => true, act);

/** What the reader shows, else the cursor's row. A list of unread mail loses the conversation that is being read. */
function current(list: ShownList): MailTarget | null {
  const thread = mailOpenThread(list.leafId);
  const row = cursorRow(list) ?? null;
  // In a list of single messages this keeps the message's own key, so an action doesn't widen to
  // its whole thread.
  if (thread === null || row?.thread === thread) return row;
  // Without a store, or when the read fails, this is null and the key goes unused.
  const shown = withMailStore(null, (store) => store.thread(thread));
  const starred = shown?.messages.some((message) => message.starred) ?? false;
  return shown && { key: thread, thread, account: shown.account, starred };
}

/** The checked rows, else the current one. */
function targets(list: ShownList): readonly MailTarget[] | null {
  const checked = mailBulkSelection(list.leafId);
  const one = checked.size === 0 && current(list);
  // Follows the order of the list, and leaves out checked keys that have no row in it.
  const rows = one ? [one] : list.rows.filter(({ key }) => checked.has(key));
  // An empty array is truthy, so `on` would take the key with nothing to act on.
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
  on(current, (_, { key, account }) => createMailDraft({ mode, replyTo: key, account }));

const back = on(
  ({ split, leafId }) => !split && mailOpenThread(leafId),
  (list) => {
    const index = cursorIndex(list);
    // With a null thread, `row` defaults to null as well, so the cursor stays where it was.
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
  // One step for each press: with rows checked, the first press unchecks them and the next one
  // closes the conversation.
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
      // Typing then replaces the earlier query.
      input.select();
    },
  ),
};
