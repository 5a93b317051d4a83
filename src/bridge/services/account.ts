import { isPlainObject } from '../../shared/recordRules';
import { requestHost } from '../hostRequest';
import type { Account, RemoteSpace, WebLink } from '../records/sharing';

/** The signed-in account, or null. */
export async function fetchAccount(): Promise<Account | null> {
  const account = await requestHost('host.accountMe');
  return isAccount(account) ? account : null;
}

/** An id makes an account; the rest is the host's word. */
function isAccount(value: unknown): value is Account {
  return isPlainObject(value) && typeof value.account_id === 'string';
}

/** Shared folders as the account service knows them. */
export async function spacesRemote(): Promise<readonly RemoteSpace[]> {
  const spaces = await requestHost('host.spacesRemote');
  return Array.isArray(spaces) ? spaces : [];
}

// Sharing keys, web links and moves of shared folders are handled on a computer. The phone answers by itself:

export async function fetchKeyState(): Promise<{ readonly state: string; readonly fingerprint?: string }> {
  return { state: 'none' };
}

export async function listWebLinks(): Promise<readonly WebLink[]> {
  return [];
}

export async function moveSharedFolder(..._move: unknown[]): Promise<never> {
  throw new Error("unsupported: Moving a shared folder isn't available on Android yet.");
}

export async function finishSharedFolderMove(_ticket: unknown, _state: unknown): Promise<void> {}
