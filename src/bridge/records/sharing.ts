/** What page and host tell each other about accounts, shared folders, rooms and backups. Types only: both import them. */

import type { Base64 } from './bytes';
import type { MailAnswer } from './mail';

export interface Account {
  readonly account_id: string;
  readonly display_name: string;
  readonly email: string;
  readonly twoStep: boolean;
}

/** A folder of this vault that other people have, too. The host keeps the list in the user's `spaces.json`. */
export interface SharedFolder {
  readonly vault_id: string;
  readonly prefix: string;
  readonly name: string;
  readonly role: 'owner' | 'editor';
  readonly joined_at: string;
  readonly remote?: string;
}

/** A shared folder as the account service knows it. */
export interface RemoteSpace {
  /** The `vault_id` of the folder. */
  readonly id: string;
  readonly name: string;
  readonly role: 'owner' | 'editor';
  readonly members: readonly SpaceMember[];
  readonly invites: readonly { readonly id: string; readonly email: string }[];
  /** The folder's key, wrapped for its owner. */
  readonly wrapped: unknown;
}

export interface SpaceMember {
  readonly account_id: string;
  readonly display_name: string;
  readonly email: string;
  readonly role: 'owner' | 'editor';
  readonly has_key: boolean;
  /** Base64, like the next one. */
  readonly x25519_pub: string;
  readonly ed25519_pub: string;
}

/** The user's own key for shared folders. */
export interface KeyState {
  /** "none", "unlocked" and others. */
  readonly state: string;
  readonly fingerprint?: string;
}

/** An invite that was just made: only then is its address told. */
export interface CreatedInvite {
  readonly id: string;
  readonly url: string;
}

/** A path of the vault that is published as web pages. */
export interface WebLink {
  readonly id: string;
  /** "" for the whole vault. */
  readonly path: string;
  readonly status: 'active' | 'expired';
  /** A link that isn't public can be mailed to viewers. */
  readonly public: boolean;
  /** ISO 8601; null: never. */
  readonly expires_at: string | null;
  readonly url: string;
  readonly has_password: boolean;
  /** Absent until the first publication. */
  readonly published_at?: string;
}

/** What can be set of a web link. Null: no password, no expiry. */
export interface WebLinkOptions {
  readonly password?: string | null;
  readonly expires_at?: string | null;
  /** The one-time code, where the account asked for one. */
  readonly totp?: string;
}

export interface WebLinkInvite {
  readonly email: string;
  readonly mailed: boolean;
  /** This viewer's own address, which opens without the password. */
  readonly url: string;
}

export interface LiveStatus {
  /** "open", "off", "stopped" and others. */
  readonly state: string;
  readonly rooms: readonly LiveRoom[];
}

export interface LiveRoom {
  readonly room: string;
  /** "" for the whole vault, a folder, or one file. */
  readonly prefix: string;
}

/** What the host pushes about rooms. `data` is base64. */
export type LivePush =
  | { readonly type: 'status'; readonly state: string }
  /** With `self` it is this page that joined, and `peers` counts all connections, its own too. */
  | {
      readonly type: 'joined';
      readonly room: string;
      readonly conn: string;
      readonly self?: true;
      readonly peers?: number;
    }
  | { readonly type: 'left'; readonly room: string; readonly conn: string }
  | { readonly type: 'eph'; readonly room: string; readonly from: string; readonly data: string }
  | { readonly type: 'error'; readonly room: string; readonly code: string };

export interface BackupState {
  readonly mailSync: boolean;
  readonly backup: boolean;
}

/** How much came back from a backup. */
export interface BackupRestoreReport {
  readonly mail?: number;
  readonly vaults?: number;
  readonly prefs?: number;
}

export interface SharingCalls {
  /** To every other connection of the room, in order. At most 8192 bytes. */
  'host.liveSend'(room: string, bytes: Base64): void;
  /** An unknown room is no error. */
  'host.liveDocLeave'(room: string): void;
}

export interface SharingRequests {
  /** Null: signed out. */
  'host.accountMe'(): Account | null;
  'host.spacesRemote'(): readonly RemoteSpace[];
  'host.liveStatus'(): LiveStatus;
  /** Joins the room of one note and answers its id; null: refused. */
  'host.liveDocJoin'(path: string): string | null;
}

export interface BackupRequests {
  'host.backupState'(): BackupState | null;
  'host.mailBackupStatus'(): unknown;
  /** Tells which mail accounts could be restored. */
  'host.mailBackupSync'(): { readonly offers: readonly { readonly address: string }[] };
  'host.mailBackupRestoreOffer'(address: string): MailAnswer;
}

export interface SharingPushes {
  liveEvent(event: LivePush): void;
  backupChanged(): void;
  backupRestored(report: BackupRestoreReport): void;
  /** Text for people, never JSON. */
  backupNotice(text: string): void;
}
