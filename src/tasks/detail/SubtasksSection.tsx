/*
 * Lists the subtasks of a task with their progress, and adds new ones. A new subtask is a note of
 * its own in the parent's folder, tied to it by a link in `projects`. The section holds no list
 * itself: it reads the shared task maps, and addSubtask bumps the revision so that they take in
 * the new note.
 */
import { useState } from 'preact/hooks';
import { vaultStore } from '../../bridge/vaultStore';
import { Icon } from '../../shared/icons/Icon';
import { answerOrToast } from '../../shared/toast/toast';
import { inputDraft } from '../../state/inputDrafts';
import { createTaskNote } from '../../state/tasks/createTask';
import { bumpTaskRevision, projectProgress, taskChildrenOf, tasksByPath } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { wikilinkTo } from '../../state/vault/linkTargets';
import { TaskLineInput } from '../quickAdd/TaskLineInput';
import { subtaskCount } from '../rows/subtaskCount';
import { TaskRow } from '../rows/TaskRow';

/** False when no task was made. One that can't be linked to its parent stays. */
function addSubtask(parent: TaskRecord, title: string): boolean {
  const path = createTaskNote(parent.folder, title);
  // Without a note there is nothing to link or announce, and the false tells the input that
  // nothing was added.
  if (path === null) return false;
  answerOrToast("Couldn't link the subtask", () =>
    vaultStore().propSet(path, 'projects', [wikilinkTo(parent.path, path)]),
  );
  // Comes after the link is written, so the task is read again with its parent in place. It also
  // runs when the link failed, as the note exists all the same.
  bumpTaskRevision([path]);
  return true;
}

/** The subtasks of a task, how far they are, and a line for more. */
export function SubtasksSection({ path }: { readonly path: string }) {
  const tasks = tasksByPath.value;
  const parent = tasks.get(path);
  if (!parent) return null;
  const progress = projectProgress(path);
  // A child path without a record gives an empty array, which flatMap drops, so the rows need no
  // check of their own.
  const children = (taskChildrenOf.value.get(path) ?? []).flatMap((child) => tasks.get(child) ?? []);
  return (
    <section class="orvu-task-section orvu-subtasks" aria-label="Subtasks">
      <div class="orvu-task-section-head">
        <h3>Subtasks</h3>
        {progress && (
          <>
            <span class="orvu-tnum">{`${progress.done}/${progress.total}`}</span>
            <div
              class="orvu-subtasks-progress"
              role="progressbar"
              aria-label="Subtasks done"
              aria-valuemin={0}
              aria-valuemax={progress.total}
              aria-valuenow={progress.done}
              style={{ '--done': progress.done / progress.total }}
            />
          </>
        )}
      </div>
      <div role="listbox" aria-label="Subtasks">
        {children.map((task) => (
          <TaskRow key={task.path} task={task} subtasks={subtaskCount(task.path)} />
        ))}
      </div>
      <AddSubtask parent={parent} />
    </section>
  );
}

function AddSubtask({ parent }: { readonly parent: TaskRecord }) {
  // Kept by the parent's path, so each task has its own unfinished subtask.
  const draft = `subtask:${parent.path}`;
  // The state keeps the answer of the first render, so typing doesn't change it later. Text left
  // from before opens the input at once but leaves the focus where it is; a click on the button
  // opens it with the focus.
  const [wasLeft] = useState(inputDraft(draft) !== '');
  const [isAdding, setAdding] = useState(wasLeft);
  return (
    <>
      <button type="button" class="orvu-task-add" hidden={isAdding} onClick={() => setAdding(true)}>
        <Icon name="plus" size={14} />
        Add subtask
      </button>
      {isAdding && (
        <div class="orvu-task-add is-open">
          <Icon name="plus" size={14} />
          <TaskLineInput
            class="orvu-subtasks-input"
            label="New subtask"
            placeholder="Subtask name"
            draft={draft}
            takesFocus={!wasLeft}
            onAdd={(title) => addSubtask(parent, title)}
            onClose={() => setAdding(false)}
          />
        </div>
      )}
    </>
  );
}
