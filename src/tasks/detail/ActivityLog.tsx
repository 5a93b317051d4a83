/*
 * Shows what happened to a task and takes new comments. The log is read from a signal by the
 * task's id, so the entries are drawn again when it changes. The text of an unsent comment is kept
 * under the same id outside the component, and is still there when the task is opened again. A
 * task without an id gets a prompt that writes one.
 */
import type { TaskActivityEntry } from '../../bridge/records/tasks';
import { vaultStore } from '../../bridge/vaultStore';
import { TextButton } from '../../shared/controls/TextButton';
import { formatTimeAgo } from '../../shared/dates/clockTexts';
import { Icon } from '../../shared/icons/Icon';
import { toastIfFails } from '../../shared/toast/toast';
import { inputDraft, setInputDraft } from '../../state/inputDrafts';
import { nextTaskId } from '../../state/tasks/taskIds';
import { bumpTaskRevision } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { today } from '../../state/today';
import { invalidateSchema } from '../../state/vault/revisions';
import { activityLine } from './activityLine';
import { addTaskComment, taskActivityLog } from './taskActivityLog';

/** Stands for the log of a task without an id, since logs are kept by id. */
export function ActivityIdPrompt({ task }: { readonly task: TaskRecord }) {
  // The id is written before the two calls that announce the change, so whoever reads the task
  // again finds it. If the write throws, neither of them runs.
  const giveId = () => {
    vaultStore().propSet(task.path, 'id', nextTaskId(task.folder));
    bumpTaskRevision([task.path]);
    invalidateSchema(task.path);
  };
  return (
    <div class="orvu-activity-prompt">
      <span>Activity starts once this task has an ID</span>
      <TextButton label="Give it an ID" onClick={() => toastIfFails(giveId)} />
    </div>
  );
}

/** What happened to a task, and the box for a comment. */
export function ActivityLog({ id }: { readonly id: string }) {
  const entries = taskActivityLog(id).value;
  return (
    <>
      {entries.length > 0 && (
        <ol class="orvu-activity">
          {entries.map((entry, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: entries have no ids, and hold no state
            <ActivityItem key={index} entry={entry} />
          ))}
        </ol>
      )}
      <CommentBox id={id} />
    </>
  );
}

function ActivityItem({ entry }: { readonly entry: TaskActivityEntry }) {
  // Date.parse gives NaN for a text it can't read. The entry is then shown without a time, not
  // with a wrong one.
  const moment = Date.parse(entry.at);
  const time = <time dateTime={entry.at}>{Number.isNaN(moment) ? '' : formatTimeAgo(moment)}</time>;
  // Comments are split off first because they are shown in full as a paragraph. The other kinds
  // become one line through activityLine.
  if (entry.kind === 'comment') {
    return (
      <li class="orvu-activity-item mod-comment">
        <Icon name="message-square" size={14} />
        <div>
          {time}
          <p dir="auto">{entry.text}</p>
        </div>
      </li>
    );
  }
  const { icon, text } = activityLine(entry, today.value);
  return (
    <li class="orvu-activity-item">
      {icon}
      <span>{text}</span>
      {time}
    </li>
  );
}

function CommentBox({ id }: { readonly id: string }) {
  // The prefix keeps this draft apart from others that use the same id: a task T-12 has its text
  // under `comment:T-12`.
  const draft = `comment:${id}`;
  const text = inputDraft(draft);
  const comment = text.trim();
  const send = () =>
    toastIfFails(() => {
      // The keys get here even while the button is disabled, so blank text is checked once more.
      // It is cleared without making a comment.
      if (comment !== '') addTaskComment(id, comment);
      // Cleared only after the comment was added. If adding throws, this line is skipped and the
      // text stays in the box.
      setInputDraft(draft, '');
    });
  return (
    <div class="orvu-comment-box">
      <textarea
        class="orvu-textarea"
        aria-label="Comment"
        placeholder="Leave a comment…"
        rows={2}
        dir="auto"
        value={text}
        onInput={(event) => setInputDraft(draft, event.currentTarget.value)}
        onKeyDown={(event) => {
          // Enter alone still makes a new line; only with Ctrl or Cmd does it send.
          if (event.key !== 'Enter' || !(event.metaKey || event.ctrlKey)) return;
          event.preventDefault();
          send();
        }}
      />
      <TextButton label="Comment" disabled={comment === ''} onClick={send} />
    </div>
  );
}
