import { type ReadonlySignal, signal } from '@preact/signals';
import {
  subscribeBackupChanged,
  subscribeBackupNotice,
  subscribeBackupRestored,
  subscribeMailEvents,
} from '../../bridge/pushHubs';
import type { BackupRestoreReport, BackupState } from '../../bridge/records/sharing';
import { fetchBackupState } from '../../bridge/services/backup';
import { firstCallOnly } from '../../shared/firstCallOnly';
import { pluralize } from '../../shared/text/countTexts';
import { toast } from '../../shared/toast/toast';
import { refreshMailBackupStatus } from './mailBackup';

const state = signal<BackupState | null>(null);

/** What the user's account keeps a copy of; null when that couldn't be read. */
export const backupState: ReadonlySignal<BackupState | null> = state;

async function refreshBackupState(): Promise<void> {
  state.value = await fetchBackupState().catch(() => null);
}

function refreshBoth(): void {
  void refreshMailBackupStatus();
  void refreshBackupState();
}

/** Says what came back from a backup; null when nothing did. */
function restoreNoticeText({ mail = 0, vaults = 0, prefs = 0 }: BackupRestoreReport): string | null {
  const parts = [
    mail > 0 && pluralize(mail, 'email account'),
    vaults > 0 && pluralize(vaults, 'vault connection'),
    prefs > 0 && 'your preferences',
  ].filter(Boolean);
  const last = parts.pop();
  if (!last) return null;
  return `Restored ${parts.length > 0 ? `${parts.join(', ')} and ${last}` : last} from your orvu account.`;
}

/** Turns what the host says about backups into toasts and fresh state. Further calls do nothing. */
export const startBackupNotices = firstCallOnly(() => {
  subscribeBackupChanged(refreshBoth);
  subscribeMailEvents(({ t }) => {
    if (t === 'auth-done' || t === 'changed') void refreshMailBackupStatus();
  });
  subscribeBackupRestored((report) => {
    const notice = restoreNoticeText(report);
    if (notice) toast(notice);
    void refreshBackupState();
  });
  subscribeBackupNotice((text) => toast(text));
  refreshBoth();
});
