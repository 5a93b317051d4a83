import { mailStore } from '../../bridge/mailStore';
import { toastMailError } from '../mailErrors';
import { bumpMail } from '../mailState';

/** From now on, mails from this address are shown with their remote pictures. */
export function trustSender(address: string): void {
  try {
    mailStore()?.trustSender(address);
    bumpMail();
  } catch (failure) {
    toastMailError(failure);
  }
}
