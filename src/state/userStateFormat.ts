import {
  choice,
  field,
  flag,
  isFiniteNumber,
  isOneOf,
  isPlainObject,
  isText,
  readItems,
  record,
  text,
  texts,
} from '../shared/recordRules';
import { agentTools } from './settings/preferenceTable';
import { normaliseTaskViewSettings } from './settings/taskViewSettings';
import { canvasDefaults, inkSizes, recentsLimitChoices } from './stateLimits';

export const taskCalendarRanges = ['month', '2weeks', 'week', '3days', 'agenda'] as const;

/** How many sessions of agents are remembered. */
export const maxAgentRecents = 200;
const maxFocusSessions = 1000;

/** In the order in which the file is written. */
const readUserState = record({
  version: () => 1 as const,
  terminal: record({
    /** Where a new terminal starts: beside the open note, or at the vault's root. */
    cwdMode: field(choice('note', 'vault'), 'note'),
  }),
  sessions: record({ showHistory: field(flag, true) }),
  sessionsAgentFilter: field(choice('all', ...agentTools), 'all'),
  agents: record({ recent: (stored) => readItems(stored, agentRecent).slice(0, maxAgentRecents) }),
  recents: record({
    notesOnly: field(flag, false),
    groupByDay: field(flag, true),
    limit: field(choice(...recentsLimitChoices), 100),
  }),
  /** Property keys with a meaning of their own that the user has been told about. */
  reservedNoticed: field(texts, []),
  insertRecents: field(texts, []),
  iconRecents: field(texts, []),
  tasks: record({
    showDone: field(flag, false),
    calRange: field(choice(...taskCalendarRanges), 'month'),
    byView: normaliseTaskViewSettings,
  }),
  canvas: record({
    snapGrid: field(flag, canvasDefaults.snapGrid),
    snapObjects: field(flag, canvasDefaults.snapObjects),
    minimap: field(flag, canvasDefaults.minimap),
    grid: field(choice('dots', 'none'), canvasDefaults.grid),
    inkTool: record({
      tool: field(choice('pen', 'highlighter'), canvasDefaults.inkTool.tool),
      color: field(text, canvasDefaults.inkTool.color),
      size: field(choice(...inkSizes), canvasDefaults.inkTool.size),
    }),
  }),
  canvasNav: record({ sort: field(choice('recent', 'name'), 'recent') }),
  calendar: record({
    sources: record({
      events: field(flag, true),
      tasks: field(flag, true),
      daily: field(flag, true),
      notes: field(flag, true),
      mentions: field(flag, false),
      system: field(flag, true),
    }),
    /** Names of calendars. */
    hidden: field(texts, []),
  }),
  pomodoro: record({ sessions: (stored) => readItems(stored, focusSession).slice(-maxFocusSessions) }),
});

/** What the app remembers of a user from run to run, on every device, besides the settings. */
export type UserState = ReturnType<typeof readUserState>;

/** Anything but a record of this version gives the defaults. */
export function normaliseUserState(stored: unknown): UserState {
  return readUserState(isPlainObject(stored) && stored.version === 1 ? stored : {});
}

function agentRecent(stored: unknown) {
  if (!isPlainObject(stored)) return null;
  const { agent, sessionId, cwd, title, updatedAt } = stored;
  if (!isOneOf(agentTools, agent) || !isText(sessionId) || !isText(cwd)) return null;
  if (!isTextOrNull(title) || !isFiniteNumber(updatedAt)) return null;
  return { agent, sessionId, cwd, title, updatedAt };
}

function focusSession(stored: unknown) {
  if (!isPlainObject(stored)) return null;
  const { start, end, minutes, task, title } = stored;
  if (!isFiniteNumber(start) || !isFiniteNumber(end) || !isFiniteNumber(minutes)) return null;
  return isTextOrNull(task) && isTextOrNull(title) ? { start, end, minutes, task, title } : null;
}

function isTextOrNull(value: unknown): value is string | null {
  return value === null || isText(value);
}
