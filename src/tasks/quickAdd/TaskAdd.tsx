import { useState } from 'preact/hooks';
import { statusGlyph } from '../../state/tasks/taskGlyphs';
import type { TaskList } from '../../state/tasks/taskLists';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { today } from '../../state/today';
import { StatusMark } from '../marks/Marks';
import { parseQuickAddTask, taskChips } from './parseQuickAddTask';
import { quickAddTask, taskFolderForView } from './quickAddTask';
import { TaskLineInput } from './TaskLineInput';

interface TaskAddProps {
  readonly view: TaskList;
  /** Is given each new task, to put it into the group that it was typed in. */
  readonly seed?: ((path: string) => void) | undefined;
  readonly variant?: 'row' | 'card';
  readonly onClose: () => void;
}

/** One line for a new task, with what its words are read as. It stays open for the next task. */
export function TaskAdd({ view, seed, variant = 'row', onClose }: TaskAddProps) {
  const [text, setText] = useState('');
  const vocabulary = taskVocabularyCached();
  const parsed = parseQuickAddTask(text, today.value, vocabulary);
  const chips = taskChips(parsed, today.value);
  const add = (line: string) => {
    const path = quickAddTask(taskFolderForView(view), line);
    if (path !== null) seed?.(path);
    return path !== null;
  };
  return (
    <div class={variant === 'row' ? 'orvu-task-compose' : 'orvu-card mod-board mod-compose'}>
      <StatusMark glyph={statusGlyph(vocabulary.initial ?? vocabulary.status[0] ?? null, vocabulary)} />
      <TaskLineInput
        class="orvu-task-compose-input"
        label="New task title"
        placeholder={'Task name — try "fri !high @home"'}
        text={text}
        onText={setText}
        onAdd={add}
        onClose={onClose}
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
