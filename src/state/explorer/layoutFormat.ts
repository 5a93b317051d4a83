import type { BuiltinType } from '../../bridge/records/schema';
import {
  clampNumber,
  filledText,
  isFiniteNumber,
  isOneOf,
  isPlainObject,
  isText,
  readEntries,
} from '../../shared/recordRules';

export const explorerLayoutPath = '.orvu/explorer.json';

const pageFonts = ['sans', 'serif', 'mono'] as const;
const pageRules = ['line', 'dotted', 'dashed', 'thick'] as const;
const pageWidths = ['normal', 'full'] as const;

const panelNames = ['info', 'format', 'style'] as const;
const folderModes = ['live', 'read'] as const;
const folderWidths = ['normal', 'wide', 'full'] as const;
const sortModes = ['name', 'modified', 'manual'] as const;

/** Keys are paths of the vault; "" is its root. Read it with `entryAt`: a file may be called "constructor". */
export type PathMap<T> = Readonly<Record<string, T>>;

export interface CoverEntry {
  readonly path: string;
  /** Which height of the picture stays in view, in percent. */
  readonly y: number;
}

/** How the page of a folder opens. */
export interface FolderView {
  readonly mode?: (typeof folderModes)[number] | undefined;
  readonly width?: (typeof folderWidths)[number] | undefined;
}

export interface FolderSort {
  readonly sort?: (typeof sortModes)[number] | undefined;
  /** What the names of listed children must contain. */
  readonly filter?: string | undefined;
}

export interface SheetViewPrefs {
  readonly headerRow?: boolean | undefined;
  /** Pixels by the index of the column. */
  readonly widths?: Readonly<Record<string, number>> | undefined;
}

export interface PageStyle {
  readonly font?: (typeof pageFonts)[number] | undefined;
  readonly rule?: (typeof pageRules)[number] | undefined;
  readonly width?: (typeof pageWidths)[number] | undefined;
}

/** What each map of the layout holds for a path. */
export interface LayoutEntries {
  /** Names of a folder's children. */
  order: readonly string[];
  icons: string;
  covers: CoverEntry;
  folderView: FolderView;
  /** For the items in a folder that have no icon of their own. */
  defaultIcons: string;
  pinned: readonly string[];
  folderSort: FolderSort;
  folderTemplate: string;
  folderType: string;
  folderDesign: string;
  sheets: SheetViewPrefs;
  pageStyle: PageStyle;
}

export type LayoutMapName = keyof LayoutEntries;

export type LayoutMaps = { readonly [Name in LayoutMapName]: PathMap<LayoutEntries[Name]> };

/** How the vault's files and folders are presented. Other devices and the host read the same file. */
export interface ExplorerLayout extends LayoutMaps {
  readonly version: 5;
  /** The desktop's; carried through as they are. */
  readonly panels: readonly string[];
}

export function entryAt<T>(map: PathMap<T>, path: string): T | undefined {
  return Object.hasOwn(map, path) ? map[path] : undefined;
}

/** A layout from the entries of each map, with its members in the order of the file. */
function buildLayout(
  panels: readonly string[],
  entriesOf: <Name extends LayoutMapName>(name: Name) => readonly (readonly [string, LayoutEntries[Name]])[],
): ExplorerLayout {
  const map = <Name extends LayoutMapName>(name: Name) => Object.fromEntries(entriesOf(name));
  return {
    version: 5,
    order: map('order'),
    icons: map('icons'),
    covers: map('covers'),
    panels,
    folderView: map('folderView'),
    defaultIcons: map('defaultIcons'),
    pinned: map('pinned'),
    folderSort: map('folderSort'),
    folderTemplate: map('folderTemplate'),
    folderType: map('folderType'),
    folderDesign: map('folderDesign'),
    sheets: map('sheets'),
    pageStyle: map('pageStyle'),
  };
}

export function layoutMapEntries<Name extends LayoutMapName>(
  layout: LayoutMaps,
  name: Name,
): [string, LayoutEntries[Name]][] {
  return Object.entries<LayoutEntries[Name]>(layout[name]);
}

export const emptyLayout: ExplorerLayout = buildLayout([], () => []);

