/*
 * Answers the page's mail requests from stores in memory. Each request that needs mail first asks
 * `currentStore`, which reads the mailbox file's present content and picks the store by where its
 * events go, filling it on first use. "host.mail" then passes a method name and its arguments on
 * to the store's methods, while control messages go to the runner. The stores hang on the content
 * that was read, so new content starts with none.
 */
import type { HostRequests } from '../../../src/bridge/records/contract';
import type { MailCalls, MailRequests } from '../../../src/bridge/records/mailMethods';
import type { Answers, MethodTable, TypedPush } from '../host';
import type { HostContext } from '../hostContext';
import { NotePage } from '../render/NotePage';
import { settingsFile } from '../settingsFile';
import { fillStore, prepareFirstSteps } from './fillStore';
import { MailStore } from './MailStore';
import { mailboxPath, readMailboxFile } from './mailboxFile';
import { mailFailure } from './mailFailure';
import { drawnPicture } from './messageBody';
import { addDemoAccount, takeControlMessage } from './runner';
import { storeMethods } from './storeMethods';

type RestoreRequests = Pick<HostRequests, 'host.mailBackupSync' | 'host.mailBackupRestoreOffer'>;

/**
 * Mail without a network: a store in memory, filled from the vault's mailbox file and anew when that changes. Without
 * the file it has no account. A page that asks for the first steps has an empty store of its own.
 */
export function mailMethods({ vault, index, push, caller }: HostContext): MethodTable {
  const render = (markdown: string) => new NotePage(vault, index).text(markdown, '') ?? '';
  const opened = settingsFile(vault, mailboxPath, (stored) => ({
    file: readMailboxFile(stored),
    /** By whom their events go to: all pages, or the one that is new. */
    stores: new WeakMap<TypedPush, MailStore>(),
  }));

  function currentStore(): MailStore {
    const { file, stores } = opened();
    if (file.v > 1) throw mailFailure('store_too_new', 'A newer version wrote this mail store.');
    const page = caller();
    const isNew = page.notSetUp.includes('mail');
    // The push function is also the key of the store: pages that are set up share one `push` and
    // so one store, while a page in its first steps has its own.
    const tell = isNew ? page.push : push;
    let store = stores.get(tell);
    if (!store) {
      store = new MailStore((event) => {
        // Timers of a store can outlast the file it was filled from. Its events are dropped once
        // other content has been read, or pages would hear of mail they can no longer look up.
        if (opened().stores === stores) tell('mailEvent', event);
      });
      (isNew ? prepareFirstSteps : fillStore)({ store, vault, render }, file);
      // The store is kept only after it has been filled, so if filling throws, the next call
      // starts afresh.
      stores.set(tell, store);
    }
    return store;
  }

  function restorableAddresses(): string[] {
    const { person, notSetUp } = caller();
    if (!person || !notSetUp.includes('mail')) return [];
    const { restorableAddress: offered, accounts } = currentStore();
    // An address is offered until an account bears it, so a finished restore takes back its own
    // offer.
    return offered && ![...accounts.values()].some(({ address }) => address === offered) ? [offered] : [];
  }

  return {
    'host.mailStoreOpen': () => Boolean(currentStore()),
    'host.mail'(method, args) {
      const methods = storeMethods(currentStore(), render);
      // Only the table's own names count. An inherited one such as "toString" would otherwise be
      // found and called.
      if (!Object.hasOwn(methods, method)) throw mailFailure('unsupported', `This mail store has no ${method}.`);
      return Reflect.apply(
        Reflect.get(methods, method),
        undefined,
        args.map((value) => value ?? undefined),
      );
    },
    'host.mailRunnerStart'() {
      caller().push('mailEvent', { t: 'ready', kind: 'app' });
      return { state: 'running' };
    },
    'host.mailControl'(message) {
      takeControlMessage(currentStore(), message);
      return { ok: true };
    },
    'host.mailImages': (urls) => urls.map((url) => (/^https?:/i.test(url) ? drawnPicture(url) : null)),
    'host.mailArchiveStates': () => ({}),
    'host.mailBackupSync': () => ({ offers: restorableAddresses().map((address) => ({ address })) }),
    'host.mailBackupRestoreOffer'(address) {
      // The order matters: the account is added only if the address was on offer, and the same
      // answer is given when adding it fails.
      if (!restorableAddresses().includes(address) || !addDemoAccount(currentStore(), address, ''))
        return { ok: false, error: `There is no backup of ${address}.` };
      caller().push('backupRestored', { mail: 1 });
      return { ok: true };
    },
  } satisfies Answers<MailCalls, MailRequests & RestoreRequests>;
}
