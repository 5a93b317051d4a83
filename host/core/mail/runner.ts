/** Stands in for the process that would fetch and send. It reaches no server. */

import type { ImapConfig, MailAccount, MailControlMessage } from '../../../src/bridge/records/mail';
import { schedule } from '../schedule';
import type { MailStore } from './MailStore';

/** Long enough to be seen. */
const syncMs = 500;

function tellState(store: MailStore, ids: readonly string[], state: 'syncing' | 'idle'): void {
  for (const id of ids) store.patchAccount(id, state === 'idle' ? { state, lastSync: Date.now() } : { state });
  const accounts = ids.map((id) => ({ id, state, done: 0, total: 0, last_sync: store.account(id).lastSync }));
  store.tell({ t: 'status', accounts });
}

function sync(store: MailStore, account: string | null): void {
  const ids = [...store.accounts.keys()].filter((id) => id === (account ?? id));
  tellState(store, ids, 'syncing');
  schedule(syncMs, () => {
    for (const arrival of store.arrivals.splice(0)) {
      if (ids.includes(arrival.account)) arrival.deliver();
      else store.arrivals.push(arrival);
    }
    tellState(store, ids, 'idle');
    store.tell({ t: 'changed', threads: null });
  });
}

/** "changed" follows in every case: the page waits for it. */
function fetchBody(store: MailStore, key: string): void {
  const message = store.messages.get(key);
  if (message) message.bodyState = 'ready';
  store.tell({ t: 'changed', threads: message ? [message.thread.key] : null });
}

function guessedServers(address: string): ImapConfig | null {
  const domain = /@([^@\s]+)$/.exec(address.trim())?.[1];
  if (!domain) return null;
  return {
    imap: { host: `imap.${domain}`, port: 993, security: 'tls' },
    smtp: { host: `smtp.${domain}`, port: 465, security: 'tls' },
    username: address.trim(),
  };
}

/** Only the demo has accounts to give, and only under ".example". An address that is there already is signed in again. */
export function addDemoAccount(store: MailStore, address: string, displayName: string): MailAccount | null {
  const label = /@([^.@\s]+)\S*\.example$/i.exec(address)?.[1];
  if (!store.fillNewAccount || !label) return null;
  const known = [...store.accounts.values()].find((account) => account.address.toLowerCase() === address.toLowerCase());
  if (known) return known;
  const account = store.addAccount({ label, address, displayName, hue: (200 + store.accounts.size * 70) % 360 });
  store.fillNewAccount(account);
  return account;
}

/** Takes a message of the page. What comes of it is told as events. A password is never read. */
export function takeControlMessage(store: MailStore, message: MailControlMessage): void {
  switch (message.t) {
    case 'sync-now':
      sync(store, message.account);
      break;
    case 'fetch-body':
      fetchBody(store, message.message);
      break;
    case 'auth-start':
      store.tell({
        t: 'auth-error',
        req: message.req,
        code: 'mail_provider_unconfigured',
        message: "The preview can't sign in to this provider.",
      });
      break;
    case 'imap-discover':
      store.tell({ t: 'imap-discovered', req: message.req, config: guessedServers(message.address) });
      break;
    case 'imap-add': {
      const { req, address, display_name } = message;
      const account = addDemoAccount(store, address.trim(), display_name);
      if (account) store.tell({ t: 'auth-done', req, account: { id: account.id } });
      else store.tell({ t: 'auth-error', req, code: 'mail_offline', message: 'The preview reaches no mail server.' });
      break;
    }
  }
}
