import { relativeDayLabel } from '../../shared/dates/dayLabels';
import { type IsoDate, isRealDay } from '../../shared/dates/days';
import { Icon } from '../../shared/icons/Icon';
import { type TaskRecord, taskDay } from '../../state/tasks/taskRecord';

const dateKinds = {
  due: { name: 'Due', icon: 'calendar' },
  scheduled: { name: 'Scheduled', icon: 'clock' },
} as const;

function dayClass(day: IsoDate, today: IsoDate): 'overdue' | 'today' | 'later' {
  if (day === today) return 'today';
  return day < today && isRealDay(day) ? 'overdue' : 'later';
}

/** How pressing a task is, by its due date or else its scheduled one. */
export function taskWhenClass(task: TaskRecord, today: IsoDate): 'overdue' | 'today' | 'later' | 'done' | 'none' {
  if (task.done) return 'done';
  const day = taskDay(task);
  return day === null ? 'none' : dayClass(day, today);
}

interface TaskDateChipProps {
  readonly when: IsoDate | null;
  readonly kind: keyof typeof dateKinds;
  readonly today: IsoDate;
}

/** A date of a task, in words; nothing without one. */
export function TaskDateChip({ when, kind, today }: TaskDateChipProps) {
  if (when === null) return null;
  const { name, icon } = dateKinds[kind];
  return (
    <span class="orvu-task-when" data-when={dayClass(when, today)} title={`${name} ${when}`}>
      <Icon name={icon} size={11} />
      <span>{relativeDayLabel(when, today)}</span>
    </span>
  );
}

/** The mark of a task that repeats; nothing for any other. */
export function RepeatMark({ task }: { readonly task: TaskRecord }) {
  if (task.recurrence === null) return null;
  const title = `Repeats ${task.recurrence}`;
  return (
    <span class="orvu-task-repeat" role="img" title={title} aria-label={title}>
      <Icon name="refresh-cw" size={11} />
    </span>
  );
}
