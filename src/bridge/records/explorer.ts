/** What the page tells the app for its file list. Types only: both sides import them. */

export interface ExplorerSnapshot {
  readonly v: 1;
  readonly files: number;
  readonly folders: number;
  readonly sort: string;
  readonly vaultSort: string;
  readonly badges: boolean;
  readonly taskNavStyle: string;
  readonly taskListColours: boolean;
  readonly weekStart: string;
  readonly ignoredKeys: readonly string[];
  readonly canvasFolder: string;
  /** As the vault has them, whatever this device overrides. */
  readonly vaultPrefs: {
    readonly hideAssets: boolean;
    readonly folderNoteRow: boolean;
    readonly treeExtBadges: boolean;
    readonly taskNavStyle: string;
    readonly taskListColours: boolean;
    readonly showDoneTasks: boolean;
  };
  readonly root: readonly ExplorerNode[];
  /** Every icon that the snapshot names. */
  readonly icons: Readonly<Record<string, ExplorerIcon>>;
  readonly scopes: readonly TaskScope[];
  readonly ribbon: unknown;
  readonly ribbonItems: readonly unknown[];
  readonly vaultIcon: string | null;
  readonly calendar: {
    readonly sources: Readonly<Record<string, boolean>>;
    readonly hidden: readonly string[];
    readonly calendars: readonly ExplorerCalendar[];
  };
}

/** A file or folder. The names are short, since a vault has many thousands of them. */
export interface ExplorerNode {
  /** Path. */
  readonly p: string;
  /** Name. */
  readonly n: string;
  /** Whether it is a folder. */
  readonly d: boolean;
  /** The `kind` of its `VaultEntry`. */
  readonly k: string;
  /** Icon, and that of an open folder. */
  readonly i: string;
  readonly io?: string;
  /** The folder's own note. */
  readonly fn?: string;
  /** What a folder holds. */
  readonly c?: readonly ExplorerNode[];
}

/** `image` is a vault path. */
export type ExplorerIcon = { readonly emoji: string } | { readonly image: string } | { readonly svg: string };

export interface ExplorerCalendar {
  readonly name: string;
  readonly folder: string;
  readonly shared: boolean;
  readonly members: readonly { readonly id: string; readonly name: string; readonly hue: number }[];
}

/** A list of tasks that the app can open. */
export interface TaskScope {
  readonly target: string;
  readonly label: string;
  readonly group: 'smart' | 'saved' | 'folder';
  readonly icon: string;
  readonly hue: number | null;
  readonly count: number | null;
}
