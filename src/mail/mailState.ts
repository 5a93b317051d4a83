import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { type MailStore, mailStore } from '../bridge/mailStore';
import { subscribeMailEvents } from '../bridge/pushHubs';
import type {
  MailAccount,
  MailAccountStatus,
  MailArchiveState,
  MailEvent,
  MailRunnerState,
} from '../bridge/records/mail';
import { mailArchiveStates as requestArchiveStates } from '../bridge/services/mail';
import { workspaceState } from '../state/workspaceState';
import { withMailStore } from './mailErrors';

const revision = signal(0);
const statuses = signal<ReadonlyMap<string, MailAccountStatus>>(new Map());
const archiveStates = signal<ReadonlyMap<string, MailArchiveState>>(new Map());
const mailEventListeners = new Set<(event: MailEvent) => void>();

/** Goes up whenever the store may have changed. Nothing read from the store is kept beyond it. */
export const mailRevision: ReadonlySignal<number> = revision;

export function bumpMail(): void {
  revision.value = revision.peek() + 1;
}

/** A value of the store, read again for each revision. */
export function readEachRevision<T>(fallback: T, read: (store: MailStore) => T): ReadonlySignal<T> {
  let last = fallback;
  return computed(() => {
    void revision.value;
    last = withMailStore(fallback, read, last);
    return last;
  });
}

export const mailAccounts = readEachRevision<readonly MailAccount[]>([], (store) => store.accounts());
export const mailApprovalsPending = readEachRevision(0, (store) => store.counts(null).approvalsPending);

/** The last status of each account, by its id. */
export const mailAccountStatus: ReadonlySignal<ReadonlyMap<string, MailAccountStatus>> = statuses;
export const mailArchiveStates: ReadonlySignal<ReadonlyMap<string, MailArchiveState>> = archiveStates;

/** The account that new mails go out from, if it can send. */
export const mailDefaultAccount = signal<string | null>(null);

/** The sign-in page that the runner opened last. Whoever starts a sign-in clears it. */
export const mailAuthUrl = signal<string | null>(null);

/** Why the runner can't run here. Only its supervisor writes this and `mailLockHolder`. */
export const mailRunnerIssue = signal<'no-keyring' | 'no-binary' | null>(null);
export const mailLockHolder = signal<NonNullable<MailRunnerState['holder']> | null>(null);

export function mailAccountById(id: string | null | undefined): MailAccount | undefined {
  return mailAccounts.value.find((account) => account.id === id);
}

async function loadMailArchiveStates(): Promise<void> {
  archiveStates.value = new Map(Object.entries(await requestArchiveStates()));
}

/** Listeners hear of an event after the state here has followed it. Answers the function that removes one. */
export function onMailEvent(listener: (event: MailEvent) => void): () => void {
  mailEventListeners.add(listener);
  return () => void mailEventListeners.delete(listener);
}

const changingEvents: readonly MailEvent['t'][] = [
  'ready',
  'changed',
  'op',
  'sent',
  'send-failed',
  'approval',
  'auth-done',
];

function handleMailEvent(event: MailEvent): void {
  if (changingEvents.includes(event.t)) bumpMail();
  if (event.t === 'ready') loadMailArchiveStates().catch(() => {});
  else if (event.t === 'status') storeStatuses(event.accounts);
  else if (event.t === 'auth-open') mailAuthUrl.value = event.url;
  else if (event.t === 'archive') {
    const { account, state, objects, pending } = event;
    archiveStates.value = new Map(archiveStates.peek()).set(account, { state, objects, pending });
  }
  for (const listener of [...mailEventListeners]) listener(event);
}

/** Progress alone makes no screen read the store again. */
function storeStatuses(accounts: readonly MailAccountStatus[]): void {
  const old = statuses.peek();
  statuses.value = new Map([...old, ...accounts.map((status) => [status.id, status] as const)]);
  if (accounts.some(({ id, state }) => old.get(id)?.state !== state)) bumpMail();
}

export function startMailState(): void {
  mailDefaultAccount.value = workspaceState().mailAccount;
  // The store must hear "ready" before we do: one that failed is then opened again for the revision that follows.
  mailStore();
  subscribeMailEvents(handleMailEvent);
}
