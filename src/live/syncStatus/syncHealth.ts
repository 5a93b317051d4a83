import type { BackupState } from '../../bridge/records/sharing';
import type { AccountStatus } from '../../state/account';
import { newestConflictsFirst, type SyncState, syncFix } from './syncStatus';

export interface MailHealth {
  readonly id: string;
  readonly address: string;
  readonly state: string;
  readonly paused: boolean;
  readonly lastSync: number | null;
  readonly error: string | null;
  readonly archiveState: string | null;
  readonly archivePending: number;
  /** When its recent mail arrived. */
  readonly arrivals: readonly number[];
}

type VaultHealth = NonNullable<ReturnType<typeof vaultHealth>>;

/** How vault and mail stand at one moment. Times are in milliseconds. */
export interface HealthSnapshot extends BackupState {
  readonly now: number;
  readonly online: boolean;
  readonly session: AccountStatus['status'];
  readonly vault: VaultHealth | null;
  readonly mail: readonly MailHealth[];
}

export type FixPrompt =
  | { readonly kind: 'sign-in'; readonly paused: readonly string[] }
  | { readonly kind: 'reconnect' }
  | { readonly kind: 'set-up'; readonly mail: boolean };

/** The vault's part of a snapshot. */
export function vaultHealth(state: SyncState) {
  const { record } = state;
  if (!record) return null;
  return {
    configured: record.configured,
    phase: record.phase,
    lastSync: record.last_sync_at ? Date.parse(record.last_sync_at) : null,
    lastError: state.syncActionError ?? record.last_error,
    fix: syncFix(state),
    conflicts: newestConflictsFirst(record).map(({ sidecar }) => sidecar),
    blocked: record.blocked.length,
    pushBlock: record.push_block,
    runnerStale: record.runner?.stale === true && !record.stop_requested,
  } as const;
}

/** The fix of a configured vault that a prompt can lead to. */
export function vaultFixKind({ vault, session }: HealthSnapshot): 'sign-in' | 'reconnect' | null {
  if (!vault?.configured) return null;
  if (vault.fix?.kind === 'sign-in' || session === 'signed-out') return 'sign-in';
  return vault.fix?.kind === 'reconnect' ? 'reconnect' : null;
}

const isArchived = ({ archiveState }: MailHealth) =>
  !!archiveState && archiveState !== 'off' && archiveState !== 'unsupported';

/** What to ask of the user first; for signing in, with all that waits for it. */
export function fixPrompt(health: HealthSnapshot): FixPrompt | null {
  const kind = vaultFixKind(health);
  if (kind === 'reconnect') return { kind };
  if (kind === null) return health.session === 'signed-out' ? { kind: 'set-up', mail: health.mail.length > 0 } : null;
  const paused = ['vault'];
  if (health.mailSync || health.mail.some(isArchived)) paused.push('email-sync');
  if (health.backup) paused.push('backup');
  return { kind, paused };
}
