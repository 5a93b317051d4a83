import { useSignalEffect } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { revealTaskRow } from './revealTaskRow';
import { handleRowKey, type KeyedLayout } from './rowKeyboard';
import { setTaskCursor, visibleTaskOrder } from './view/selection';

interface KeyedRowsProps extends KeyedLayout {
  readonly kind: 'listbox' | 'grid';
  readonly label: string;
  readonly children: ComponentChildren;
}

/** What scrolls the list or the table and takes their keys. */
export function KeyedRows({ kind, label, children, ...layout }: KeyedRowsProps) {
  const list = useRef<HTMLDivElement>(null);
  const lastFocused = useRef<Element | null>(null);
  const latest = useRef(layout);
  latest.current = layout;
  const shown = useRef<readonly string[]>([]);
  // A row that leaves the list with the focus, as a finished task does, hands it to the next one.
  useSignalEffect(() => {
    const [before, order] = [shown.current, visibleTaskOrder()];
    shown.current = order;
    const focused = lastFocused.current;
    if (!list.current || !focused || focused.isConnected || document.activeElement !== document.body) return;
    lastFocused.current = null;
    const path = focused.closest<HTMLElement>('[data-orvu-task]')?.dataset.orvuTask;
    const place = path === undefined ? -1 : before.indexOf(path);
    const next = place < 0 ? undefined : (before.slice(place).find((other) => order.includes(other)) ?? order.at(-1));
    list.current.focus({ preventScroll: true });
    if (next === undefined || next === path) return;
    setTaskCursor(next);
    revealTaskRow(
      list.current,
      next,
      () => latest.current.paths(),
      (row) => document.activeElement === list.current && row.focus({ preventScroll: true }),
    );
  });
  const held = useHeldHeight(list);
  const aria = { role: kind, 'aria-label': label, 'aria-multiselectable': true };
  return (
    <div class="orvu-tasks-body orvu-scroll">
      <div ref={held}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: it is a list box or a grid */}
        <div
          ref={list}
          {...aria}
          tabIndex={-1}
          onFocusCapture={({ target }) => {
            lastFocused.current = target instanceof Element ? target : null;
          }}
          onKeyDown={(event) => handleRowKey(event, layout)}
        >
          {children}
        </div>
      </div>
    </div>
  );
}

/**
 * For the box around a windowed list: it stays as high as the list was until that is laid out. WebKit 2.50 lays out once in
 * the middle of its style pass for container queries, when old rows are gone and their spacer has no height yet, and would
 * scroll back.
 */
function useHeldHeight(list: { readonly current: HTMLElement | null }) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    // The windowed list observes the box: it may change in the next frame only.
    const hold = ([entry]: ResizeObserverEntry[]) =>
      requestAnimationFrame(() => {
        if (box.current && entry) box.current.style.minHeight = `${entry.contentRect.height}px`;
      });
    const observer = new ResizeObserver(hold);
    if (list.current) observer.observe(list.current);
    return () => observer.disconnect();
  }, [list]);
  return box;
}
