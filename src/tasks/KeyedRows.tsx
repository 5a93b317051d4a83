import { useSignalEffect } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useRef } from 'preact/hooks';
import { renamingTaskPath } from '../state/tasks/renameTask';
import { revealTaskRow } from './revealTaskRow';
import { type KeyedLayout, taskListKeys } from './taskListKeys';

interface KeyedRowsProps extends KeyedLayout {
  readonly kind: 'listbox' | 'grid';
  readonly label: string;
  readonly children: ComponentChildren;
}

/** What scrolls the list or the table and takes their keys. It goes to a new task whose title is to be typed. */
export function KeyedRows({ kind, label, children, ...layout }: KeyedRowsProps) {
  const list = useRef<HTMLDivElement>(null);
  const latest = useRef(layout);
  latest.current = layout;
  useSignalEffect(() => {
    const path = renamingTaskPath.value;
    if (path !== null && list.current) revealTaskRow(list.current, path, () => latest.current.paths());
  });
  const aria = { role: kind, 'aria-label': label, 'aria-multiselectable': true };
  return (
    <div class="orvu-tasks-body orvu-scroll">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it is a list box or a grid */}
      <div ref={list} {...aria} tabIndex={-1} onKeyDown={(event) => taskListKeys(event, layout)}>
        {children}
      </div>
    </div>
  );
}
