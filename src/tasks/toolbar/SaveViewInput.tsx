/*
 * Shows a text field in place of the toolbar to name and save a view. Enter with a name saves,
 * closes the field and opens the new view. Escape, an empty name or leaving the field closes it
 * without saving.
 */
import { useLayoutEffect, useRef } from 'preact/hooks';
import { Icon } from '../../shared/icons/Icon';
import { isPhone } from '../../shared/isPhone';
import { isImeKey } from '../../shared/keyboard';
import type { TaskList } from '../../state/tasks/taskLists';
import { openTasksView, saveTaskView } from '../view/savedViews';

interface SaveViewInputProps {
  readonly view: TaskList;
  readonly label: string;
  readonly onDone: () => void;
}

/** The toolbar while a new view is named. It stays when the view is refused. */
export function SaveViewInput({ view, label, onDone }: SaveViewInputProps) {
  const input = useRef<HTMLInputElement>(null);
  // Runs once on mount. The suggested label is selected, so typing replaces it.
  useLayoutEffect(() => {
    input.current?.focus();
    input.current?.select();
  }, []);
  const save = (name: string) => {
    const id = saveTaskView(view, name);
    // Without an id nothing was saved, so the field stays open with the typed name in it.
    if (id === null) return;
    onDone();
    openTasksView({ kind: 'saved', id });
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const { key } = event;
    // Enter and Escape also confirm or cancel an input method's composition, and must not save or
    // close anything then.
    if (isImeKey(event) || (key !== 'Enter' && key !== 'Escape')) return;
    // Trimmed first, so a name of spaces counts as empty and Enter merely closes the field.
    const name = input.current?.value.trim() ?? '';
    if (key === 'Enter' && name !== '') save(name);
    else onDone();
  };
  return (
    <div class="orvu-tasks-bar mod-naming">
      <Icon name="list-checks" size={14} />
      <input
        ref={input}
        class="orvu-input"
        aria-label="Name this view"
        placeholder="Name this view"
        enterKeyHint="done"
        defaultValue={label}
        onKeyDown={onKeyDown}
        onBlur={onDone}
      />
      {!isPhone() && <span class="orvu-tasks-hint">Enter saves it to the sidebar. Escape cancels.</span>}
    </div>
  );
}
