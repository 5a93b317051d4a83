/*
 * Names a group of tasks and draws what stands at its head: the button that folds it, the mark of
 * a status, the name and the count. `isStatusGroup` decides both where the name comes from and
 * whether there is a mark, so the two agree. No state is kept here: `collapsed` comes from the
 * caller, and a click only calls `onToggle`.
 */
import { Icon } from '../shared/icons/Icon';
import type { TaskGrouping } from '../state/settings/taskViewSettings';
import { humanize, statusGlyph } from '../state/tasks/taskGlyphs';
import { taskVocabularyCached } from '../state/tasks/taskVocabulary';
import { StatusMark } from './marks/Marks';
import { completedGroupId } from './taskPipeline';

interface NamedGroup {
  readonly id: string;
  readonly label: string;
}

/** Whether a group stands for one status. */
export function isStatusGroup({ id }: NamedGroup, by: TaskGrouping): boolean {
  return by === 'status' && id !== '' && id !== completedGroupId;
}

/** What a group or column is called. */
export function groupName(group: NamedGroup, by: TaskGrouping): string {
  // For a status group the id is the status, so the name is made from it and `label` is ignored.
  return isStatusGroup(group, by) ? humanize(group.id) : group.label || 'Ungrouped';
}

interface TwirlProps {
  readonly collapsed: boolean;
  readonly name?: string;
  readonly onToggle: () => void;
}

/** Folds a group. */
export function GroupTwirl({ collapsed, name = '', onToggle }: TwirlProps) {
  // Without a name the text would end in a space; trimmed, it is just "Expand" or "Collapse".
  const title = `${collapsed ? 'Expand' : 'Collapse'} ${name}`.trim();
  return (
    <button type="button" class="orvu-task-twirl" title={title} aria-expanded={!collapsed} onClick={onToggle}>
      <Icon name={collapsed ? 'chevron-right' : 'chevron-down'} size={14} />
    </button>
  );
}

interface GroupHeadingProps extends Omit<TwirlProps, 'name'> {
  readonly group: NamedGroup;
  readonly by: TaskGrouping;
  readonly count: number;
}

/** What the band over a group holds, in the list and in the table. */
export function GroupHeading({ group, by, count, ...twirl }: GroupHeadingProps) {
  const name = groupName(group, by);
  return (
    <>
      <GroupTwirl name={name} {...twirl} />
      {isStatusGroup(group, by) && <StatusMark glyph={statusGlyph(group.id, taskVocabularyCached())} />}
      <bdi>{name}</bdi>
      <span class="orvu-tnum">{count}</span>
    </>
  );
}
