/** How the host starts the page, and what the page tells it. Types only: both sides import them. */

import type { ExplorerSnapshot } from './explorer';

/** What the host hands over once, right after loading the page. */
export interface InitOptions {
  /** Passed back with every call, event and request. */
  readonly bridgeToken: string;
  /** Where `content.html` and `diagram.html` come from. */
  readonly bundleOrigin: string;
  /** The vault's folder as an absolute path; null when the window has no vault. */
  readonly vaultRoot: string | null;
  /** Where the web view serves the vault's files. */
  readonly assetOrigin: string;
  /** "local", or the account's lower-case UUID. */
  readonly userId: string;
  readonly deviceOverrides: DeviceOverrides;
}

/** Settings that the app keeps for this device alone. */
export interface DeviceOverrides {
  readonly treeSort?: 'name' | 'modified' | 'manual';
  readonly hideAssets?: boolean;
  readonly folderNoteRow?: boolean;
  readonly treeExtBadges?: boolean;
  readonly taskListColours?: boolean;
  readonly taskNavStyle?: 'tiles' | 'rows';
  readonly showDoneTasks?: boolean;
}

/** What the host wants shown. */
export interface MountRequest {
  /** A vault path, or the key of a list for surfaces that show one. */
  readonly path: string;
  readonly surface: string;
  readonly editable: boolean;
  /** A card's id on a board, a day in the calendar. */
  readonly anchor?: string | null;
  /** A text that `viewState` gave for this note, calendar or mail. */
  readonly view?: string | null;
}

/** What the page tells the host: the payload by the name of the event. */
export interface PageEvents {
  readonly navigate: { readonly target: string; readonly kind: string };
  readonly close: Readonly<Record<string, never>>;
  /** `path` is the target of the open leaf. */
  readonly dirty: { readonly path: string | null; readonly dirty: boolean };
  readonly saved: { readonly path: string; readonly hash: string };
  /** `sidecar` is the copy that holds the version of the disk. */
  readonly conflict: { readonly path: string; readonly sidecar: string };
  readonly error: { readonly message: string };
  readonly overlay: { readonly open: boolean };
  readonly explorer: ExplorerSnapshot;
  readonly presence: { readonly people: readonly PresentPerson[] };
  readonly peek: { readonly kind: 'note' | 'url'; readonly target: string };
  /** Whether the page wants a swipe to the right, and one to the left, that begins with this touch. */
  readonly touch: { readonly owns: boolean; readonly ownsLeft: boolean };
}

/** Somebody else who has the vault open. */
export interface PresentPerson {
  readonly id: string;
  readonly name: string;
  readonly path: string | null;
  readonly mode: string;
  readonly idle: boolean;
  readonly hue: number;
}
