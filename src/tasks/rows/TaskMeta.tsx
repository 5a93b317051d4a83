import { ValueChip } from '../../shared/blocks/ValueChip';
import { Icon } from '../../shared/icons/Icon';
import { cleanLinkText } from '../../shared/text/linkText';
import { chipHue } from '../../shared/text/textHues';
import type { TaskField } from '../../state/settings/compoundPreferences';
import type { TaskRecord } from '../../state/tasks/taskRecord';

const maxCardChips = 3;

/** How many of a task's subtasks are finished. */
export interface SubtaskCount {
  readonly done: number;
  readonly total: number;
}

/** The values that a card shows of a task. A row has room for its first project only. */
export function cardChips(task: TaskRecord, fields: readonly TaskField[], projects = task.projects): string[] {
  return [
    ...(fields.includes('contexts') ? task.contexts : []),
    ...(fields.includes('projects') ? projects.map(cleanLinkText) : []),
    ...(fields.includes('group') && task.group !== null ? [task.group] : []),
  ].slice(0, maxCardChips);
}

/** A chip for each value, in its hue. */
export function HuedChips({ labels }: { readonly labels: readonly string[] }) {
  return (
    <>
      {[...new Set(labels)].map((label) => (
        <ValueChip key={label} label={label} hue={chipHue(label)} />
      ))}
    </>
  );
}

export function SubtasksMark({ done, total }: SubtaskCount) {
  return (
    <span class="orvu-task-subtasks orvu-tnum" title="Subtasks finished">
      <Icon name="list-tree" size={12} />
      {done}/{total}
    </span>
  );
}

export function FlagMark({ size = 12 }: { readonly size?: number }) {
  return (
    <span class="orvu-flag" role="img" title="Flagged" aria-label="Flagged">
      <Icon name="flag" size={size} />
    </span>
  );
}
