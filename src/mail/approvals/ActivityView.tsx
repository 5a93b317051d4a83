/*
 * Shows the log of mail actions as a table that renders only the rows near the visible part, with
 * padding rows in place of the others. A row names its action, links its subject to a thread or
 * draft where the target is one, and offers Undo for recent actions that can be reversed. One map
 * of verbs decides both the wording and whether an action can be undone.
 */
import type { MailActivityRow } from '../../bridge/records/mail';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { TextButton } from '../../shared/controls/TextButton';
import { useRowWindow } from '../../shared/windowedList/useRowWindow';
import { TablePadRow } from '../../shared/windowedList/WindowPad';
import { formatMailDate, formatMailFullDate } from '../mailDates';
import { withMailStore } from '../mailErrors';
import { mailAccountById } from '../mailState';
import { undoMailOps } from '../operations/applyMailOp';
import { openMailCompose, openMailThread } from '../routes';
import { useMailRead } from '../useMailStore';

const rowLimit = 2000;
/**
 * One day: 24 × 60 × 60 × 1000 milliseconds.
 */
const undoableForMs = 86_400_000;
/**
 * Has to equal the number of cells in `ActivityRow`, since the padding rows span this many.
 */
const columns = 7;

/**
 * A verb added here gets an Undo button too, not just a label. That is why sending and creating a
 * folder are worded in `verbText` instead.
 */
const undoableVerbs: ReadonlyMap<string, string> = new Map([
  ['archive', 'Archived'],
  ['unarchive', 'Moved to Inbox'],
  ['trash', 'Moved to Trash'],
  ['untrash', 'Restored from Trash'],
  ['read', 'Marked as read'],
  ['unread', 'Marked as unread'],
  ['star', 'Starred'],
  ['unstar', 'Unstarred'],
  ['move', 'Moved'],
  ['label', 'Labelled'],
  ['unlabel', 'Removed a label'],
  ['snooze', 'Snoozed'],
  ['unsnooze', 'Unsnoozed'],
]);

const resultTones = {
  done: 'mod-success',
  sent: 'mod-success',
  failed: 'mod-danger',
  refused: 'mod-danger',
  denied: 'mod-warning',
};

/**
 * A send reads "Sent" only with the result `sent`; a denied or failed one stays "Asked to send". A
 * verb without a label is shown as it is.
 */
function verbText({ verb, result }: MailActivityRow): string {
  if (verb === 'send') return result === 'sent' ? 'Sent' : 'Asked to send';
  return verb === 'folder_create' ? 'Created a folder' : (undoableVerbs.get(verb) ?? verb);
}

/**
 * A draft is looked up before it is opened, so pressing the row of one that the store no longer
 * finds does nothing.
 */
function openSubject(target: string): void {
  if (target.startsWith('t_')) openMailThread(target);
  else if (withMailStore(null, (store) => store.draft(target))) openMailCompose(target);
}

function ActivityRow({ row }: { readonly row: MailActivityRow }) {
  const { at, actor, account, verb, target, summary, result, op } = row;
  const subject = summary ?? target ?? '';
  // An action done 23 hours ago can be undone, one done exactly 24 hours ago can't. The age is
  // taken at render, so a button already on screen stays until the row renders again. The cell
  // also needs an `op` to undo.
  const canUndo = result === 'done' && undoableVerbs.has(verb) && Date.now() - at < undoableForMs;
  return (
    <tr class="orvu-mail-act">
      <td class="mod-time" title={formatMailFullDate(at)}>
        {formatMailDate(at)}
      </td>
      <td class="mod-actor">{actor}</td>
      <td class="mod-account">{mailAccountById(account)?.label}</td>
      <td class="mod-verb">{verbText(row)}</td>
      <td class="mod-subject">
        {target && /^[td]_/.test(target) ? (
          <button type="button" class="orvu-link-btn" onClick={() => openSubject(target)}>
            {subject}
          </button>
        ) : (
          subject
        )}
      </td>
      <td class="mod-result">
        <span class={`orvu-badge ${resultTones[result] ?? ''}`}>{result}</span>
      </td>
      <td class="mod-undo">{canUndo && op && <TextButton label="Undo" onClick={() => undoMailOps([op])} />}</td>
    </tr>
  );
}

/** What agents have done with mail. */
export function ActivityView({ account }: { readonly account: string | null }) {
  // The account filter runs on what the store answers, so the row limit counts the rows of all
  // accounts together.
  const rows = useMailRead(
    [],
    (store) => store.activity(rowLimit, null).filter((row) => account === null || row.account === account),
    [account],
  );
  const { root, slices } = useRowWindow([rows.length], false);
  const [slice] = slices;
  // Stands after the hooks, so that they run in the same order whether or not there are rows.
  if (rows.length === 0 || !slice) return <NoticeBlock icon="bot" title="Nothing here" />;
  return (
    <table ref={root} class="orvu-mail-activity" aria-label="Agent activity">
      <tbody data-orvu-win={0}>
        <TablePadRow columns={columns} height={slice.padTop} />
        {rows.slice(slice.first, slice.first + slice.count).map((row) => (
          <ActivityRow key={row.id} row={row} />
        ))}
        <TablePadRow columns={columns} height={slice.padBottom} />
      </tbody>
    </table>
  );
}
