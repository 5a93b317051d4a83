/*
 * Draws the toolbar above a list of tasks and sends each choice to the state of that view. The bar
 * keeps no arrangement of its own: it draws the config it is given, and a click writes a change
 * through saveTaskViewState or a neighbouring setter, which has to come back as new props or
 * signals to be seen. Its one local state is whether a view is being named, and then the whole bar
 * gives way to the name field. Menus and the column popover get functions, so their content is
 * built on demand rather than with each render.
 */
import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { IconButton } from '../../shared/controls/IconButton';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { Icon } from '../../shared/icons/Icon';
import { type MenuEntry, openMenu } from '../../shared/menu/menuState';
import { openPopover } from '../../shared/popover/popoverState';
import { preferences } from '../../state/settings/preferences';
import { type SavedTaskView, type TaskViewSettings, taskGroupings } from '../../state/settings/taskViewSettings';
import { activeFilterCount } from '../../state/tasks/taskFilter';
import { type TaskList, taskListView } from '../../state/tasks/taskLists';
import { hideEmptyColumnsItem } from '../hideEmptyColumnsItem';
import { underButton } from '../menuAnchor';
import { TaskColumnChooser } from '../table/TaskColumnChooser';
import { canSaveTaskView } from '../view/savedViews';
import {
  forgetTaskViewState,
  saveTaskViewState,
  setShowDoneTasks,
  tasksShowDone,
  taskViewState,
} from '../view/viewState';
import { groupingLabels, layoutOptions, sortOptions } from './arrangements';
import { SaveViewInput } from './SaveViewInput';
import { TitleFilter } from './TitleFilter';
import { ToolButton } from './ToolButton';
import { taskFilterMenu } from './taskFilterMenu';

/**
 * What the bar and its arrangement tools both need. The saved views go along because reading or
 * writing the state of a view takes them as an argument.
 */
interface ViewProps {
  readonly view: TaskList;
  readonly config: TaskViewSettings;
  readonly saved: readonly SavedTaskView[];
}

interface TasksBarProps extends ViewProps {
  /**
   * Shown as given; the bar doesn't count tasks itself.
   */
  readonly count: number;
  /** Stands after the count. */
  readonly extra?: ComponentChildren;
  /**
   * Leaves out more than the layout buttons: grouping, sorting, the Completed switch and the
   * board's entry for empty columns go too. The title filter and the filter menu stay.
   */
  readonly hideLayout?: boolean;
  /** "New task". */
  readonly onNew: () => void;
}

/** The head of every task view: its name, and all that arranges it. */
export function TasksBar({ view, config, saved, count, extra, hideLayout = false, onNew }: TasksBarProps) {
  // Hooks have to stay above the early return for naming, or their order would differ between
  // renders.
  const [isNaming, setNaming] = useState(false);
  const { label, icon, hue, side } = taskListView(view, saved);
  if (isNaming) return <SaveViewInput view={view} label={label} onDone={() => setNaming(false)} />;

  // Compared with null because 0 is a valid hue, which a plain truth test would drop.
  const isHued = hue !== null && preferences.value.taskListColours;
  // The entry for empty columns is there just for a board whose layout tools are shown. It keeps
  // the menu open, unlike the others.
  const moreEntries = (): MenuEntry[] => [
    { label: 'Save as view…', icon: 'list-checks', disabled: !canSaveTaskView(view), run: () => setNaming(true) },
    ...(config.layout === 'board' && !hideLayout ? [{ ...hideEmptyColumnsItem(), keepOpen: true }] : []),
    'sep',
    { label: 'Reset this view', icon: 'rotate-ccw', run: () => forgetTaskViewState(view) },
  ];
  // The Completed switch is missing on lists whose side is 'done'. It is drawn from the signal's
  // value, so the bar follows a change made elsewhere, while its click flips what peek gives at
  // that moment.
  return (
    <div class="orvu-tasks-bar">
      <div class="orvu-tasks-name">
        <h2 class="orvu-page-title" {...(isHued && { 'data-orvu-accent': '', style: { '--orvu-accent-h': hue } })}>
          <Icon name={icon} size={14} />
          <bdi>{label}</bdi>
        </h2>
        <span class="orvu-tasks-count orvu-tnum">{count}</span>
      </div>
      {extra}
      <span class="orvu-spacer" />
      <div class="orvu-tools">
        <TitleFilter view={view} stored={config.filters.text} />
        {!hideLayout && <ArrangementTools view={view} config={config} saved={saved} />}
        <FilterButton view={view} active={activeFilterCount(config.filters)} />
        {side !== 'done' && !hideLayout && (
          <ToolButton
            icon="check-check"
            text="Completed"
            title="Show completed tasks"
            pressed={tasksShowDone.value}
            onClick={() => setShowDoneTasks(!tasksShowDone.peek())}
          />
        )}
      </div>
      <IconButton
        icon="ellipsis"
        title="More"
        label="More task actions"
        onClick={(click) => openMenu(underButton(click), moreEntries, { align: 'end' })}
      />
      {/* Where the bar is narrow its words are hidden, and the name has to stay. */}
      <button
        type="button"
        class="orvu-btn mod-sm mod-primary"
        title="New task (C)"
        aria-label="New task"
        onClick={onNew}
      >
        <Icon name="plus" size={14} />
        <span>New task</span>
      </button>
    </div>
  );
}

