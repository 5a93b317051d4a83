/*
 * Draws the bar above a view: its name, its result count, and the tools for sorting, filtering,
 * properties, search, new notes and source. Buttons for popovers go through `useBarPopovers`,
 * which opens a body from `bodies` and tells which one is open. The bodies turn what the user
 * picks into operations for `onOps`. The search text is held by the parent and travels through
 * `query` and `onQuery`. The bar also fills `columnPanel`, so that others can open the properties
 * popover at an anchor of their own.
 */
import type { ComponentChildren, RefObject } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { Icon } from '../../shared/icons/Icon';
import { takeEscape } from '../../shared/keyboard';
import { groupByKeys, viewSet } from '../baseHost';
import { PropertiesPopover } from '../columns/PropertiesPopover';
import { FiltersPopover, type UnappliedFilters } from '../filters/FiltersPopover';
import { countFilterLeaves } from '../filters/filterTree';
import { viewIcon } from '../kinds/layouts';
import type { OpenColumnPanel } from '../layoutProps';
import { type BarState, barChoices, readOnlyViewText, viewName } from './barState';
import { ResultsPopover } from './ResultsPopover';
import { resultCountText } from './resultTexts';
import { SortPopover } from './SortPopover';
import { useBarPopovers, type ViewBarPopoverId } from './useBarPopovers';
import { ViewsPopover } from './ViewsPopover';

/**
 * `unapplied` is left out because the bar creates that ref itself.
 */
interface ViewBarProps extends Omit<BarState, 'unapplied'> {
  /** Null while the search is closed. */
  readonly query: string | null;
  /**
   * An empty string opens the search or clears its text; null closes it.
   */
  readonly onQuery: (query: string | null) => void;
  readonly onNew: () => void;
  /**
   * Undefined leaves out the button.
   */
  readonly onEditSource: (() => void) | undefined;
  /** Filled by the bar, for the heads of a table. */
  readonly columnPanel: RefObject<OpenColumnPanel | null>;
}

/**
 * Narrows the target to an element, which popovers need as their anchor.
 */
type ButtonEvent = MouseEvent & { readonly currentTarget: HTMLElement };

/**
 * Functions of the bar's state and not finished elements, so that a body reads the state it is
 * called with. A change of grouping may touch several keys of the view; they go out in one `onOps`
 * call. The same holds for filters of the file and of the view, where an undefined part was not
 * changed and adds no operation.
 */
const bodies: Readonly<Record<ViewBarPopoverId, (bar: BarState) => ComponentChildren>> = {
  'base-views': (bar) => <ViewsPopover bar={bar} />,
  'base-results': (bar) => <ResultsPopover bar={bar} />,
  'base-columns': (bar) => <PropertiesPopover bar={bar} />,
  'base-sort': (bar) => (
    <SortPopover
      sort={bar.tab.sort}
      groupBy={bar.tab.group_by}
      choices={barChoices(bar)}
      onChange={(sort) => bar.onOps([viewSet(bar.active, 'sort', sort)])}
      onGroupBy={(groupBy) =>
        bar.onOps(groupByKeys(bar.tab, groupBy).map(([key, value]) => viewSet(bar.active, key, value)))
      }
    />
  ),
  'base-filter': (bar) => (
    <FiltersPopover
      fileFilters={bar.result.file_filters}
      viewFilters={bar.tab.filters}
      viewName={viewName(bar.tab)}
      choices={barChoices(bar)}
      unapplied={bar.unapplied}
      onApply={({ file, view }) =>
        bar.onOps([
          ...(file === undefined ? [] : [{ op: 'fileFilters', value: file } as const]),
          ...(view === undefined ? [] : [viewSet(bar.active, 'filters', view)]),
        ])
      }
    />
  ),
};

