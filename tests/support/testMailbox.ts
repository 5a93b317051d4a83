import { host } from './pageHost';
import { mailboxPath } from '../../host/core/mail/mailboxFile';
import type { AnswerOf, ArgumentsOf } from '../../src/bridge/records/contract';
import type { MailEvent } from '../../src/bridge/records/mail';
import type { MailStoreCalls, MailStoreRequests } from '../../src/bridge/records/mailMethods';
import { smallMailbox } from './smallMailbox';

type StoreMethods = MailStoreCalls & MailStoreRequests;

let given = 0;

/**
 * Gives the host a fresh mailbox: the small one, with whatever `parts` replaces, such as `{ threads: […] }` or
 * `largeMailbox(250)`. Settles once the page was told.
 */
export function giveMailbox(parts: object = {}): Promise<void> {
  // Drafts and activity point at the conversations that they came with.
  const base = 'threads' in parts ? { ...smallMailbox, drafts: [], activity: [] } : smallMailbox;
  // The host tells versions of the file apart by size and time.
  host.files.write(mailboxPath, JSON.stringify({ ...base, ...parts }) + ' '.repeat(++given));
  return pushMailEvent({ t: 'changed', threads: null });
}

export function pushMailEvent(event: MailEvent): Promise<void> {
  return host.push('mailEvent', event);
}

/** Reads or changes the store past the page, as an agent would. The page is told in a moment, and `host.calls` doesn't list it. */
export function askMailStore<Name extends keyof StoreMethods>(
  method: Name,
  ...args: ArgumentsOf<StoreMethods[Name]>
): AnswerOf<StoreMethods[Name]> {
  const other = host.connectAnother(null, () => {});
  try {
    return other.call('host.mail', [method, JSON.parse(JSON.stringify(args))]) as AnswerOf<StoreMethods[Name]>;
  } finally {
    other.close();
  }
}

/** Answers one method of the store otherwise until `host.reset()`; all others are answered as ever. */
export function answerMailMethod(replaced: keyof StoreMethods, answer: () => unknown): void {
  host.answer('host.mail', (method: keyof StoreMethods, args: never) =>
    method === replaced ? answer() : askMailStore(method, ...(args as ArgumentsOf<StoreMethods[typeof method]>)),
  );
}

/** Lets one method of the store fail until `host.reset()`. */
export function failMailMethod(failing: keyof StoreMethods, message: string): void {
  answerMailMethod(failing, () => {
    throw new Error(message);
  });
}
