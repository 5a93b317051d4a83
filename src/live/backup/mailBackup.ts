import { type ReadonlySignal, signal } from '@preact/signals';
import { mailBackupStatus } from '../../bridge/services/backup';

export interface MailRestoreOffer {
  readonly address: string;
}

const offers = signal<readonly MailRestoreOffer[]>([]);
const status = signal<unknown>(null);

/** Mail accounts that are kept in the user's account and could be set up here again. */
export const mailRestoreOffers: ReadonlySignal<readonly MailRestoreOffer[]> = offers;

/** The host's record of how far mail is backed up; null until it was read. */
export const currentMailBackupStatus: ReadonlySignal<unknown> = status;

export function setMailRestoreOffers(next: readonly MailRestoreOffer[]): void {
  offers.value = next;
}

export async function refreshMailBackupStatus(): Promise<void> {
  status.value = await mailBackupStatus().catch(() => status.peek());
}
