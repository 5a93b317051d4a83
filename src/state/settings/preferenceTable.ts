/*
 * Declares each setting once, as a row of rule, fallback and file, and derives the rest from these
 * rows: the types, the list of keys, the vault's share of them and the defaults.
 * normalisePreferences passes each stored value through the rule of its row, and preferenceFiles
 * uses the vault keys to split a patch between the two files. The rules for revisions ignore what
 * is stored and give 2, so a raw record has to be brought up to date before it goes through the
 * rules.
 */
import { calendarViews } from '../../shared/dates/calendarRanges';
import {
  choice,
  fileName,
  flag,
  folder,
  folderBelowRoot,
  hue,
  type Rule,
  range,
  whole,
} from '../../shared/recordRules';
import {
  type BackgroundStop,
  backgroundStops,
  hiddenPaths,
  ignoredKeys,
  propertyFolds,
  type TaskField,
  taskFieldList,
  taskKeys,
} from './compoundPreferences';
import { timerBounds, userPomodoroPresets } from './focusTimerSettings';
import { normaliseRibbonItems, type RibbonAction, type RibbonItem, ribbonActions } from './ribbonSettings';
import { normaliseTaskMatrix } from './taskMatrixSettings';
import { normaliseSavedTaskViews } from './taskViewSettings';

/**
 * normalisePreference calls the rule with whatever the file holds, or undefined for a key that
 * isn't there. A rule therefore has to take any value and answer with a T; if it threw, the whole
 * record would fail with it.
 */
export interface PreferenceRow<T> {
  readonly fallback: T;
  /** Turns a stored value into a valid one. */
  readonly rule: Rule<T>;
  /** Whether everyone who opens the vault shares the value, or each has their own. */
  readonly file: 'vault' | 'user';
}

/**
 * T comes from the rule alone, since NoInfer keeps the fallback out of the inference. A fallback
 * of a type that the rule doesn't give is then a compile error instead of widening T.
 */
const vault = <T>(rule: Rule<T>, fallback: NoInfer<T>): PreferenceRow<T> => ({ fallback, rule, file: 'vault' });
/**
 * Which helper a row uses also decides where its value is looked for: once a row moves from user
 * to vault, what the user file holds for it no longer counts.
 */
const user = <T>(rule: Rule<T>, fallback: NoInfer<T>): PreferenceRow<T> => ({ fallback, rule, file: 'user' });

/**
 * "as const" keeps the names as literal types when the list is spread into choice. A name taken
 * out here turns stored uses of it into the default.
 */
export const agentTools = ['omp', 'claude', 'codex'] as const;
const baseViewTypes = ['table', 'cards', 'list', 'gallery', 'kanban', 'calendar', 'chart'] as const;
const baseRowHeights = ['compact', 'normal', 'tall', 'extra'] as const;

/**
 * Handed out by reference through defaultPreferences, so changing these objects in place would
 * change the defaults for everyone who holds them.
 */
const defaultStops: readonly BackgroundStop[] = [
  { h: 25, s: 0.14, l: 0.72 },
  { h: 45, s: 0.12, l: 0.8 },
];
const defaultRowFields: readonly TaskField[] = ['flag', 'contexts', 'repeat', 'due'];
const defaultCardFields: readonly TaskField[] = ['priority', 'flag', 'due', 'contexts'];
/**
 * Follows ribbonActions, so an action added there joins the default ribbon too, in that list's
 * order.
 */
const defaultRibbon: readonly RibbonItem[] = ribbonActions.map((id) => ({ kind: 'action', id }));

/**
 * After fileName has had its say, a name with a leading dot takes the fallback as well: '.hidden'
 * becomes null for designSystem. The "?." lets a null from fileName pass through as it is.
 */
const visibleFileName: Rule<string | null> = (stored, fallback) => {
  const name = fileName(stored, fallback);
  return name?.startsWith('.') ? fallback : name;
};

/**
 * Treats the list as a current one, with all of ribbonActions offered and revision 2. That fits
 * because revised() has already run normaliseRibbonItems with what the stored record itself was
 * offered and its own revision, neither of which a rule gets to see. The 2 is also what the
 * ribbonRevision row gives, so the two change together.
 */
const currentRibbon: Rule<readonly RibbonItem[]> = (stored, fallback) =>
  normaliseRibbonItems(stored, fallback, ribbonActions, 2);

