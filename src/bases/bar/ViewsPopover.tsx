/*
 * Shows the list of a base's views and, in the same popover, the settings of the one under the
 * cursor. The cursor is kept as a remembered view rather than a bare index and is looked up again
 * in the current tabs on each render, so edits that shift positions can be followed. Pointer,
 * arrow keys and the settings buttons all move that cursor, while picking a view selects it and
 * closes the popover. Adding a view goes straight on to its settings.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { IconButton } from '../../shared/controls/IconButton';
import { TextButton } from '../../shared/controls/TextButton';
import { Icon } from '../../shared/icons/Icon';
import { openMenu } from '../../shared/menu/menuState';
import { closePopover } from '../../shared/popover/popoverState';
import { useDragReorder } from '../../shared/useDragReorder';
import { followView, seenView } from '../activeView';
import { viewIcon } from '../kinds/layouts';
import { moveEntries, openContextMenu } from '../moveEntries';
import { type BarState, readOnlyViewText, viewName } from './barState';
import { ViewSettings } from './ViewSettings';
import { addView, moveView } from './viewEdits';

/** The views of a base, or the settings of one of them. */
export function ViewsPopover({ bar, settingsFirst }: { readonly bar: BarState; readonly settingsFirst?: boolean }) {
  // `settingsFirst` counts only when the popover mounts; later changes to it don't turn the page.
  const [inSettings, setInSettings] = useState(settingsFirst ?? false);
  const { tabs } = bar.result;
  // The view under the cursor, as last seen. It starts at the selected view, and moves on its own
  // afterwards.
  const seen = useRef(seenView(tabs, bar.active));
  // Writing to a ref doesn't render, so setCursor also stores a fresh object here; a new object is
  // never equal to the last, which guarantees the render.
  const [, redraw] = useState({});
  // The place of the remembered view in the tabs of this render; a negative result means that it
  // has none.
  const cursor = followView(seen.current, tabs);
  // Refreshed only on a match. Without one the old memory stays, so that a later render with other
  // tabs can still be compared with it.
  if (cursor >= 0) seen.current = seenView(tabs, cursor);
  // `name` is passed for a view that was just added, because the tabs of this render don't hold it
  // yet and couldn't supply its name.
  const setCursor = (index: number, name?: string) => {
    seen.current = { index, name };
    redraw({});
  };
  // Undefined in the list, and also in settings mode while the cursor matches no tab; the list is
  // drawn in both cases.
  const tab = inSettings ? tabs[cursor] : undefined;
  const showSettings = (index: number, name?: string) => {
    setCursor(index, name);
    setInSettings(true);
  };
  // The button that was pressed has gone, and the keys would go to the page. The popover is hidden until it is placed.
  const page = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it runs when the page is turned
  useLayoutEffect(() => {
    // Waits for the next frame, as a hidden element can't take focus.
    const frame = requestAnimationFrame(() => {
      // Focus that is already inside the page is left where it is.
      if (!page.current?.contains(document.activeElement)) page.current?.focus();
    });
    // Turning the page again or closing the popover before the frame comes drops the pending
    // focus.
    return () => cancelAnimationFrame(frame);
  }, [inSettings]);

  // Handles the list's keys on the wrapper, so they work wherever the focus is within the page.
  const onKeyDown = (event: KeyboardEvent) => {
    // Enter on a focused button already clicks it. Picking as well would, for instance, select a
    // view and close the popover while "Add view" is pressed.
    const isOnButton = event.target instanceof HTMLButtonElement;
    const actions: Readonly<Record<string, (() => void) | undefined>> = {
      // Both arrows wrap around. With 3 views, down from 2 gives (2 + 1) % 3 = 0.
      ArrowDown: () => setCursor((cursor + 1) % tabs.length),
      // The length is added first because % keeps the sign in JavaScript: up from 0 gives (0 + 3 -
      // 1) % 3 = 2, not -1.
      ArrowUp: () => setCursor((cursor + tabs.length - 1) % tabs.length),
      ArrowRight: () => showSettings(cursor),
      Enter: isOnButton ? undefined : () => pick(bar, cursor),
    };
    // On the settings page the keys stay with its fields, where arrows move the caret and Enter
    // commits.
    const action = tab ? undefined : actions[event.key];
    if (action) event.preventDefault();
    action?.();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it takes the keys of the popover around it
    <div ref={page} tabIndex={-1} onKeyDown={onKeyDown}>
      {tab ? (
        <ViewSettings bar={bar} index={cursor} tab={tab} onBack={() => setInSettings(false)} />
      ) : (
        <ViewList bar={bar} cursor={cursor} onCursor={setCursor} onSettings={showSettings} />
      )}
    </div>
  );
}

