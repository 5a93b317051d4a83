/**
 * What can be said about the sync of a vault. For builds with a sync screen: on the phone nothing feeds or shows it.
 */

import { pluralize } from '../../shared/text/countTexts';
import { formatSyncTime } from './syncTexts';

export interface SyncConflict {
  readonly path: string;
  /** Where the other copy lies. */
  readonly sidecar: string;
  readonly at: string;
}

export interface VaultSyncStatus {
  readonly configured: boolean;
  readonly phase: 'pull_only' | 'working' | 'idle' | 'offline';
  readonly last_sync_at: string | null;
  readonly last_error: string | null;
  readonly stop_requested: boolean;
  readonly runner: { readonly stale: boolean } | null;
  readonly pending_ops: number;
  readonly conflicts: readonly SyncConflict[];
  /** Files that are too large for the server. */
  readonly blocked: readonly { readonly path: string; readonly size: number; readonly at: string }[];
  readonly push_block: { readonly reason: string; readonly used: number; readonly limit: number } | null;
}

const fixTexts = {
  reconnect: {
    label: 'Reconnect sync',
    title: 'This device needs the vault password once before it can sync. Click to reconnect.',
  },
  'sign-in': {
    label: 'Sign in to sync',
    title: 'Sign in to orvu, then enter the vault password once, to sync this vault on this device.',
  },
  'no-keyring': {
    label: "Sync can't start",
    title: "This system has no secure credential store, so orvu will not keep this vault's password.",
  },
} as const;

export type SyncFixKind = keyof typeof fixTexts;

/** The vault's record, and what the page knows beside it. */
export interface SyncState {
  readonly record: VaultSyncStatus | null;
  readonly access: { readonly access: 'ready' | SyncFixKind; readonly signedIn: boolean } | null;
  /** Why the user's last sync action failed. */
  readonly syncActionError: string | null;
  readonly syncStarting: boolean;
  readonly syncBusy: boolean;
}

export interface SyncBadge {
  readonly tone: 'failed' | 'warn' | 'off' | 'working' | 'offline' | 'idle';
  readonly label: string;
  readonly title: string;
}

export interface SyncNotice {
  readonly tone: 'danger' | 'warning' | 'calm';
  readonly icon: string;
  readonly label: string;
  readonly title: string;
  /** The file that a click opens. */
  readonly open?: string;
}

const credentialErrorPattern =
  /no sync credentials|unknown or revoked token|\bunauthorized\b|vault key does not match/i;

/** What mends an error, if it is one about credentials. */
export function credentialErrorFix(error: string | null, signedIn: boolean): 'reconnect' | 'sign-in' | null {
  if (!error || !credentialErrorPattern.test(error)) return null;
  return signedIn ? 'reconnect' : 'sign-in';
}

/** What the user has to do before a configured vault can sync. */
export function syncFixKind({ record, access, syncActionError }: SyncState): SyncFixKind | null {
  if (!record?.configured || !access) return null;
  if (access.access !== 'ready') return access.access;
  return credentialErrorFix(syncActionError, access.signedIn) ?? credentialErrorFix(record.last_error, access.signedIn);
}

/** What the user has to do before a configured vault can sync, with the words for it. */
export function syncFix(
  state: SyncState,
): { readonly kind: SyncFixKind; readonly label: string; readonly title: string } | null {
  const kind = syncFixKind(state);
  return kind && { kind, ...fixTexts[kind] };
}

/** The conflicts of a vault, the newest first. Those of the same time keep their order. */
export function newestConflictsFirst({ conflicts }: VaultSyncStatus): SyncConflict[] {
  return [...conflicts].sort((a, b) => Number(a.at < b.at) - Number(a.at > b.at));
}

function progressBadge(record: VaultSyncStatus, isStarting: boolean): SyncBadge {
  const title = record.last_error || `Last sync ${formatSyncTime(record.last_sync_at)}`;
  const isRunning = record.runner !== null && !record.runner.stale;
  if (isStarting) return { tone: 'working', label: 'Starting…', title };
  if (record.stop_requested) {
    return isRunning
      ? { tone: 'warn', label: 'Pausing…', title: 'Finishing the current cycle, then stopping.' }
      : { tone: 'offline', label: 'Paused', title: 'Sync is paused for this vault. Click to start it again.' };
  }
  const byPhase: Record<VaultSyncStatus['phase'], SyncBadge> = {
    pull_only: {
      tone: 'warn',
      label: 'Uploads paused',
      title: 'Over quota. Everything still arrives from your other devices.',
    },
    working: { tone: 'working', label: record.pending_ops > 0 ? `Syncing ${record.pending_ops}` : 'Syncing', title },
    idle: { tone: 'idle', label: 'In sync', title },
    offline: isRunning
      ? { tone: 'working', label: 'Reconnecting…', title }
      : { tone: 'offline', label: 'Offline', title },
  };
  return byPhase[record.phase];
}

/** How the vault's sync stands, in a word or two; null without a record. */
export function syncBadge(state: SyncState): SyncBadge | null {
  const { record, syncActionError } = state;
  if (!record) return null;
  const fix = syncFixKind(state);
  if (fix) return { tone: fix === 'no-keyring' ? 'failed' : 'warn', ...fixTexts[fix] };
  if (syncActionError) return { tone: 'failed', label: 'Sync failed', title: syncActionError };
  if (record.configured) return progressBadge(record, state.syncStarting);
  return {
    tone: 'off',
    label: 'Set up sync',
    title: 'This vault is not connected. Nothing leaves this machine until you connect it.',
  };
}

function conflictNotice(newest: SyncConflict, count: number): SyncNotice {
  const title =
    count === 1
      ? `Both copies of ${newest.path} changed. Click to open the saved copy.`
      : `${count} notes changed in two places. Click to open the newest saved copy.`;
  return { tone: 'warning', icon: 'triangle-alert', label: pluralize(count, 'conflict'), title, open: newest.sidecar };
}

function uploadNotice({ push_block, blocked }: VaultSyncStatus): SyncNotice | null {
  const look = { tone: 'warning', icon: 'cloud' } as const;
  if (push_block) {
    return {
      ...look,
      label: 'Uploads paused',
      title: `Changes from other devices still arrive, but this one cannot upload: ${push_block.reason}`,
    };
  }
  if (blocked.length === 0) return null;
  const paths = blocked.slice(0, 3).map(({ path }) => path);
  if (blocked.length > 3) paths.push('…');
  return {
    ...look,
    label: `${pluralize(blocked.length, 'file')} not synced`,
    title: `Too large for the server: ${paths.join(', ')}`,
  };
}

/** The one thing most worth telling about a configured vault, if any. */
export function syncNotice(state: SyncState): SyncNotice | null {
  const { record } = state;
  if (!record?.configured) return null;
  const [newest] = newestConflictsFirst(record);
  if (newest) return conflictNotice(newest, record.conflicts.length);
  const fix = syncFixKind(state);
  if (fix === 'no-keyring') return { tone: 'danger', icon: 'circle-alert', ...fixTexts[fix] };
  if (fix) return { tone: 'warning', icon: 'cloud', ...fixTexts[fix] };
  if (record.last_error)
    return { tone: 'danger', icon: 'circle-alert', label: 'Sync failed', title: record.last_error };
  const working = {
    tone: 'calm',
    icon: 'refresh-cw',
    label: 'Syncing',
    title: 'Exchanging changes with the cloud vault',
  } as const;
  return uploadNotice(record) ?? (record.phase === 'working' ? working : null);
}
