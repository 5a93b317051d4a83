import { composeTo, handleMailLink, mailtoAddress } from '../body/mailLinks';

/** Where a List-Unsubscribe header leads: an https address before a `mailto:` one. Plain http is not followed. */
export function unsubscribeTarget(header: string | undefined): string | undefined {
  const targets = Array.from(header?.matchAll(/<([^<>]*)>/g) ?? [], ([, target = '']) => target.trim());
  return targets.find((target) => /^https:\/\//i.test(target)) ?? targets.find((target) => /^mailto:/i.test(target));
}

/** Opens the page outside the app, or starts the mail, with the subject and the text by which the list knows its reader. */
export function followUnsubscribe(target: string): void {
  const address = /^mailto:/i.test(target) ? mailtoAddress(target) : '';
  if (address === '') {
    handleMailLink(target);
    return;
  }
  // Only "+" is a plus here, unlike in the query of a form.
  const query = new URLSearchParams((target.split('?')[1] ?? '').replaceAll('+', '%2B'));
  const fields = new Map(Array.from(query, ([name, value]) => [name.toLowerCase(), value]));
  composeTo(address, { subject: fields.get('subject') ?? '', bodyMd: fields.get('body') ?? '' });
}
