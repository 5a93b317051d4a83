import { clearVaultError, reportVaultError } from '../../bridge/vaultTree';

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
