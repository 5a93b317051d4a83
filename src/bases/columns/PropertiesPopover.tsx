/*
 * Shows the properties of a view as rows that can be ticked, dragged, renamed and given a summary,
 * with the formulas below. The rows are rebuilt from the bar's state on each render, and changes
 * go out as operations through `onOps`; only the row being renamed is kept here. Shown properties
 * come first, so a row's index is also its place in the view's order, which dragging, the menu and
 * the tick boxes rely on.
 */
import { useId, useLayoutEffect, useRef, useState } from 'preact/hooks';
import type { BaseColumn } from '../../bridge/records/bases';
import { IconButton } from '../../shared/controls/IconButton';
import { TextButton } from '../../shared/controls/TextButton';
import { isImeKey } from '../../shared/keyboard';
import { type MenuEntry, openMenu } from '../../shared/menu/menuState';
import { moveItem } from '../../shared/moveItem';
import { useDragReorder } from '../../shared/useDragReorder';
import { type BarState, barChoices } from '../bar/barState';
import { viewSet } from '../baseHost';
import { moveEntries } from '../moveEntries';
import { Formulas } from './Formulas';
import type { PropertyChoice } from './propertyChoices';
import { summaryMenu, summaryOf } from './summaries';

/** What a column is headed with, or would be. */
function columnHeading({ id, label }: PropertyChoice, columns: readonly BaseColumn[]): string {
  return columns.find((column) => column.id === id)?.display_name ?? label;
}

/** Which properties a view shows, their order, headings and summaries, and the formulas. `rename` starts at a heading. */
export function PropertiesPopover({ bar, rename }: { readonly bar: BarState; readonly rename?: string }) {
  const { tab, active, view, onOps } = bar;
  // Only the first value of `rename` counts. Later this state alone tells which row holds the
  // heading field.
  const [renaming, setRenaming] = useState(rename ?? null);
  const boxId = useId();
  // A view without an order of its own falls back to its evaluated columns, and the first change
  // to the order writes that whole list out.
  const order = tab.order ?? view.columns.map(({ id }) => id);
  const choices = barChoices(bar);
  // The first `order.length` rows must match `order` one to one. So an id that is no longer among
  // the choices still gets a row, labelled with the id itself, and can be unticked. The hidden
  // rest follows, sorted by label.
  const rows = [
    ...order.map((id) => choices.find((choice) => choice.id === id) ?? { id, label: id, type: null }),
    ...choices.filter(({ id }) => !order.includes(id)).sort((a, b) => a.label.localeCompare(b.label)),
  ];
  const setOrder = (ids: readonly string[]) => onOps([viewSet(active, 'order', ids)]);
  const move = (from: number, before: number) => {
    // Hidden rows are drop targets too, but have no place in the order. With three shown
    // properties, a drop on row 5 is cut to 3, the end of the list.
    if (from !== before) setOrder(moveItem(order, from, Math.min(before, order.length)));
  };
  const drag = useDragReorder(move);
  const menu = (id: string, index: number): MenuEntry[] => {
    const summaries = summaryMenu(tab.summaries, id, (next) => onOps([viewSet(active, 'summaries', next)]));
    // A hidden row has no position to move from, so it gets the summaries alone.
    return index < order.length ? [...summaries, 'sep', ...moveEntries('rows', index, order.length, move)] : summaries;
  };

  return (
    <>
      <div class="orvu-popover-head">Properties</div>
      <div class="orvu-base-properties">
        {rows.map((choice, index) => {
          const { id, label } = choice;
          const isVisible = index < order.length;
          const heading = columnHeading(choice, view.columns);
          return (
            <div
              key={id}
              class="orvu-base-line"
              data-drop={drag.over === index ? 'before' : undefined}
              {...(isVisible && renaming !== id && drag.source(index, id))}
              {...drag.target(index)}
            >
              <input
                type="checkbox"
                id={`${boxId}-${index}`}
                class="orvu-checkbox"
                aria-label={label}
                checked={isVisible}
                onChange={() => setOrder(isVisible ? order.filter((other) => other !== id) : [...order, id])}
              />
              {renaming === id ? (
                <HeadingField
                  label={`Display name for ${label}`}
                  heading={heading}
                  onCommit={(value) => onOps([{ op: 'displayName', id, value }])}
                  onEnd={() => setRenaming(null)}
                />
              ) : (
                <label class="orvu-base-line-main" title={id} for={`${boxId}-${index}`}>
                  <span>{heading}</span>
                </label>
              )}
              <IconButton
                icon="pencil"
                title="Rename this column"
                label={`Rename ${label}`}
                onClick={() => setRenaming(id)}
              />
              <TextButton
                label={summaryOf(tab.summaries, id) ?? 'Σ'}
                mods="mod-ghost"
                title="Footer summary"
                onClick={({ currentTarget }) => openMenu(currentTarget, menu(id, index), { align: 'end' })}
              />
            </div>
          );
        })}
      </div>
      <Formulas bar={bar} order={order} />
    </>
  );
}

interface HeadingFieldProps {
  readonly label: string;
  readonly heading: string;
  /** Null asks for the default heading. Answers whether it was written; the field stays when not. */
  readonly onCommit: (heading: string | null) => boolean;
  /**
   * Called after a write that was taken and on Escape, but not after a refused one, so the field
   * then stays open.
   */
  readonly onEnd: () => void;
}

function HeadingField({ label, heading, onCommit, onEnd }: HeadingFieldProps) {
  const field = useRef<HTMLInputElement>(null);
  // Tells the blur handler that the field is finished. It is a ref because `end` and the blur can
  // follow each other before the next render, when a state would still hold its old value.
  const isOver = useRef(false);
  const end = () => {
    isOver.current = true;
    onEnd();
  };
  useLayoutEffect(() => {
    const select = () => {
      // The second call comes a frame later. If the first one got the focus, selecting again would
      // undo a caret that has been placed or replace what is typed since.
      if (document.activeElement === field.current) return;
      field.current?.focus();
      field.current?.select();
    };
    select();
    // A popover that has just opened is hidden until it is placed, and takes no focus.
    const frame = requestAnimationFrame(select);
    // A field that goes away within that frame must not take the focus afterwards.
    return () => cancelAnimationFrame(frame);
  }, []);
  return (
    <input
      ref={field}
      type="text"
      class="orvu-input mod-sm"
      aria-label={label}
      defaultValue={heading}
      onBlur={({ currentTarget }) => !isOver.current && onCommit(currentTarget.value.trim() || null) && end()}
      onKeyDown={(event) => {
        if (isImeKey(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return;
        event.preventDefault();
        // Handlers further up don't get to see the key, so it acts on this field alone.
        event.stopPropagation();
        // Escape has to end the field before the blur below, or the blur would write the text.
        // Enter skips this and leaves the writing to the blur.
        if (event.key === 'Escape') end();
        event.currentTarget.blur();
      }}
    />
  );
}
