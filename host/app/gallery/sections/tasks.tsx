/*
 * Shows tasks as rows and as cards, using the same three records for both and one more for the
 * rows. Records are built during rendering from a complete blank task plus the few fields a sample
 * is about, with due dates counted from today.
 */
import { addDays, todayIso } from '../../../../src/shared/dates/days';
import type { TaskRecord } from '../../../../src/state/tasks/taskRecord';
import { TaskCard } from '../../../../src/tasks/rows/TaskCard';
import { TaskRow } from '../../../../src/tasks/rows/TaskRow';
import type { GallerySection } from '../section';

export const taskSections: readonly GallerySection[] = [
  { title: 'Task rows', Samples: Rows },
  { title: 'Task cards', Samples: Cards },
];

const blank = { due: null, scheduled: null, recurrence: null, completedDate: null, group: null, priority: null };

/**
 * Later spreads win, so a given field replaces any default. The path is made from the title and
 * serves as the key of the cards, so titles in one list must differ.
 */
function sample(title: string, fields: Partial<TaskRecord> = {}): TaskRecord {
  const flags = { done: false, archived: false, flagged: false };
  const place = { path: `Garden/${title}.md`, folder: 'Garden', mtimeMs: 0, ctimeMs: 0 };
  const words = { title, id: null, status: null, priorityRank: -1, contexts: [], projects: [] };
  return { ...blank, ...flags, ...place, ...words, ...fields };
}

/**
 * Functions, so that today is asked for at each render: this task stays one day late and the next
 * one due today, whenever the gallery is opened.
 */
const late = () => sample('Lift the dahlias', { id: 'GRD-27', due: addDays(todayIso(), -1), contexts: ['outside'] });
const flagged = () => sample('Water the cuttings', { due: todayIso(), flagged: true, recurrence: 'daily' });
const done = () => sample('Find the crates', { done: true, status: 'done' });

function Rows() {
  // The first two rows stand at the top level, selected and overdue; the other two are one step
  // deeper, with last marking the end of that branch.
  return (
    <div class="gallery-flush orvu-tasks">
      <TaskRow task={flagged()} selected />
      <TaskRow task={late()} />
      <TaskRow task={sample('Label the tubers')} depth={1} />
      <TaskRow task={done()} depth={1} last />
    </div>
  );
}

function Cards() {
  return (
    <div class="orvu-matrix-body">
      {[late(), flagged(), done()].map((task) => (
        <TaskCard key={task.path} task={task} today={todayIso()} />
      ))}
    </div>
  );
}