/** Null for a record in which nothing is set. Members that are undefined never reach the file. */
function ifAnySet<T extends object>(record: T): T | null {
  return Object.values(record).some((value) => value !== undefined) ? record : null;
}

const fieldsOf = (stored: unknown) => (isPlainObject(stored) ? stored : {});
const oneOf = <T>(options: readonly T[], stored: unknown) => (isOneOf(options, stored) ? stored : undefined);
function readColumnWidth(stored: unknown, column: string): number | null {
  return /^\d+$/.test(column) && isFiniteNumber(stored) && stored >= 1 ? Math.round(stored) : null;
}

/** Each takes anything, and answers null for an entry that says nothing. */
export const entryReaders: { readonly [Name in LayoutMapName]: (stored: unknown) => LayoutEntries[Name] | null } = {
  order: (stored) => (Array.isArray(stored) ? stored.filter(isText) : null),
  icons: filledText,
  covers(stored) {
    const { path, y } = fieldsOf(stored);
    return isText(path) && path !== '' ? { path, y: isFiniteNumber(y) ? clampNumber(y, 0, 100) : 50 } : null;
  },
  folderView(stored) {
    const { mode, width } = fieldsOf(stored);
    return ifAnySet({ mode: oneOf(folderModes, mode), width: oneOf(folderWidths, width) });
  },
  defaultIcons: filledText,
  pinned(stored) {
    const paths = Array.isArray(stored) ? stored.filter(isText).filter((path) => path !== '') : [];
    return paths.length > 0 ? paths : null;
  },
  folderSort(stored) {
    const { sort, filter } = fieldsOf(stored);
    return ifAnySet({ sort: oneOf(sortModes, sort), filter: (isText(filter) && filter.trim()) || undefined });
  },
  folderTemplate: filledText,
  folderType: filledText,
  folderDesign: filledText,
  sheets(stored) {
    const { headerRow, widths } = fieldsOf(stored);
    return ifAnySet({
      headerRow: headerRow === true || undefined,
      widths: ifAnySet(Object.fromEntries(readEntries(widths, readColumnWidth))) ?? undefined,
    });
  },
  pageStyle(stored) {
    const { font, rule, width } = fieldsOf(stored);
    return ifAnySet({ font: oneOf(pageFonts, font), rule: oneOf(pageRules, rule), width: oneOf(pageWidths, width) });
  },
};

/** Before version 4 a folder's type was told by the icon of its items. */
function migrateDefaultIcons(layout: ExplorerLayout, builtins: readonly BuiltinType[]): ExplorerLayout {
  const typeByIcon = new Map(builtins.map(({ icon, id }) => [icon, id]));
  const icons = Object.entries(layout.defaultIcons);
  const types = new Map(Object.entries(layout.folderType));
  for (const [folder, icon] of icons) {
    const type = typeByIcon.get(icon);
    if (type !== undefined && !types.has(folder)) types.set(folder, type);
  }
  return {
    ...layout,
    defaultIcons: Object.fromEntries(icons.filter(([, icon]) => !typeByIcon.has(icon))),
    folderType: Object.fromEntries(types),
  };
}

/** Version 2 kept an order for each workspace. */
function homeOrder(workspaces: unknown): unknown {
  return Array.isArray(workspaces) ? workspaces.map(fieldsOf).find(({ id }) => id === 'home')?.order : undefined;
}

/** Reads a stored layout of the versions 1 to 5. Null for any other. */
export function normaliseLayout(
  stored: Readonly<Record<string, unknown>>,
  builtins: () => readonly BuiltinType[],
): ExplorerLayout | null {
  const { version } = stored;
  if (!isOneOf([1, 2, 3, 4, 5], version)) return null;
  const members = version === 2 ? { ...stored, order: homeOrder(stored.workspaces) } : stored;
  const panels = Array.isArray(stored.panels) ? stored.panels.filter((name) => isOneOf(panelNames, name)) : [];
  const layout = buildLayout(panels, (name) => readEntries(fieldsOf(members)[name], entryReaders[name]));
  return version < 4 ? migrateDefaultIcons(layout, builtins()) : layout;
}
