import { computed } from '@preact/signals';
import type { MailAddress } from '../bridge/records/mail';
import { nameOrFallback } from '../shared/text/personNames';
import { mailAccounts } from './mailState';

/** In lower case. */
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

/** One person by the whole name, several by their first names. */
export function participantsLabel(
  { participants }: { readonly participants: readonly MailAddress[] },
  me: OwnAddresses,
): string {
  const labels = participants.map((who) => senderLabel(who, me));
  return [...new Set(labels.length === 1 ? labels : labels.map((label) => label.split(/\s/, 1)[0]))].join(', ');
}
