import { calendarViews } from '../shared/dates/calendarRanges';
import { isIconFamilyChoice } from '../shared/icons/iconFamilies';
import {
  choice,
  field,
  filledText,
  flag,
  isFiniteNumber,
  isPlainObject,
  isText,
  type Reader,
  type Rule,
  readEntries,
  readItems,
  record,
  text,
  texts,
  whole,
} from '../shared/recordRules';
import { normalisePomodoroTimer } from './settings/focusTimerSettings';
import {
  canvasDefaults,
  mailListWidthBounds,
  maxActiveViews,
  maxCanvasCameras,
  taskDetailWidthBounds,
  taskSheetWidthBounds,
} from './stateLimits';

export const workspaceStatePath = '.orvu/local.json';

/** The part of a board that is in view: an offset in the board's own units, and a zoom factor. */
export interface CanvasCamera {
  readonly x: number;
  readonly y: number;
  readonly zoom: number;
}

const sidebarViews = [
  'files',
  'tasks',
  'calendar',
  'pomodoro',
  'canvas',
  'terminal',
  'recents',
  'email',
  'voice',
] as const;

const textOrNull: Rule<string | null> = (stored, fallback) => (isText(stored) ? stored : fallback);

/** In the order in which the file is written. */
const readWorkspaceState = record({
  version: () => 1 as const,
  /** Earlier versions kept a list for each window. */
  treeExpanded: (stored) => texts(isPlainObject(stored) ? stored.home : stored, []),
  /** Paths used last, newest first. */
  mru: field(texts, []),
  search: (stored) => (isPlainObject(stored) ? stored : {}),
  terminal: record({ harness: field(text, 'omp') }),
  sidebarView: field(choice(...sidebarViews), 'files'),
  webTabs: tabs('url'),
  terminalTabs: tabs('cwd'),
  // A session that hadn't begun can't be taken up again.
  agentTabs: (stored) => tabs('key')(stored).filter((tab) => !tab.key.startsWith('new:')),
  peek: peekSize,
  iconFamily: (stored) => (isText(stored) && isIconFamilyChoice(stored) ? stored : 'all'),
  tasks: record({
    navExpanded: field(texts, []),
    detailWidth: width(taskDetailWidthBounds),
    sheetWidth: width(taskSheetWidthBounds),
    /** The key of a list of tasks. */
    lastView: field(textOrNull, null),
  }),
  bases: record({
    /** The name of the view that each base showed last. */
    activeView: (stored) => Object.fromEntries(readEntries(stored, filledText).slice(0, maxActiveViews)),
  }),
  canvas: record({
    penMode: field(choice('auto', 'on', 'off'), canvasDefaults.penMode),
    /** By the path of the board, the one used last at the end. */
    views: (stored) => Object.fromEntries(readEntries(stored, canvasCamera).slice(-maxCanvasCameras)),
  }),
  canvasNav: record({ collapsed: field(texts, []) }),
  calendar: record({ view: field(choice(...calendarViews), 'month') }),
  pomodoro: normalisePomodoroTimer,
  mailAccount: field(textOrNull, null),
  mailNavCollapsed: field(texts, []),
  mailListWidth: width(mailListWidthBounds),
  mailLastView: field(textOrNull, null),
  voiceNavTab: field(choice('meetings', 'dictation'), 'meetings'),
  voiceLastView: field(textOrNull, null),
  voiceColumns: field(texts, ['people', 'length', 'source', 'actions', 'moments']),
  voiceCalendarTipDismissed: field(flag, false),
  syncPromptMuted: field(flag, false),
  pomodoroUi: pomodoroFolds,
  /** What `inputDrafts.ts` keeps; absent when there is nothing. */
  lineDrafts: inputDrafts,
});

/** How the screens of this device were left. */
export type WorkspaceState = ReturnType<typeof readWorkspaceState>;

/** Anything but a record of this version gives the defaults. */
export function normaliseWorkspaceState(stored: unknown): WorkspaceState {
  return readWorkspaceState(isPlainObject(stored) && stored.version === 1 ? stored : {});
}

export function clampMailListWidth(pixels: number): number {
  return width(mailListWidthBounds)(pixels);
}

function width({ min, max, default: fallback }: typeof mailListWidthBounds): Reader<number> {
  return field(whole(min, max), fallback);
}

type Tab<Key extends string> = { readonly [Name in 'leafId' | 'paneId' | Key]: string };

/** Tabs of the desktop build, kept as they are. */
function tabs<Key extends string>(key: Key): Reader<readonly Tab<Key>[]> {
  const isTab = (stored: unknown): stored is Tab<Key> =>
    isPlainObject(stored) && isText(stored.leafId) && isText(stored.paneId) && isText(stored[key]);
  return (stored) => readItems(stored, (tab) => (isTab(tab) ? tab : null));
}

function peekSize(stored: unknown): { readonly w: number; readonly h: number } {
  const { w, h } = isPlainObject(stored) ? stored : {};
  return isFiniteNumber(w) && isFiniteNumber(h) ? { w, h } : { w: 460, h: 380 };
}

function canvasCamera(stored: unknown): CanvasCamera | null {
  const { x, y, zoom } = isPlainObject(stored) ? stored : {};
  return isFiniteNumber(x) && isFiniteNumber(y) && isFiniteNumber(zoom) && zoom > 0 ? { x, y, zoom } : null;
}

function inputDrafts(stored: unknown): Readonly<Record<string, string>> | undefined {
  const entries = readEntries(stored, filledText);
  return entries.length > 0 ? Object.fromEntries(entries) : undefined;
}

function pomodoroFolds(stored: unknown): { readonly presetsOpen: boolean; readonly historyOpen: boolean } | undefined {
  const { presetsOpen, historyOpen } = isPlainObject(stored) ? stored : {};
  return typeof presetsOpen === 'boolean' && typeof historyOpen === 'boolean'
    ? { presetsOpen, historyOpen }
    : undefined;
}