/** Every setting: what a stored value must be, what counts without one, and whose it is. */
export const preferenceTable = {
  designSystem: vault(visibleFileName, null),
  defaultTemplate: vault(fileName, null),
  taskFolder: vault(folderBelowRoot, 'tasks'),
  mailFolder: vault(folderBelowRoot, 'mail'),
  meetingsFolder: vault(folderBelowRoot, 'meetings'),
  voiceNotesFolder: vault(folderBelowRoot, 'meetings/voice notes'),
  /** May hold "{{folder}}" and "{{note}}". */
  taskInlineFolder: vault(folder, '{{folder}}'),
  taskKeys: vault(taskKeys, {}),
  canvasFolder: vault(folder, ''),
  calendarIgnoredKeys: vault(ignoredKeys, [
    'last_updated',
    'updated',
    'modified',
    'last_modified',
    'created',
    'completedDate',
  ]),
  basesCellEditing: vault(flag, true),
  chartPalette: vault(choice('accent', 'fixed'), 'accent'),
  /** A style sheet in `design/themes`, with or without ".css". */
  themeCss: vault(fileName, null),

  // Appearance
  theme: user(choice('system', 'light', 'dark'), 'system'),
  motion: user(choice('system', 'full', 'reduce'), 'system'),
  accentHue: user(hue, 25),
  uiZoom: user(range(0.85, 1.4), 1),
  proseZoom: user(range(0.85, 1.6), 1),
  proseFamily: user(choice('sans', 'serif', 'mono'), 'sans'),
  shellStyle: user(choice('flush', 'floating'), 'floating'),
  islandStyle: user(choice('unified', 'seamless', 'separate'), 'unified'),
  backgroundMode: user(choice('none', 'tint', 'gradient'), 'gradient'),
  backgroundStops: user(backgroundStops, defaultStops),
  backgroundAngle: user(hue, 180),
  backgroundOpacity: user(range(0, 0.8), 0.4),
  backgroundGrain: user(range(0, 0.2), 0),
  translucency: user(range(0, 0.8), 0.35),
  statusBar: user(choice('off', 'floating', 'docked'), 'off'),
  density: user(choice('comfortable', 'compact'), 'comfortable'),
  readingWidth: user(choice('normal', 'wide', 'full'), 'normal'),

  // Notes and their properties
  inlineTitle: user(flag, true),
  propertiesPlacement: user(choice('sidebar', 'page', 'both'), 'both'),
  propertiesOpen: user(choice('expanded', 'collapsed'), 'expanded'),
  propertiesFolds: user(propertyFolds, {}),
  propertiesRevision: user(() => 2, 2),
  spellcheck: user(flag, true),
  slashMenu: user(flag, true),
  inlineStyler: user(flag, true),
  embedEditing: user(flag, false),
  thumbnails: user(flag, true),
  artifactView: user(choice('preview', 'split', 'code'), 'preview'),
  artifactNetwork: user(flag, false),
  linkPreviews: user(flag, true),
  urlAppearance: user(choice('chip', 'card', 'plain'), 'chip'),
  webPanes: user(flag, true),

  // Files and folders
  treeSort: user(choice('name', 'modified', 'manual'), 'name'),
  folderPageWidth: user(choice('inherit', 'normal', 'wide', 'full'), 'inherit'),
  folderPageMode: user(choice('live', 'read'), 'live'),
  folderNoteRow: user(flag, false),
  folderPins: user(flag, true),
  folderIconInherit: user(flag, true),
  folderIconAuto: user(flag, true),
  hiddenPaths: user(hiddenPaths, []),
  hideAssets: user(flag, false),
  treeExtBadges: user(flag, true),

  // Panes, links and peeks
  linkOpen: user(choice('next', 'split', 'tab', 'same'), 'same'),
  splitDirection: user(choice('right', 'down'), 'right'),
  paneMinWidth: user(range(280, 720), 360),
  hoverPreview: user(choice('hover', 'mod', 'off'), 'hover'),
  hoverPreviewRows: user(flag, false),
  hoverDelayMs: user(range(100, 1500), 600),
  hoverEditable: user(flag, true),
  folderPeek: user(choice('hover', 'mod', 'off'), 'hover'),
  folderPeekDelayMs: user(range(100, 1500), 600),
  folderPeekStats: user(flag, true),
  folderPeekTypes: user(flag, true),
  folderPeekUpdated: user(flag, true),
  presenceShare: user(flag, true),

  // Agents
  agentDefault: user(choice(...agentTools), 'omp'),
  agentNotify: user(flag, true),

  // Tasks
  taskConvertButton: user(flag, true),
  taskOpenOnCreate: user(flag, false),
  taskViews: user(normaliseSavedTaskViews, []),
  taskNavStyle: user(choice('tiles', 'rows'), 'tiles'),
  taskListColours: user(flag, true),
  taskRowLines: user(choice(1, 2), 1),
  taskRowFields: user(taskFieldList, defaultRowFields),
  taskNestSubtasks: user(flag, true),
  taskDetailMode: user(choice('sheet', 'modal', 'split', 'inspector'), 'sheet'),
  taskCardFields: user(taskFieldList, defaultCardFields),
  taskBoardHideEmpty: user(flag, false),
  taskMatrix: user(normaliseTaskMatrix, normaliseTaskMatrix({})),

  // Bases and boards
  basesDefaultViewType: user(choice(...baseViewTypes), 'table'),
  basesRowHeight: user(choice(...baseRowHeights), 'normal'),
  basesColumnMax: user(range(160, 720), 300),
  basesConfirmDeleteView: user(flag, true),
  basesDiagnostics: user(choice('all', 'problems', 'off'), 'all'),
  canvasHoverPreview: user(flag, true),

  // Calendar and daily notes
  weekStart: user(choice('monday', 'sunday'), 'monday'),
  calendarDefaultView: user(choice(...calendarViews), 'month'),
  calendarHourStart: user(whole(0, 12), 7),
  dailyOpenOnStart: user(flag, false),
  dailyConfirmCreate: user(flag, false),

  // Mail
  mailRemoteImages: user(choice('ask', 'always'), 'ask'),
  mailMarkRead: user(choice('open', 'delay', 'manual'), 'delay'),
  mailReadingPane: user(choice('right', 'off'), 'right'),
  mailUndoSendSeconds: user(choice(0, 5, 10, 20, 30), 10),
  mailReplyDefault: user(choice('reply', 'reply-all'), 'reply'),
  mailNotify: user(choice('inbox', 'off'), 'inbox'),
  mailConversations: user(flag, true),

  // Focus timer
  pomodoroFocusMin: user(whole(...timerBounds.focusMin), 25),
  pomodoroShortMin: user(whole(...timerBounds.shortMin), 5),
  pomodoroLongMin: user(whole(...timerBounds.longMin), 15),
  pomodoroLongEvery: user(whole(...timerBounds.longEvery), 4),
  pomodoroAutoStartBreaks: user(flag, false),
  pomodoroAutoStartFocus: user(flag, false),
  pomodoroSound: user(choice('chime', 'none'), 'chime'),
  pomodoroNotify: user(flag, true),
  pomodoroDailyLog: user(flag, false),
  pomodoroMenuBar: user(flag, false),
  pomodoroPresets: user(userPomodoroPresets, []),

  // Ribbon. Revisions, and what was offered, always say what this version knows.
  ribbon: user(flag, true),
  ribbonItems: user(currentRibbon, defaultRibbon),
  ribbonOffered: user<readonly RibbonAction[]>(() => [...ribbonActions], ribbonActions),
  ribbonRevision: user(() => 2, 2),
} as const;

type PreferenceTable = typeof preferenceTable;
export type PreferenceKey = keyof PreferenceTable;

/** The settings, complete and valid. */
export type Preferences = {
  /**
   * The type is the T of the row, not the literal of its default: calendarHourStart is a number,
   * not 7.
   */
  readonly [Key in PreferenceKey]: PreferenceTable[Key]['fallback'];
};

/**
 * Object.keys is typed as string[]; the cast holds because the table is a plain literal whose own
 * keys are just the rows. normalisePreferences walks this list, which is why keys outside the
 * table drop out of its result.
 */
export const preferenceKeys = Object.keys(preferenceTable) as PreferenceKey[];

/** What everyone who opens the vault shares; all other keys are personal. */
export const vaultPreferenceKeys = preferenceKeys.filter((key) => preferenceTable[key].file === 'vault');

/**
 * The fallbacks are taken as they are, not run through their rules, so each has to be a value that
 * its rule would leave alone. loadPreferences still puts 'page' over propertiesPlacement, so the
 * 'both' from here isn't what it returns.
 */
export const defaultPreferences = Object.fromEntries(
  preferenceKeys.map((key) => [key, preferenceTable[key].fallback]),
) as Preferences;
