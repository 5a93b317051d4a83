import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { Icon } from '../../shared/icons/Icon';
import type { TaskList } from '../../state/tasks/taskLists';
import { patchTaskFilter } from './taskFilterMenu';

const filterDelayMs = 150;

/** Filters a list by title, once typing pauses. It follows the stored text when that changes, as by a reset. */
export function TitleFilter({ view, stored }: { readonly view: TaskList; readonly stored: string }) {
  const [text, setText] = useState(stored);
  const timer = useRef<number | null>(null);
  useLayoutEffect(() => {
    if (timer.current === null) setText(stored);
  }, [stored]);
  const type = (typed: string) => {
    setText(typed);
    clearTimeout(timer.current ?? undefined);
    timer.current = window.setTimeout(() => {
      timer.current = null;
      patchTaskFilter(view, { text: typed });
    }, filterDelayMs);
  };
  return (
    <label class="orvu-field">
      <Icon name="search" size={14} />
      <input
        type="search"
        class="orvu-input mod-sm"
        aria-label="Filter by title"
        placeholder="Filter"
        value={text}
        onInput={(event) => type(event.currentTarget.value)}
      />
    </label>
  );
}
