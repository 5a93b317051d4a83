/*
 * Fills the sharing signals from the vault's file and the account, and decides when to do so
 * again: at the start, on sign-in, on focus, on a timer and when the desktop reports a change. All
 * of these go through `refreshSharing`, which runs one read at a time and turns a failure into
 * signals.
 */
import { batch } from '@preact/signals';
import { subscribeSharingChanges } from '../../bridge/desktop/desktopOnly';
import { errorText } from '../../bridge/hostErrors';
import { fetchKeyState, spacesRemote } from '../../bridge/services/account';
import { stopAll } from '../../shared/stopAll';
import { signedIn } from '../account';
import { localSpaces } from './localSpaces';
import { keyState, remoteSpaces, sharingError, sharingUnavailable, spaces } from './sharedFolders';

const sharingPollMs = 60_000;

let sharingRefreshInFlight: Promise<void> | null = null;

async function readSharing(): Promise<void> {
  const [key, local] = await Promise.all([fetchKeyState(), localSpaces()]);
  // Written together, so no subscriber sees the new key state beside the old folders. They're also
  // in place before the account is asked, and stay if that request fails.
  batch(() => {
    keyState.value = key;
    spaces.value = local;
  });
  if (signedIn.peek()) remoteSpaces.value = await spacesRemote();
  batch(() => {
    sharingError.value = null;
    sharingUnavailable.value = false;
  });
}

function recordFailure(error: unknown): void {
  // A service without sharing is a state and not an error, so it sets the flag and leaves the
  // error text empty.
  const isUnavailable = /^(sharing_unavailable|http_404)/.test(errorText(error));
  if (isUnavailable) sharingUnavailable.value = true;
  sharingError.value = isUnavailable ? null : errorText(error);
}

/** Reads the shared folders of vault and account again; joins a refresh that is under way. Never fails: see `sharingError`. */
export function refreshSharing(): Promise<void> {
  // The failure is handled before the promise is shared, so those who join get no rejection
  // either. Clearing it at the end lets the next call read anew.
  sharingRefreshInFlight ??= readSharing()
    .catch(recordFailure)
    .finally(() => {
      sharingRefreshInFlight = null;
    });
  return sharingRefreshInFlight;
}

/** Keeps the shared folders fresh, and tells `listener` of changes made elsewhere. Answers what stops that. */
export function startSharingWatch(listener: (change: unknown) => void = () => {}): () => void {
  const refresh = () => void refreshSharing();
  const refreshIf = (isSignedIn: boolean) => {
    if (isSignedIn) refresh();
  };
  refresh();
  const poll = setInterval(() => refreshIf(signedIn.peek()), sharingPollMs);
  addEventListener('focus', refresh);
  return stopAll([
    signedIn.subscribe(refreshIf),
    () => clearInterval(poll),
    () => removeEventListener('focus', refresh),
    subscribeSharingChanges((change: unknown) => {
      refresh();
      listener(change);
    }),
  ]);
}
