import { climbsUp, isFiniteNumber, isOneOf, isPlainObject, isText } from '../../shared/recordRules';

/** What the ribbon can start, in the order in which it offers them. */
export const ribbonActions = [
  'files',
  'daily',
  'tasks',
  'calendar',
  'email',
  'voice',
  'pomodoro',
  'canvas',
  'terminal',
  'recents',
  'search',
] as const;

export type RibbonAction = (typeof ribbonActions)[number];

export type RibbonItem =
  | { readonly kind: 'action'; readonly id: RibbonAction }
  | { readonly kind: 'path'; readonly path: string; readonly icon: string; readonly label: string }
  /** A list of tasks, by its key. */
  | { readonly kind: 'task'; readonly target: string };

const maxRibbonItems = 24;

/** The ribbon as it came before revision 2. */
const oldDefaults: readonly RibbonAction[] = [
  'files',
  'tasks',
  'daily',
  'calendar',
  'canvas',
  'terminal',
  'recents',
  'search',
];

/** What a ribbon had been offered when it was stored before offers were remembered. */
const oldOffered: readonly RibbonAction[] = ['files', 'tasks', 'terminal', 'recents', 'search'];

/** The actions that a stored ribbon has had the chance to hold: one missing among them was taken out by the user. */
export function offeredRibbonActions(stored: Readonly<Record<string, unknown>>): RibbonAction[] {
  const { ribbonOffered, ribbonItems } = stored;
  if (Array.isArray(ribbonOffered)) return [...new Set(ribbonOffered.filter((id) => isOneOf(ribbonActions, id)))];
  return Array.isArray(ribbonItems) ? [...oldOffered] : [...ribbonActions];
}

/** The items of a stored ribbon, with the actions that it was never offered at their natural places. */
export function normaliseRibbonItems(
  value: unknown,
  defaults: readonly RibbonItem[],
  offered: readonly RibbonAction[],
  revision: unknown,
): RibbonItem[] {
  if (!Array.isArray(value)) return structuredClone([...defaults]);
  const items = addUnoffered(validItems(value), offered);
  const isOld = (isFiniteNumber(revision) ? revision : 1) < 2;
  return isOld && isOldDefault(items) ? structuredClone([...defaults]) : items.slice(0, maxRibbonItems);
}

function validItems(value: readonly unknown[]): RibbonItem[] {
  const items: RibbonItem[] = [];
  for (const stored of value.slice(0, maxRibbonItems)) {
    const item = ribbonItem(stored);
    if (item && !(item.kind === 'action' && hasAction(items, item.id))) items.push(item);
  }
  return items;
}

function ribbonItem(stored: unknown): RibbonItem | null {
  if (!isPlainObject(stored)) return null;
  if (stored.kind === 'action') return isOneOf(ribbonActions, stored.id) ? { kind: 'action', id: stored.id } : null;
  if (stored.kind === 'task') {
    const target = shortText(stored.target, 256);
    return target ? { kind: 'task', target } : null;
  }
  if (stored.kind !== 'path') return null;
  const path = shortText(stored.path, 512);
  const icon = shortText(stored.icon, 64);
  const label = shortText(stored.label, 64);
  return path && icon && label && !/^[/\\]/.test(path) && !climbsUp(path) ? { kind: 'path', path, icon, label } : null;
}

function shortText(value: unknown, length: number): string {
  return isText(value) ? value.trim().slice(0, length) : '';
}

function addUnoffered(items: readonly RibbonItem[], offered: readonly RibbonAction[]): RibbonItem[] {
  const result = [...items];
  for (const [index, id] of ribbonActions.entries()) {
    if (offered.includes(id) || hasAction(result, id)) continue;
    const before = ribbonActions.slice(0, index).findLast((earlier) => hasAction(result, earlier));
    result.splice(before ? actionIndex(result, before) + 1 : 0, 0, { kind: 'action', id });
  }
  return result;
}

function actionIndex(items: readonly RibbonItem[], id: RibbonAction): number {
  return items.findIndex((item) => item.kind === 'action' && item.id === id);
}

function hasAction(items: readonly RibbonItem[], id: RibbonAction): boolean {
  return actionIndex(items, id) !== -1;
}

function isOldDefault(items: readonly RibbonItem[]): boolean {
  return items.length === oldDefaults.length && oldDefaults.every((id, index) => actionIndex(items, id) === index);
}
