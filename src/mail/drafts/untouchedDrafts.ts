import type { MailStore } from '../../bridge/mailStore';
import type { MailDraft } from '../../bridge/records/mail';
import { withMailStore } from '../mailErrors';
import { bumpMail } from '../mailState';
import { isAttachingTo } from './draftFiles';
import { isDraftOpen, savingMailDrafts } from './draftSaving';

/** What the app itself put into drafts of this session, by their keys. */
const given = new Map<string, string>();

function contentOf({ to, cc, bcc, subject, bodyMd, attachments }: MailDraft): string {
  return JSON.stringify([to, cc, bcc, subject, bodyMd, attachments.map(({ filename }) => filename)]);
}

const nothing = JSON.stringify([[], [], [], '', '', []]);

/** Called for a draft that was just made. */
export function rememberUntouched(store: MailStore, key: string): void {
  const draft = store.draft(key);
  if (draft) given.set(key, contentOf(draft));
}

/** Keeps a draft although nobody has written in it yet. */
export function keepDraft(key: string): void {
  given.delete(key);
}

/** Whether a draft is the user's, still being written, and holds nothing that a person put there. */
function isUntouched(store: MailStore, key: string): boolean {
  const draft = store.draft(key);
  if (draft?.origin !== 'user' || isAttachingTo(key) || savingMailDrafts.peek().has(key)) return false;
  if (!store.drafts(['editing'], null).some((entry) => entry.key === key)) return false;
  const content = contentOf(draft);
  return content === nothing || content === given.get(key);
}

/** Called when the form of a draft has closed: an untouched one leaves nothing behind. Not while another form shows it. */
export function dropUntouchedDraft(key: string): void {
  if (isDraftOpen(key)) return;
  withMailStore(undefined, (store) => {
    if (!isUntouched(store, key)) return;
    store.discardDraft(key);
    given.delete(key);
    bumpMail();
  });
}
