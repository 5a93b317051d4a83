import { batch } from '@preact/signals';
import { errorText } from '../../bridge/hostErrors';
import { fetchKeyState } from '../../bridge/services/account';
import { localSpaces } from './localSpaces';
import { keyState, sharingError, sharingUnavailable, spaces } from './sharedFolders';

let sharingRefreshInFlight: Promise<void> | null = null;

async function readSharing(): Promise<void> {
  const [key, local] = await Promise.all([fetchKeyState(), localSpaces()]);
  batch(() => {
    keyState.value = key;
    spaces.value = local;
    sharingError.value = null;
    sharingUnavailable.value = false;
  });
}

function recordFailure(error: unknown): void {
  const isUnavailable = /^(sharing_unavailable|http_404)/.test(errorText(error));
  if (isUnavailable) sharingUnavailable.value = true;
  sharingError.value = isUnavailable ? null : errorText(error);
}

/** Reads the vault's shared folders again; joins a refresh that is under way. Never fails: see `sharingError`. */
export function refreshSharing(): Promise<void> {
  sharingRefreshInFlight ??= readSharing()
    .catch(recordFailure)
    .finally(() => {
      sharingRefreshInFlight = null;
    });
  return sharingRefreshInFlight;
}
