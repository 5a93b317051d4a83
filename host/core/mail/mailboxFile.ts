/**
 * The file that fills the store. Addresses are written "Name <address>". Times follow today: "25m" and "3h" lie that far
 * back, "2d 09:14" is a time on the day before yesterday, and with "+" before it one that lies ahead.
 */

import type { MailAddress } from '../../../src/bridge/records/mail';
import {
  choice,
  field,
  flag,
  hue,
  isText,
  type Reader,
  readItems,
  record,
  text,
  texts,
} from '../../../src/shared/recordRules';

export const mailboxPath = '.orvu/demo-mail.json';

function addressOf(written: string): MailAddress {
  const [, name, addr] = /^(.*?)\s*<([^<>]*)>$/.exec(written) ?? [];
  return name && addr ? { name, addr } : { addr: addr ?? written };
}

/** What a written time stands for; one that can't be read is now. */
export function timeOf(written: string, now: number): number {
  const [, ahead, amount, unit, hours = '12', minutes = '0'] =
    /^(\+?)(\d+)([mhd])(?: (\d+):(\d+))?$/.exec(written) ?? [];
  const steps = Number(amount ?? 0) * (ahead ? 1 : -1);
  if (unit !== 'd') return now + steps * (unit === 'h' ? 3_600_000 : 60_000);
  const day = new Date(now);
  return new Date(day.getFullYear(), day.getMonth(), day.getDate() + steps, Number(hours), Number(minutes)).getTime();
}

const words = field(text, '');
const names = field(texts, []);
const isSet = field(flag, false);
const optional: Reader<string | undefined> = (stored) => (isText(stored) ? stored : undefined);
const addresses: Reader<MailAddress[]> = (stored) => names(stored).map(addressOf);
const listOf =
  <T>(read: Reader<T>): Reader<T[]> =>
  (stored) =>
    readItems(stored, read);

/** Its bytes are those of a `file` of the vault, else its `text`. */
const readPart = record({ name: words, file: optional, text: words, inline: isSet });

const readMessage = record({
  /** Absent: the account's own, in Sent. */
  from: (stored) => (isText(stored) ? addressOf(stored) : undefined),
  /** Absent: the account. */
  to: addresses,
  cc: addresses,
  when: words,
  text: words,
  html: optional,
  files: listOf(readPart),
  unread: isSet,
  starred: isSet,
  body: field(choice('ready', 'none', 'failed'), 'ready'),
  listUnsubscribe: optional,
});

const readThread = record({
  /** "t_…". The messages of "t_a" are "m_a_1", "m_a_2" and so on. */
  key: optional,
  /** Absent, here and below: the first account. */
  account: optional,
  subject: words,
  /** Paths of mailboxes. Those that the account lacks are made. */
  folder: field(text, 'Inbox'),
  labels: names,
  snoozed: optional,
  messages: listOf(readMessage),
});

const readDraft = record({
  key: optional,
  account: optional,
  /** The key of a message. */
  replyTo: optional,
  to: addresses,
  subject: optional,
  text: words,
  files: listOf(readPart),
  when: words,
  origin: field(text, 'user'),
  /** "asked": its agent waits for approval. */
  state: field(choice('editing', 'asked', 'queued', 'missed', 'failed', 'unknown'), 'editing'),
  sendAt: words,
  error: optional,
});

/** One that is "done" is carried out on its target while the store is filled, so that it can be undone. */
const readActivity = record({
  actor: words,
  when: words,
  verb: field(choice('archive', 'trash', 'read', 'star', 'send'), 'read'),
  target: optional,
  summary: optional,
  result: field(choice('done', 'sent', 'failed', 'refused', 'denied'), 'done'),
});

const readAccount = record({
  id: words,
  label: words,
  address: words,
  displayName: words,
  hue: field(hue, 200),
  canSend: field(flag, true),
  signatureMd: words,
});

export const readMailboxFile = record({
  /** 1. A higher one was written by a newer version. */
  v: (stored) => Number(stored ?? 0),
  accounts: listOf(readAccount),
  threads: listOf(readThread),
  drafts: listOf(readDraft),
  activity: listOf(readActivity),
  trusted: names,
  policy: (stored) => (stored === undefined ? null : JSON.stringify(stored)),
  /** What the first sync brings. */
  arrivals: listOf(readThread),
  /** What an account holds that is added in the preview. */
  newAccountThreads: listOf(readThread),
  restorableAddress: optional,
});

export type MailboxFile = ReturnType<typeof readMailboxFile>;
export type WrittenThread = ReturnType<typeof readThread>;
export type WrittenDraft = ReturnType<typeof readDraft>;
export type WrittenPart = ReturnType<typeof readPart>;
export type WrittenActivity = ReturnType<typeof readActivity>;
