/** Rules for the preferences that are lists and maps. Each gives a fresh value, also when it falls back. */
import {
  clampNumber,
  climbsUp,
  isFiniteNumber,
  isOneOf,
  isPlainObject,
  isText,
  type Rule,
  readEntries,
  readItems,
  wrapHue,
} from '../../shared/recordRules';

/** One colour of the page's background. */
export interface BackgroundStop {
  /** Degrees of the colour wheel. */
  readonly h: number;
  /** Chroma. */
  readonly s: number;
  readonly l: number;
}

/** The colours of a background, three at most. An empty list is a choice too: no colour. */
export const backgroundStops: Rule<readonly BackgroundStop[]> = (stored, fallback) =>
  Array.isArray(stored) ? readItems(stored.slice(0, 3), backgroundStop) : structuredClone([...fallback]);

function backgroundStop(stored: unknown): BackgroundStop | null {
  if (!isPlainObject(stored)) return null;
  const { h, s, l } = stored;
  if (!isFiniteNumber(h) || !isFiniteNumber(s) || !isFiniteNumber(l)) return null;
  return { h: wrapHue(h), s: clampNumber(s, 0, 0.4), l: clampNumber(l, 0, 1) };
}

const folds = ['expanded', 'collapsed'] as const;
export type Fold = (typeof folds)[number];

/** How many notes with folded properties are remembered; of more, the oldest are forgotten. */
export const maxPropertyFolds = 500;

/** Whether the properties of a note stand open, by its path. The newest stay when there are too many. */
export const propertyFolds: Rule<Readonly<Record<string, Fold>>> = (stored) => {
  const entries = readEntries(stored, (fold, path) => (isNotePath(path) && isOneOf(folds, fold) ? fold : null));
  return Object.fromEntries(entries.slice(-maxPropertyFolds));
};

function isNotePath(path: string): boolean {
  return path !== '' && path.length <= 1024 && !/^[/\\]/.test(path) && !climbsUp(path);
}

/** Globs of what the file tree leaves out. */
export const hiddenPaths: Rule<readonly string[]> = (stored, fallback) => {
  if (!Array.isArray(stored)) return [...fallback];
  return trimmedTexts(stored.slice(0, 200)).filter((glob) => glob.length <= 200 && !/[\r\n]/.test(glob));
};

/** What the ids of a folder's tasks begin with, by folder. */
export const taskKeys: Rule<Readonly<Record<string, string>>> = (stored) => {
  const entries = readEntries(stored, (key) => (isText(key) && /^[A-Z][A-Z0-9]{1,5}$/.test(key) ? key : null));
  return Object.fromEntries(entries.slice(0, 200));
};

/** What rows and cards can show of a task. */
const taskFields = [
  'priority',
  'flag',
  'folder',
  'contexts',
  'projects',
  'group',
  'due',
  'scheduled',
  'repeat',
  'subtasks',
] as const;

export type TaskField = (typeof taskFields)[number];

export const taskFieldList: Rule<readonly TaskField[]> = (stored, fallback) => [
  ...new Set(Array.isArray(stored) ? stored.filter((field) => isOneOf(taskFields, field)) : fallback),
];

/** Frontmatter keys whose dates are no dates of the calendar. */
export const ignoredKeys: Rule<readonly string[]> = (stored, fallback) =>
  Array.isArray(stored) ? [...new Set(trimmedTexts(stored))].slice(0, 32) : [...fallback];

function trimmedTexts(list: readonly unknown[]): string[] {
  return list
    .filter(isText)
    .map((text) => text.trim())
    .filter((text) => text !== '');
}
