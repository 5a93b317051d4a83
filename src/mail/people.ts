import { computed } from '@preact/signals';
import type { MailStore } from '../bridge/mailStore';
import type { MailAddress } from '../bridge/records/mail';
import { memoize } from '../shared/memoize';
import { nameOrFallback } from '../shared/text/personNames';
import { mailAccounts } from './mailState';

/** The user's own mail addresses, in lower case. */
export type OwnAddresses = ReadonlySet<string>;

export const ownAddresses = computed<OwnAddresses>(
  () => new Set(mailAccounts.value.map(({ address }) => address.toLowerCase())),
);

export function senderLabel({ name, addr }: MailAddress, me: OwnAddresses): string {
  return me.has(addr.toLowerCase()) ? 'me' : nameOrFallback(name, addr);
}

export function addressListText(addresses: readonly MailAddress[]): string {
  return addresses.map(({ name, addr }) => (name ? `${name} <${addr}>` : addr)).join(', ');
}

const mostNamesakes = 8;

/** The addresses among these whose names others have as well: the name alone could pass for somebody else. */
export function ambiguousAddresses(store: MailStore, people: readonly MailAddress[]): ReadonlySet<string> {
  const namesakesOf = memoize((name: string) => [...store.contacts(name, mostNamesakes), ...people]);
  const nameOf = ({ name = '' }: MailAddress) => name.trim().toLowerCase();
  const isAmbiguous = (person: MailAddress) => {
    const name = nameOf(person);
    const isOther = (other: MailAddress) =>
      nameOf(other) === name && other.addr.toLowerCase() !== person.addr.toLowerCase();
    return name !== '' && namesakesOf(name).some(isOther);
  };
  return new Set(people.filter(isAmbiguous).map(({ addr }) => addr));
}

/** One person by the whole name, several by their first names. */
export function participantsLabel(
  { participants }: { readonly participants: readonly MailAddress[] },
  me: OwnAddresses,
): string {
  const labels = participants.map((who) => senderLabel(who, me));
  return [...new Set(labels.length === 1 ? labels : labels.map((label) => label.split(/\s/, 1)[0]))].join(', ');
}
