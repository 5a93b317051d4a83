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

/** Takes something back, as a toast has offered. The toast that tells of a refusal offers it again, so the host says nothing over it. */
export function undoOperation(work: () => void): boolean {
  try {
    work();
    return true;
  } catch (error) {
    toastError(errorText(error));
    return false;
  }
}
