import { inputDraft } from '../../state/inputDrafts';
import { statusGlyph } from '../../state/tasks/taskGlyphs';
import { type TaskList, taskListKey } from '../../state/tasks/taskLists';
import { initialStatus, taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { today } from '../../state/today';
import { StatusMark } from '../marks/Marks';
import { parseQuickAddTask, taskChips } from './parseQuickAddTask';
import { createTaskInView, type FillIn } from './quickAddTask';
import { TaskLineInput } from './TaskLineInput';

interface TaskAddProps {
  readonly view: TaskList;
  /** What the group that it stands in gives to its tasks. */
  readonly fillIn?: FillIn | undefined;
  readonly variant?: 'row' | 'card';
  readonly takesFocus?: boolean;
  readonly onClose: () => void;
}

/** One line for a new task, with what its words are read as. It stays open for the next task. */
export function TaskAdd({ view, fillIn, variant = 'row', ...field }: TaskAddProps) {
  const draft = taskListKey(view);
  const vocabulary = taskVocabularyCached();
  const parsed = parseQuickAddTask(inputDraft(draft), today.value, vocabulary);
  const chips = taskChips(parsed, today.value);
  return (
    <div class={variant === 'row' ? 'orvu-task-compose' : 'orvu-card mod-board mod-compose'}>
      <StatusMark glyph={statusGlyph(initialStatus(vocabulary) ?? null, vocabulary)} />
      <TaskLineInput
        class="orvu-task-compose-input"
        label="New task title"
        placeholder={'Task name — try "fri !high @home"'}
        draft={draft}
        onAdd={(line) => createTaskInView(view, line, fillIn) !== null}
        {...field}
      />
      {chips.length > 0 && (
        <div class="orvu-quickadd-chips">
          <span class="orvu-task-context">{parsed.title || 'needs a title'}</span>
          {chips.map((chip) => (
            <span key={chip} class="orvu-task-context">
              {chip}
            </span>
          ))}
        </div>
      )}
    </div>
  );
}
