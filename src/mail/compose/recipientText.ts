import type { MailAddress } from '../../bridge/records/mail';

export const recipientSeparator = /[,;\n]/;

/** "Name <address>" or a bare text, which needn't be an address. Null for a blank one. */
export function parseMailAddress(text: string): MailAddress | null {
  const trimmed = text.trim();
  if (trimmed === '') return null;
  const [, before, bracketed] = /^(.*)<([^<>]+)>$/s.exec(trimmed) ?? [];
  if (before === undefined || bracketed === undefined) return { addr: trimmed };
  const name = before.trim().replace(/^"|"$/g, '');
  const addr = bracketed.trim();
  return name.trim() === '' ? { addr } : { name, addr };
}

export function parseMailAddressList(text: string): MailAddress[] {
  return text.split(recipientSeparator).flatMap((piece) => parseMailAddress(piece) ?? []);
}

/** The addresses among `candidates` that neither `present` nor an earlier candidate has, in any letter case. */
export function newAddresses(present: readonly MailAddress[], candidates: readonly MailAddress[]): MailAddress[] {
  const known = new Set(present.map(({ addr }) => addr.toLowerCase()));
  return candidates.filter(({ addr }) => !known.has(addr.toLowerCase()) && known.add(addr.toLowerCase()));
}