/**
 * Shared by Enter and a click on a row, so both select and close alike.
 */
function pick(bar: BarState, index: number): void {
  bar.onSelect(index);
  closePopover();
}

interface ViewListProps {
  readonly bar: BarState;
  readonly cursor: number;
  readonly onCursor: (index: number) => void;
  /** `name` is needed for a view that was only just added. */
  readonly onSettings: (index: number, name?: string) => void;
}

function ViewList({ bar, cursor, onCursor, onSettings }: ViewListProps) {
  const { editable, active, onOpenBase } = bar;
  const { tabs } = bar.result;
  // `to` is the index at which the view ends up, which is what moveView expects.
  const move = (from: number, to: number) => moveView(bar, from, to);
  const drag = useDragReorder(move);
  // The menu counts in gaps, the place before which the row goes, while `move` wants the final
  // index. Taking the row out shifts later ones up by one: moving 1 before 3 ends at 2, but moving
  // 3 before 1 ends at 1.
  const menu = (index: number) =>
    moveEntries('rows', index, tabs.length, (from, before) => move(from, before > from ? before - 1 : before));
  return (
    <>
      <div class="orvu-popover-head">Views</div>
      <div role="listbox" aria-label="Views">
        {tabs.map((tab, index) => (
          <div
            // biome-ignore lint/suspicious/noArrayIndexKey: views have no ids, and their names may repeat
            key={index}
            role="option"
            tabIndex={-1}
            aria-selected={index === active}
            class={index === cursor ? 'orvu-base-line is-cursor' : 'orvu-base-line'}
            data-drop={drag.sideOf(index)}
            onPointerMove={() => onCursor(index)}
            onContextMenu={editable ? (event) => openContextMenu(event, menu(index)) : undefined}
            {...(editable && { ...drag.source(index, tab.name), ...drag.target(index) })}
          >
            {editable && (
              <IconButton
                icon="grip-vertical"
                title="Drag to reorder"
                label={`Move ${viewName(tab)}`}
                onClick={({ currentTarget }) => openMenu(currentTarget, menu(index))}
              />
            )}
            <button
              type="button"
              class="orvu-base-line-main"
              title={tab.kind.kind === 'plugin' ? tab.kind.id : tab.type_raw}
              onClick={() => pick(bar, index)}
            >
              <Icon name={viewIcon(tab.kind)} />
              <span>{viewName(tab)}</span>
              {index === active && <Icon name="check" class="orvu-base-check" />}
            </button>
            <IconButton
              icon="chevron-right"
              title="View settings"
              label={`Settings for ${viewName(tab)}`}
              onClick={() => onSettings(index)}
            />
          </div>
        ))}
      </div>
      <div class="orvu-base-foot">
        <TextButton
          icon="plus"
          label="Add view"
          mods="mod-ghost"
          disabled={!editable}
          title={editable ? undefined : readOnlyViewText}
          onClick={() => {
            // Null means that the edit was refused, in which case the list stays open.
            const name = addView(bar);
            // `tabs` is still the list from before the edit, so its length is the index of the new
            // last view: with 3 views, the added one is at 3.
            if (name !== null) onSettings(tabs.length, name);
          }}
        />
        {onOpenBase && (
          <TextButton
            icon="external-link"
            label="Open base file"
            mods="mod-ghost"
            onClick={() => {
              closePopover();
              onOpenBase();
            }}
          />
        )}
      </div>
    </>
  );
}
