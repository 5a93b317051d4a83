import type { MailStore } from '../bridge/mailStore';
import { requireMailStore, toastMailError } from './mailErrors';
import { bumpMail } from './mailState';

/** Changes the store and lets every screen read it again. False after a toast that says why it failed. */
export function changeMail(change: (store: MailStore) => void): boolean {
  try {
    change(requireMailStore());
    return true;
  } catch (failure) {
    toastMailError(failure);
    return false;
  } finally {
    bumpMail();
  }
}
