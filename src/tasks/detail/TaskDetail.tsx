import { useLayoutEffect, useRef } from 'preact/hooks';
import { filePathSet } from '../../bridge/vaultTree';
import { PropertiesPanel } from '../../components/properties/PropertiesPanel';
import { mountNoteEditor } from '../../editor/noteEditor/mountNoteEditor';
import { useFinishedFields } from '../../shared/controls/finishOpenField';
import { movedPath } from '../../shared/pathParts';
import { onPathMoved } from '../../state/files/pathMoves';
import { tasksByPath } from '../../state/tasks/taskMap';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { TaskIdChip } from '../marks/Marks';
import { StatusButton } from '../marks/StatusButton';
import { useTitleField } from '../rows/useTitleField';
import { ActivityIdPrompt, ActivityLog } from './ActivityLog';
import { taskDetailKeys } from './detailKeys';
import { SubtasksSection } from './SubtasksSection';

/** The detail with its keys. */
export function TaskDetailScope({ path }: { readonly path: string }) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of the controls inside it
    <div class="orvu-task-detail-scope" onKeyDown={(event) => taskDetailKeys(path, event)}>
      <TaskDetail path={path} />
    </div>
  );
}

/** All of one task: its properties, its text, its subtasks and its activity. */
export function TaskDetail({ path }: { readonly path: string }) {
  const shown = useRef<TaskRecord | undefined>(undefined);
  /** What was opened last, and where that has its note now. */
  const opened = useRef({ path, place: path });
  useLayoutEffect(
    () =>
      onPathMoved((from, to) => {
        opened.current.place = movedPath(opened.current.place, from, to);
      }),
    [],
  );
  // Another task, perhaps one that came under the first name of a renamed one.
  if (opened.current.place !== path) opened.current = { path, place: path };
  // While its file is gone it seems to be none. It may turn up under another name, and whoever writes in it goes on.
  const known = filePathSet.value.has(path) || shown.current?.path !== path ? undefined : shown.current;
  const task = tasksByPath.value.get(path) ?? known;
  shown.current = task;
  if (!task) return <p class="orvu-task-gone">This note is no longer a task.</p>;
  return <TaskPreview key={opened.current} task={task} openedPath={opened.current.path} />;
}

/** These the detail shows outside its properties. */
const shownElsewhere = ['type', 'title', 'id', 'dateCreated'];

function TaskPreview({ task, openedPath }: { readonly task: TaskRecord; readonly openedPath: string }) {
  const preview = useRef<HTMLDivElement>(null);
  useFinishedFields(preview);
  return (
    <div ref={preview} class="orvu-task-preview">
      <div class="orvu-task-preview-marks">
        <TaskIdChip task={task} />
        <StatusButton task={task} />
      </div>
      <DetailTitleInput task={task} />
      <PropertiesPanel path={task.path} variant="panel" taskBand={false} ignorePlacement omit={shownElsewhere} />
      <TaskNoteBody path={openedPath} />
      <SubtasksSection path={task.path} />
      <section class="orvu-task-section" aria-label="Activity">
        <div class="orvu-task-section-head">
          <h3>Activity</h3>
        </div>
        {task.id === null ? <ActivityIdPrompt task={task} /> : <ActivityLog key={task.id} id={task.id} />}
      </section>
    </div>
  );
}

function DetailTitleInput({ task }: { readonly task: TaskRecord }) {
  return <textarea class="orvu-task-preview-title" rows={1} {...useTitleField<HTMLTextAreaElement>(task)} />;
}

/** The text of the task's note in a whole editor, which saves itself and follows its file. */
function TaskNoteBody({ path }: { readonly path: string }) {
  const body = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = body.current;
    if (!element) return;
    const isTitle = (heading: string, now: string) => heading === tasksByPath.peek().get(now)?.title;
    const dispose = mountNoteEditor(element, path, true, () => {}, isTitle);
    return () => {
      dispose?.();
      element.replaceChildren();
    };
  }, [path]);
  return <div ref={body} class="orvu-task-preview-body" />;
}
