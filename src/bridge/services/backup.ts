import { requestHost } from '../hostRequest';
import type { MailAnswer } from '../records/mail';
import type { BackupState } from '../records/sharing';

export function fetchBackupState(): Promise<BackupState | null> {
  return requestHost('host.backupState');
}

/** Syncs the backup of mail accounts, and tells which of them could be restored. */
export function mailBackupSync(): Promise<{ readonly offers: readonly { readonly address: string }[] }> {
  return requestHost('host.mailBackupSync');
}

export function mailBackupRestoreOffer(address: string): Promise<MailAnswer> {
  return requestHost('host.mailBackupRestoreOffer', [address]);
}

export function mailBackupStatus(): Promise<unknown> {
  return requestHost('host.mailBackupStatus');
}
