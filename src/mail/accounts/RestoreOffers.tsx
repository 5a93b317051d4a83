/*
 * Lists accounts that can be brought back from a backup and restores one on request. The address
 * being restored is kept in a module signal, so it outlasts the component: leaving the step and
 * coming back still shows the restore as running. A failure goes to mailOnboardingError, which the
 * wizard draws.
 */
import { signal } from '@preact/signals';
import { mailBackupRestoreOffer } from '../../bridge/services/backup';
import { mailRestoreOffers, setMailRestoreOffers } from '../../live/backup/mailBackup';
import { TextButton } from '../../shared/controls/TextButton';
import { answerOrRefusal } from '../mailErrors';
import { bumpMail } from '../mailState';
import { mailOnboardingError } from './onboarding';

const mailRestoringAddress = signal<string | null>(null);

async function restore(address: string): Promise<void> {
  mailRestoringAddress.value = address;
  const { ok, error } = await answerOrRefusal(mailBackupRestoreOffer(address));
  if (!ok) mailOnboardingError.value = error ?? null;
  // The list is read after the wait, so offers that changed in the meantime are not undone by an
  // older copy.
  setMailRestoreOffers(mailRestoreOffers.peek().filter((offer) => offer.address !== address));
  bumpMail();
  // Cleared last: until the list is up to date, the other buttons stay disabled and no second
  // restore can start.
  mailRestoringAddress.value = null;
}

/** Accounts whose sign-in is backed up. */
export function RestoreOffers() {
  const restoring = mailRestoringAddress.value;
  if (mailRestoreOffers.value.length === 0) return null;
  return (
    <div class="orvu-mail-ob-group">
      <p class="orvu-mail-hint">From your orvu account</p>
      {mailRestoreOffers.value.map(({ address }) => (
        <div key={address} class="orvu-mail-ob-account">
          <span class="orvu-row-label">{address}</span>
          <TextButton
            label={restoring === address ? 'Restoring…' : 'Restore'}
            disabled={restoring !== null}
            onClick={() => void restore(address)}
          />
        </div>
      ))}
    </div>
  );
}
