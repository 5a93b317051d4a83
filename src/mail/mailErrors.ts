import { errorText, withoutKinds } from '../bridge/hostErrors';
import { type MailStore, mailStore } from '../bridge/mailStore';
import type { MailAnswer } from '../bridge/records/mail';
import { toastError } from '../shared/toast/toast';

export interface MailError {
  /** With its prefix, like "mail_store_too_new". Null for a failure that names none. */
  readonly code: string | null;
  readonly message: string;
}

const mailErrorPattern = /^(mail_[a-z_]+): (.*)$/s;

export const mailStoreTooNewCode = 'mail_store_too_new';
export const mailStoreTooNewMessage =
  'Email in this vault was last opened by a newer version of orvu. Your notes are unaffected; update orvu to read and send mail here.';

export function parseMailError(failure: unknown): MailError {
  const text = errorText(failure);
  const [, code = null, message = text] = mailErrorPattern.exec(text) ?? [];
  return { code, message: withoutKinds(message) };
}

/** Tells the user of a failed action. `attempt` says what was tried, like "Couldn't archive". */
export function toastMailError(failure: unknown, attempt?: string): void {
  const { message } = parseMailError(failure);
  toastError(attempt ? `${attempt}: ${message}` : message);
}

/**
 * Reads from the store; the fallback when there is none. Every read while drawing goes through here. A read that fails
 * answers `last`, so that what somebody reads or writes stays on the screen while the host is away.
 */
export function withMailStore<T>(fallback: T, read: (store: MailStore) => T, last = fallback): T {
  const store = mailStore();
  try {
    return store ? read(store) : fallback;
  } catch {
    return last;
  }
}

/** A request that is rejected counts as one that was refused. */
export function answerOrRefusal(request: Promise<MailAnswer>): Promise<MailAnswer> {
  return request.catch((failure: unknown) => ({ ok: false, error: parseMailError(failure).message }));
}

/** The mail store, for actions that can't do without one: throws when there is none. */
export function requireMailStore(): MailStore {
  const store = mailStore();
  if (!store) throw new Error('This vault has no email accounts yet.');
  return store;
}
