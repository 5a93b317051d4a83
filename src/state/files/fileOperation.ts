import { errorText } from '../../bridge/hostErrors';
import { clearVaultError, reportVaultError } from '../../bridge/vaultTree';
import { toastError } from '../../shared/toast/toast';

/** Runs what a person asked to be done with files. A failure becomes the vault's error, and the answer null. */
export function fileOperation<T>(work: () => T): T | null {
  // First, so that the same failure is told a second time.
  clearVaultError();
  try {
    return work();
  } catch (error) {
    reportVaultError(error);
    return null;
  }
}

/** Takes something back, as a toast has offered. A refusal is told in a toast, too, which offers it again: the answer is false. */
export function undoOperation(work: () => void): boolean {
  try {
    work();
    return true;
  } catch (error) {
    toastError(errorText(error));
    return false;
  }
}
