import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { FilterField } from '../../shared/controls/FilterField';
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
  return <FilterField label="Filter by title" placeholder="Filter" value={text} onInput={type} />;
}
