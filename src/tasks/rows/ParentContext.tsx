import { preferences } from '../../state/settings/preferences';
import { statusGlyph } from '../../state/tasks/taskGlyphs';
import { tasksByPath } from '../../state/tasks/taskMap';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { openTaskDetail } from '../detail/openTaskDetail';
import { StatusMark, TaskIdChip } from '../marks/Marks';

/** Names the parent of subtasks that stand apart from it, over their rows or their cards. */
export function ParentContext({ path, over }: { readonly path: string; readonly over: 'rows' | 'cards' }) {
  const parent = tasksByPath.value.get(path);
  if (!parent) return null;
  // As high as the rows around it.
  const lines = preferences.value.taskRowLines === 2 ? '2' : undefined;
  const attributes =
    over === 'rows'
      ? { class: 'orvu-task-parent-ctx', title: `Open ${parent.title}`, tabIndex: -1, 'data-lines': lines }
      : { class: 'orvu-card-parent-ctx', title: path };
  return (
    <button type="button" {...attributes} onClick={() => openTaskDetail(path)}>
      <StatusMark glyph={statusGlyph(parent.status, taskVocabularyCached())} size={12} />
      <TaskIdChip task={parent} />
      <bdi>{parent.title}</bdi>
    </button>
  );
}
