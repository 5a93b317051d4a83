import type { ComponentChildren } from 'preact';
import { handleRowKey, type KeyedLayout } from './rowKeyboard';

interface KeyedRowsProps extends KeyedLayout {
  readonly kind: 'listbox' | 'grid';
  readonly label: string;
  readonly children: ComponentChildren;
}

/** What scrolls the list or the table and takes their keys. */
export function KeyedRows({ kind, label, children, ...layout }: KeyedRowsProps) {
  const aria = { role: kind, 'aria-label': label, 'aria-multiselectable': true };
  return (
    <div class="orvu-tasks-body orvu-scroll">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it is a list box or a grid */}
      <div {...aria} tabIndex={-1} onKeyDown={(event) => handleRowKey(event, layout)}>
        {children}
      </div>
    </div>
  );
}