/**
 * The controls for layout, grouping, sorting and columns. The Columns button appears in the table
 * layout alone.
 */
function ArrangementTools({ view, config, saved }: ViewProps) {
  // Each control passes just the settings it changes. Picking a grouping sends { groupBy } and
  // says nothing of the sort or the layout.
  const patch = (change: Partial<TaskViewSettings>) => saveTaskViewState(view, change, saved);
  // Radio entries, ticked by comparison with the current config, in the order of taskGroupings.
  const groupings = taskGroupings.map((groupBy) => ({
    label: groupingLabels[groupBy],
    radio: true,
    checked: groupBy === config.groupBy,
    run: () => patch({ groupBy }),
  }));
  // Asks for the columns on each call instead of using config.columns. The popover outlives the
  // click that opened it, and a captured config would still hold the columns from before a change.
  const chooser = () => (
    <TaskColumnChooser columns={taskViewState(view, saved).columns} onChange={(columns) => patch({ columns })} />
  );
  // Icon and title tell the direction in force, not the one a click would bring. A click switches
  // to the other.
  const isDescending = config.sortDir === 'desc';
  return (
    <>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would bring a frame and a legend of its own */}
      <div class="orvu-theme-seg" role="group" aria-label="Task layout">
        {layoutOptions.map(({ id, ...option }) => (
          <IconButton key={id} {...option} pressed={id === config.layout} onClick={() => patch({ layout: id })} />
        ))}
      </div>
      <ToolButton
        icon="list-tree"
        text={groupingLabels[config.groupBy]}
        label={`Group by: ${groupingLabels[config.groupBy]}`}
        title="Group tasks by"
        opens="menu"
        onClick={(button) => openMenu(button, [{ heading: 'Group by' }, ...groupings])}
      />
      <SelectSetting
        label="Sort tasks by"
        value={config.sort}
        options={sortOptions}
        onPick={(sort) => patch({ sort })}
      />
      <IconButton
        icon={isDescending ? 'arrow-down-wide-narrow' : 'arrow-up-narrow-wide'}
        label="Sort direction"
        title={isDescending ? 'Descending' : 'Ascending'}
        onClick={() => patch({ sortDir: isDescending ? 'asc' : 'desc' })}
      />
      {config.layout === 'table' && (
        <ToolButton
          icon="columns-3"
          text="Columns"
          opens="dialog"
          onClick={(button) => openPopover(button, chooser, { id: 'task-columns', label: 'Columns', align: 'end' })}
        />
      )}
    </>
  );
}

/**
 * The number of active criteria sets both the pressed state and the badge, which is left out at 0.
 * The menu needs only the view, as it looks up the filters itself.
 */
function FilterButton({ view, active }: { readonly view: TaskList; readonly active: number }) {
  return (
    <button
      type="button"
      class="orvu-btn mod-sm mod-ghost mod-filter"
      title="Filter tasks"
      aria-label="Filter tasks"
      aria-pressed={active > 0}
      onClick={(event) => openMenu(event.currentTarget, () => taskFilterMenu(view))}
    >
      <Icon name="sliders-horizontal" size={14} />
      {active > 0 && <span class="orvu-badge mod-count orvu-tnum">{active}</span>}
    </button>
  );
}
