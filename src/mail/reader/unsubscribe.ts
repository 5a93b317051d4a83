import { handleMailLink } from '../body/mailLinks';

/** Where a List-Unsubscribe header leads: an https address before a `mailto:` one. Plain http is not followed. */
export function unsubscribeTarget(header: string | undefined): string | undefined {
  const targets = Array.from(header?.matchAll(/<([^<>]*)>/g) ?? [], ([, target = '']) => target.trim());
  return targets.find((target) => /^https:\/\//i.test(target)) ?? targets.find((target) => /^mailto:/i.test(target));
}

/** Opens the page outside the app, or starts the mail. */
export function followUnsubscribe(target: string): void {
  handleMailLink(target);
}
