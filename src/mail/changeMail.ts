import type { MailStore } from '../bridge/mailStore';
import { toastIfFails } from '../shared/toast/toast';
import { requireMailStore, toastMailError } from './mailErrors';
import { bumpMail } from './mailState';

/** Changes the store and lets every screen read it again. False when it failed; `tell` is told why. */
export function changeMail(
  change: (store: MailStore) => void,
  tell: (failure: unknown) => void = toastMailError,
): boolean {
  const isChanged = toastIfFails(() => change(requireMailStore()), tell);
  bumpMail();
  return isChanged;
}
