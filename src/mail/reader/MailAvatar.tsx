/*
 * Draws a person's initials in a badge whose hue is computed from the address, not the name; it is
 * decoration, hidden from assistive technology.
 */
import type { MailAddress } from '../../bridge/records/mail';
import { mailInitials } from '../../shared/text/personNames';
import { mailAvatarHue } from '../../shared/text/textHues';

export function MailAvatar({ who, size }: { readonly who: MailAddress | undefined; readonly size: 'sm' | 'md' }) {
  return (
    <span
      class={`orvu-avatar orvu-mail-avatar mod-${size}`}
      data-orvu-accent=""
      style={{ '--orvu-accent-h': mailAvatarHue(who?.addr ?? '') }}
      aria-hidden="true"
    >
      {mailInitials(who)}
    </span>
  );
}
