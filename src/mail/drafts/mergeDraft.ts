import type { MailAddress, MailDraftPatch } from '../../bridge/records/mail';
import { mergeText } from '../../shared/text/mergeText';

/** All of a draft that its form edits. */
export type DraftCopy = Required<MailDraftPatch>;

/** Whoever was added on either side is there, whoever was removed is not. */
function mergeRecipients(
  base: readonly MailAddress[],
  mine: readonly MailAddress[],
  theirs: readonly MailAddress[],
): readonly MailAddress[] {
  const isIn = (list: readonly MailAddress[]) => (one: MailAddress) => list.some(({ addr }) => addr === one.addr);
  const [known, own, other] = [base, mine, theirs].map(isIn);
  return [
    ...mine.filter((one) => !known?.(one) || other?.(one)),
    ...theirs.filter((one) => !known?.(one) && !own?.(one)),
  ];
}

/**
 * My draft with what others have changed in `base` since. Where both sides rewrote the same words of the text, mine stays,
 * and it `isTorn`.
 */
export function mergeDraft(
  base: DraftCopy,
  mine: DraftCopy,
  theirs: DraftCopy,
): { readonly copy: DraftCopy; readonly isTorn: boolean } {
  const bodyMd = mergeText(base.bodyMd, mine.bodyMd, theirs.bodyMd);
  const own = <Name extends 'account' | 'subject' | 'includeQuote'>(name: Name): DraftCopy[Name] =>
    mine[name] === base[name] ? theirs[name] : mine[name];
  const recipients = (name: 'to' | 'cc' | 'bcc') => mergeRecipients(base[name], mine[name], theirs[name]);
  const copy = {
    account: own('account'),
    to: recipients('to'),
    cc: recipients('cc'),
    bcc: recipients('bcc'),
    subject: own('subject'),
    bodyMd: bodyMd ?? mine.bodyMd,
    includeQuote: own('includeQuote'),
  };
  return { copy, isTorn: bodyMd === null };
}