/** The controls above every view of a base. */
export function ViewBar(props: ViewBarProps) {
  const { editable, result, view, shown, tab, query, onQuery, onNew, onEditSource, columnPanel } = props;
  // Belongs to the bar and not to the popover, so what is put here can outlast the popover as long
  // as the bar stays mounted. Being a ref, it causes no render when it is set.
  const unapplied = useRef<UnappliedFilters | null>(null);
  const { open, openId } = useBarPopovers({ ...props, unapplied });
  // Set anew on each render, so that a caller gets the `open` of the latest one. The id names the
  // column whose renaming is asked for.
  columnPanel.current = (anchor, id) =>
    open(anchor, 'base-columns', (bar) => <PropertiesPopover bar={bar} rename={id} />);

  // The props shared by all buttons with a popover. The one for properties is aligned to the end
  // of its button, the others to the start.
  const opener = (id: ViewBarPopoverId) => ({
    'aria-expanded': openId === id,
    onClick: ({ currentTarget }: ButtonEvent) =>
      open(currentTarget, id, bodies[id], id === 'base-columns' ? 'end' : 'start'),
  });
  // For popovers that change the view. In a read-only base the button is disabled and its title
  // gives the reason. The views and results buttons take the bare `opener` instead, so switching,
  // copying and exporting stay within reach there.
  const editor = (id: ViewBarPopoverId, title: string) => ({
    ...opener(id),
    disabled: !editable,
    title: editable ? title : readOnlyViewText,
  });
  // Keeps the browser's own context menu away. It opens under the same id as a click on the name
  // does, so `aria-expanded` holds for both.
  const openSettings = (event: ButtonEvent) => {
    event.preventDefault();
    open(event.currentTarget, 'base-views', (bar) => <ViewsPopover bar={bar} settingsFirst />);
  };
  // Grouping counts as one more key: two sorts and a grouping give a badge of 3.
  const sortCount = tab.sort.length + (tab.group_by ? 1 : 0);
  // Filters of the whole file count too, as they also narrow this view. Two there and one in the
  // view give 3.
  const filterCount = countFilterLeaves(result.file_filters) + countFilterLeaves(tab.filters);

  // Both search buttons carry the same key, so the element stays in place when it turns from
  // opening the search to closing it.
  return (
    <div class="orvu-base-bar">
      <div class="orvu-base-bar-view">
        <button
          type="button"
          class="orvu-btn mod-sm mod-ghost orvu-base-view-name"
          title="Views — right-click for this view's settings"
          {...opener('base-views')}
          onContextMenu={openSettings}
        >
          <Icon name={viewIcon(tab.kind)} />
          <span>{viewName(tab)}</span>
          <Icon name="chevron-down" size={14} />
        </button>
        <button
          type="button"
          class="orvu-btn mod-sm mod-ghost"
          title="Limit, copy and export"
          {...opener('base-results')}
        >
          <span aria-live="polite">{resultCountText(shown.rows.length, view.total)}</span>
        </button>
      </div>
      <div class="orvu-base-bar-tools">
        <Tool icon="arrow-down-up" label="Sort" badge={sortCount} {...editor('base-sort', 'Sort and group')} />
        <Tool icon="funnel" label="Filter" badge={filterCount} {...editor('base-filter', 'Filter')} />
        <Tool icon="columns-3" label="Properties" {...editor('base-columns', 'Properties')} />
        {query !== null && <SearchBox query={query} onQuery={onQuery} />}
        {query === null ? (
          <Tool key="search" icon="search" label="Search" title="Search this view" onClick={() => onQuery('')} />
        ) : (
          <Tool key="search" icon="x" title="Close search" onClick={() => onQuery(null)} />
        )}
        <Tool icon="plus" label="New" title="New note in this view" primary onClick={onNew} />
        {onEditSource && <Tool icon="code-xml" title="Edit source" onClick={onEditSource} />}
      </div>
    </div>
  );
}

/**
 * What a button of the bar takes. Without a label it is an icon alone, and the title then also
 * names it for screen readers.
 */
interface ToolProps {
  readonly icon: string;
  /** Shown only where the base is wide. */
  readonly label?: string;
  readonly title: string;
  /**
   * Zero and a missing count both draw no badge.
   */
  readonly badge?: number;
  readonly primary?: boolean;
  readonly disabled?: boolean;
  readonly onClick: (event: ButtonEvent) => void;
}

/**
 * Whatever isn't named here, such as `disabled` or the `aria-expanded` from `opener`, is passed on
 * to the button by the spread.
 */
function Tool({ icon, label, badge = 0, primary, ...attributes }: ToolProps) {
  return (
    <button
      type="button"
      class={`orvu-btn mod-sm ${primary ? 'mod-primary' : 'mod-ghost'}`}
      aria-label={label ?? attributes.title}
      {...attributes}
    >
      <Icon name={icon} />
      {label && <span class="orvu-base-tool-label">{label}</span>}
      {badge > 0 && <span class="orvu-badge mod-count">{badge}</span>}
    </button>
  );
}

/**
 * Mounted only while `query` is not null. Emptying the field sends '' and so leaves it open;
 * Escape sends null and closes it.
 */
function SearchBox({ query, onQuery }: { readonly query: string; readonly onQuery: ViewBarProps['onQuery'] }) {
  const field = useRef<HTMLInputElement>(null);
  // The empty list makes this run once, on mounting: opening the search puts the cursor in the
  // field, and later renders while typing don't take the focus again.
  useLayoutEffect(() => field.current?.focus(), []);
  return (
    <input
      ref={field}
      type="search"
      class="orvu-input mod-sm"
      placeholder="Search"
      aria-label="Search this view"
      value={query}
      onInput={(event) => onQuery(event.currentTarget.value)}
      onKeyDown={(event) => takeEscape(event, () => onQuery(null))}
    />
  );
}
