import type { MailAddress } from '../../../src/bridge/records/mail';
import { searchKey } from '../../../src/shared/text/searchKey';
import type { MailStore } from './MailStore';

interface Contact {
  address: MailAddress;
  /** Name and address in lower case, each behind a blank. */
  words: string;
  weight: number;
}

/** Writing to somebody says more than hearing from them. */
const weightOfWriting = 5;
const cache = new WeakMap<MailStore, { readonly messageCount: number; readonly contacts: readonly Contact[] }>();

function countContacts(store: MailStore): Contact[] {
  const contacts = new Map<string, Contact>();
  for (const { folder, from, to, cc } of store.messages.all()) {
    if (folder.role === 'spam') continue;
    for (const address of from ? [from, ...to, ...cc] : [...to, ...cc]) {
      const addr = address.addr.toLowerCase();
      const contact = contacts.get(addr) ?? { address, words: ` ${addr}`, weight: 0 };
      if (address.name && (contact.weight === 0 || !contact.address.name))
        Object.assign(contact, { address, words: ` ${searchKey(address.name)} ${addr}` });
      contact.weight += folder.role === 'sent' ? weightOfWriting : 1;
      contacts.set(addr, contact);
    }
  }
  for (const { address } of store.accounts.values()) {
    const own = contacts.get(address.toLowerCase());
    if (own) own.weight = 0;
  }
  return [...contacts.values()].sort((a, b) => b.weight - a.weight);
}

/** People whose name or address holds the text: first those where a word begins with it, then by how well one knows them. */
export function findContacts(store: MailStore, typed: string, limit: number): MailAddress[] {
  const messageCount = store.messages.all().length;
  let known = cache.get(store);
  if (known?.messageCount !== messageCount) known = { messageCount, contacts: countContacts(store) };
  cache.set(store, known);
  const text = searchKey(typed.trim());
  const matches = known.contacts.filter(({ words }) => words.includes(text));
  const best = new Set([
    ...matches.filter(({ words }) => words.includes(` ${text}`)).slice(0, limit),
    ...matches.slice(0, limit),
  ]);
  return [...best].slice(0, limit).map(({ address }) => address);
}
