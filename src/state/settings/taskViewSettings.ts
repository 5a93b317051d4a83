/*
 * Turns whatever was stored about task lists into complete, typed records and keeps the number of
 * those records bounded. Two kinds share the arrangement and the filter: views that the user named
 * and kept, and the way each list was last looked at. For both, a reader for a single entry
 * answers null when the entry can't be used, and the exported normaliser around it then cuts the
 * result to its cap. While the program runs, `rememberViewSettings` applies the same cap to a map
 * that is already valid.
 */
import {
  choice,
  field,
  firstOfEach,
  flag,
  hue,
  isFiniteNumber,
  isOneOf,
  isPlainObject,
  isText,
  readEntries,
  readItems,
  record,
  text,
  texts,
} from '../../shared/recordRules';

export const taskSorts = ['due', 'priority', 'title', 'created', 'completed'] as const;
const taskSortDirections = ['asc', 'desc'] as const;
export const taskGroupings = ['date', 'day', 'group', 'priority', 'status', 'project', 'none'] as const;
export const taskLayouts = ['list', 'table', 'board', 'calendar', 'timeline'] as const;
export const taskColumns = [
  'title',
  'status',
  'priority',
  'flag',
  'due',
  'scheduled',
  'repeat',
  'folder',
  'contexts',
  'projects',
  'group',
  'subtasks',
  'created',
  'completed',
] as const;
/** Which tasks a list shows. */
const taskSides = ['open', 'done'] as const;

export type TaskSort = (typeof taskSorts)[number];
export type TaskSortDirection = (typeof taskSortDirections)[number];
export type TaskGrouping = (typeof taskGroupings)[number];
export type TaskColumn = (typeof taskColumns)[number];
export type TaskSide = (typeof taskSides)[number];

const readArrangement = record({
  sort: field(choice(...taskSorts), 'due'),
  sortDir: field(choice(...taskSortDirections), 'asc'),
  groupBy: field(choice(...taskGroupings), 'none'),
  layout: field(choice(...taskLayouts), 'list'),
});

/** How a list of tasks is arranged. */
export type TaskArrangement = ReturnType<typeof readArrangement> & { readonly columns: readonly TaskColumn[] };

/**
 * Reading an empty record gives the default of each field, so the defaults are written down once,
 * in `readArrangement`. The columns stand apart because an unknown one is dropped singly.
 */
export const defaultTaskView: TaskArrangement = {
  ...readArrangement({}),
  columns: ['title', 'status', 'priority', 'due', 'folder'],
};

const readFilter = record({
  priority: field(texts, []),
  contexts: field(texts, []),
  groups: field(texts, []),
  status: field(texts, []),
  folders: field(texts, []),
  text: field(text, ''),
  archived: field(flag, false),
  flaggedOnly: field(flag, false),
});

export type TaskFilter = ReturnType<typeof readFilter>;

export const emptyTaskFilter = readFilter({});

/** A list of tasks that the user named and kept. */
export interface SavedTaskView extends TaskArrangement {
  readonly id: string;
  readonly name: string;
  /** An icon value. */
  readonly icon: string;
  readonly hue: number | null;
  readonly filter: TaskFilter;
  readonly side: TaskSide;
}

/** How one list of tasks was last looked at. */
export interface TaskViewSettings extends TaskArrangement {
  readonly filters: TaskFilter;
  /** Ids of closed groups. */
  readonly collapsed: readonly string[];
  /** Milliseconds since the epoch; 0 when never. */
  readonly lastUsed: number;
}

/** The settings of task lists, by the key of the list. */
export type TaskViewSettingsMap = Readonly<Record<string, TaskViewSettings>>;

/** A preference with more loses the rest. */
export const maxSavedTaskViews = 32;
const maxTaskViewSettings = 64;
/**
 * One to 48 lower-case letters, digits and hyphens, not starting with a hyphen: "week-2" passes,
 * "Week" and "-week" don't.
 */
const taskViewIdPattern = /^[a-z0-9][a-z0-9-]{0,47}$/;

export function normaliseSavedTaskViews(value: unknown, defaults: readonly SavedTaskView[]): SavedTaskView[] {
  // Only something other than a list brings the defaults. An empty list stays empty, so views that
  // the user removed don't come back.
  if (!Array.isArray(value)) return structuredClone([...defaults]);
  // Repeated ids go before the cut, so they take no places: 33 valid entries with one id twice
  // still give 32 views.
  return firstOfEach(readItems(value, savedTaskView), ({ id }) => id).slice(0, maxSavedTaskViews);
}

function savedTaskView(stored: unknown): SavedTaskView | null {
  if (!isPlainObject(stored)) return null;
  const { id, name, icon, columns } = stored;
  // Without a usable id or a name that isn't blank the whole entry is dropped; odd values in its
  // other fields fall back one by one.
  if (!isText(id) || !taskViewIdPattern.test(id) || !isText(name) || name.trim() === '') return null;
  return {
    id,
    name: name.trim(),
    icon: isText(icon) && icon !== '' ? icon : 'list-checks',
    hue: isFiniteNumber(stored.hue) ? hue(stored.hue, 0) : null,
    filter: readFilter(stored.filter),
    ...readArrangement(stored),
    columns: [...new Set(taskColumnList(columns))],
    side: choice(...taskSides)(stored.side, 'open'),
  };
}

/** Keeps the lists used last when there are too many. */
export function normaliseTaskViewSettings(map: unknown): TaskViewSettingsMap {
  // The cut keeps the front, so the latest come first. A list without a valid time counts as 0 and
  // is among the first to go.
  const entries = readEntries(map, taskViewSettings).sort(([, a], [, b]) => b.lastUsed - a.lastUsed);
  return Object.fromEntries(entries.slice(0, maxTaskViewSettings));
}

function taskViewSettings(stored: unknown): TaskViewSettings | null {
  if (!isPlainObject(stored)) return null;
  return {
    ...readArrangement(stored),
    columns: taskColumnList(stored.columns),
    filters: readFilter(stored.filters),
    collapsed: texts(stored.collapsed, []),
    lastUsed: isFiniteNumber(stored.lastUsed) ? stored.lastUsed : 0,
  };
}

/** A map that also holds `entry`; the lists that were not used for longest make room for it. */
export function rememberViewSettings(
  map: TaskViewSettingsMap,
  key: string,
  entry: TaskViewSettings,
  cap = maxTaskViewSettings,
): TaskViewSettingsMap {
  // Setting a key that is already there doesn't raise the size, so updating a list in a map within
  // the cap removes nothing.
  const entries = new Map(Object.entries(map)).set(key, entry);
  // The new entry is no candidate for removal, so it stays even when its `lastUsed` is the oldest.
  const others = [...entries].filter(([other]) => other !== key).sort(([, a], [, b]) => a.lastUsed - b.lastUsed);
  // With 64 lists and a new key the size is 65, so one goes. The lower bound of 0 matters: at 40
  // entries the end would be -24, and `slice` would then pick 15 of the 39 others for removal.
  for (const [other] of others.slice(0, Math.max(0, entries.size - cap))) entries.delete(other);
  return Object.fromEntries(entries);
}

/**
 * Keeps the stored order and drops unknown names. A list with no known name gives no columns, not
 * the defaults; those are for a value that isn't a list, and are copied so that no caller shares
 * the array.
 */
function taskColumnList(stored: unknown): TaskColumn[] {
  if (!Array.isArray(stored)) return [...defaultTaskView.columns];
  return stored.filter((column) => isOneOf(taskColumns, column));
}
