import { computed, type ReadonlySignal, signal } from '@preact/signals';
import type { Account } from '../bridge/records/sharing';
import { fetchAccount } from '../bridge/services/account';

export type AccountStatus =
  { readonly status: 'unknown' | 'signed-out' } | { readonly status: 'signed-in'; readonly me: Account };

const accountStaleMs = 60 * 60 * 1000;

const status = signal<AccountStatus>({ status: 'unknown' });

/** Goes up with every stop, so that a load from before it is dropped. */
let accountGeneration = 0;
let loadedAt = 0;
let loadInFlight: Promise<void> | null = null;

/** "unknown" until the host has answered once. */
export const accountStatus: ReadonlySignal<AccountStatus> = status;

/** The signed-in account, or null. */
export const account = computed(() => (status.value.status === 'signed-in' ? status.value.me : null));

export const signedIn = computed(() => status.value.status === 'signed-in');

/** Asks the host who is signed in. Never fails: without an answer the status stays as it is. */
export async function loadAccount(): Promise<void> {
  const generation = accountGeneration;
  const me = await fetchAccount().catch(() => undefined);
  if (me === undefined || generation !== accountGeneration) return;
  loadedAt = Date.now();
  status.value = me ? { status: 'signed-in', me } : { status: 'signed-out' };
}

async function ensureAccountLoaded(): Promise<void> {
  if (status.peek().status === 'unknown') await loadAccount();
}

/** Loads the account unless the last load is younger than `maxAgeMs`; joins such a load that is under way. */
export function refreshAccountIfStale(maxAgeMs: number): Promise<void> {
  if (!loadInFlight && Date.now() - loadedAt < maxAgeMs) return Promise.resolve();
  loadInFlight ??= loadAccount().finally(() => {
    loadInFlight = null;
  });
  return loadInFlight;
}

/** Loads the account now, and again when the page gets the focus after an hour. Answers what stops that. */
export function startAccountStatus(): () => void {
  const onFocus = () => void refreshAccountIfStale(accountStaleMs);
  void ensureAccountLoaded();
  addEventListener('focus', onFocus);
  return () => {
    removeEventListener('focus', onFocus);
    accountGeneration++;
    loadedAt = 0;
    status.value = { status: 'unknown' };
  };
}
