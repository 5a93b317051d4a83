import { type ReadonlySignal, signal } from '@preact/signals';
import { firstCallOnly } from '../shared/firstCallOnly';
import { isPlainObject } from '../shared/recordRules';
import { base64ToBytes, bytesToBase64 } from './base64';
import { callHost } from './hostCall';
import { errorText } from './hostErrors';
import { requestHost } from './hostRequest';
import { methodProxy } from './methodProxy';
import { subscribeMailEvents } from './pushHubs';
import type { ArgumentsOf, Promised } from './records/contract';
import type { MailStoreCalls, MailStoreRequests } from './records/mailMethods';
import { currentVault } from './vaultSettings';

/**
 * The host's mail store. Methods that answer a promise may be outstanding together; all others block the page. An
 * account of null means all accounts.
 */
export interface MailStore
  extends Omit<MailStoreCalls, 'addDraftFile'>,
    Omit<Promised<StoreRequests>, 'attachment' | 'inlinePart'> {
  // The contract's methods with bytes in place of base64
  addDraftFile(key: string, path: null, bytes: Uint8Array, name: string): ReturnType<MailStoreCalls['addDraftFile']>;
  attachment(...args: ArgumentsOf<StoreRequests['attachment']>): Promise<Uint8Array<ArrayBuffer>>;
  inlinePart(...args: ArgumentsOf<StoreRequests['inlinePart']>): Promise<MailInlinePart>;
}

/** Sending is approved past the store, by `approveSend` of the mail service. */
type StoreRequests = Omit<MailStoreRequests, 'approveSend'>;

interface MailInlinePart {
  readonly mime: string;
  readonly bytes: Uint8Array<ArrayBuffer>;
}

const storeError = signal<string | null>(null);

/** Why the store could not be opened, or null. */
export const mailStoreError: ReadonlySignal<string | null> = storeError;

/** Undefined: not asked for yet. Null: the host has none, or could not open it. */
let store: MailStore | null | undefined;

const followMailEvents = firstCallOnly(() =>
  subscribeMailEvents((event) => {
    if (event.t === 'ready' && store === null) store = undefined;
  }),
);

/** The mail store, or null when there is none. Opened on first use, and again after the host says that it is ready. */
export function mailStore(): MailStore | null {
  followMailEvents();
  if (store === undefined) store = openStore();
  return store;
}

function openStore(): MailStore | null {
  if (!currentVault()) return null;
  try {
    const opened = callHost('host.mailStoreOpen');
    storeError.value = null;
    return opened ? methodProxy<MailStore>(mailMethod) : null;
  } catch (error) {
    storeError.value = errorText(error);
    return null;
  }
}

/** Methods that travel as requests. */
const asynchronousMethods: Readonly<Record<keyof StoreRequests, true>> = {
  searchThreads: true,
  searchMessages: true,
  body: true,
  attachment: true,
  inlinePart: true,
  threadMarkdown: true,
  renderDraft: true,
  storageBytes: true,
  rebuildSearch: true,
};

function mailMethod(name: string): (...args: unknown[]) => unknown {
  const sent = (args: readonly unknown[]): [string, unknown[]] => [
    name,
    args.map((argument) => (argument instanceof Uint8Array ? bytesToBase64(argument) : argument)),
  ];
  if (!Object.hasOwn(asynchronousMethods, name)) return (...args) => callHost('host.mail', sent(args));
  return async (...args) => withBytes(name, await requestHost('host.mail', sent(args)));
}

/** Files arrive as base64. */
function withBytes(method: string, answer: unknown): unknown {
  if (method === 'attachment' && typeof answer === 'string') return base64ToBytes(answer);
  if (method === 'inlinePart' && isPlainObject(answer)) {
    const { mime, bytes } = answer;
    return { mime, bytes: typeof bytes === 'string' ? base64ToBytes(bytes) : bytes };
  }
  return answer;
}
