/*
 * Shows one message of a conversation, either as a single line with its snippet or in full with
 * recipients, reply buttons, menu, body and attachments. Whether it is expanded is decided by the
 * parent through `expanded` and `onToggle`; the card itself holds only whether the recipients are
 * unfolded. Replies go up through `onReply`, while the menu entries act directly on the mail store
 * or the clipboard.
 */
import { useState } from 'preact/hooks';
import type { MailAddress, MailMessage } from '../../bridge/records/mail';
import { copyToClipboard } from '../../shared/copyToClipboard';
import { Icon } from '../../shared/icons/Icon';
import { type MenuEntry, openMenu } from '../../shared/menu/menuState';
import { mailInitials } from '../../shared/text/personNames';
import { mailAvatarHue } from '../../shared/text/textHues';
import { MailBody } from '../body/MailBody';
import { changeMail } from '../changeMail';
import type { ReplyMode } from '../drafts/createMailDraft';
import { formatMailDate, formatMailFullDate } from '../mailDates';
import { applyMailOp } from '../operations/applyMailOp';
import { addressListText, type OwnAddresses, senderLabel } from '../people';
import { MailIconButton } from '../views/MailIconButton';
import { AttachmentTiles } from './AttachmentTiles';
import { replyModes } from './readerActions';

/**
 * Works without a sender too, so such a message keeps the same layout. It is hidden from assistive
 * technology because both forms of the card write the sender beside it.
 */
function MailAvatar({ who, size }: { readonly who: MailAddress | undefined; readonly size: 'sm' | 'md' }) {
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

interface MessageCardProps {
  readonly message: MailMessage;
  /** The keys of this message and of all later ones. */
  readonly fromHere: readonly string[];
  /**
   * The card calls `onToggle` in both states, and changes only when the parent passes a new value.
   */
  readonly expanded: boolean;
  readonly onToggle: () => void;
  readonly onReply: (mode: ReplyMode) => void;
  readonly me: OwnAddresses;
}

/**
 * `fromHere` reaches to the end of the conversation: opened on the third of five messages, the
 * first entry marks the third, fourth and fifth as unread.
 */
function messageMenu({ from }: MailMessage, fromHere: readonly string[]): readonly MenuEntry[] {
  // The fallback is never acted on, since both entries that use the address are disabled without a
  // sender.
  const address = from?.addr ?? '';
  return [
    { label: 'Mark unread from here', icon: 'mail', run: () => applyMailOp('unread', fromHere) },
    {
      label: 'Always load images from this sender',
      icon: 'image',
      disabled: !from,
      run: () => changeMail((store) => store.trustSender(address)),
    },
    { label: 'Copy address', icon: 'copy', disabled: !from, run: () => void copyToClipboard(address) },
  ];
}

/**
 * Folded, it names the people of To and Cc in short, with the user as “me”. Unfolded, it gives
 * full addresses by field and adds Bcc, which the short form leaves out.
 */
function Recipients({ message: { to, cc, bcc }, me }: Pick<MessageCardProps, 'message' | 'me'>) {
  const [isOpen, setOpen] = useState(false);
  // Fields without people get no line: a message with two people in To and nobody in Cc or Bcc
  // unfolds to the To line alone. The order is that of the object literal.
  const lines = Object.entries({ To: to, Cc: cc, Bcc: bcc }).filter(([, people]) => people.length > 0);
  return (
    <button type="button" class="orvu-mail-to" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
      <span class="orvu-mail-to-text">
        {isOpen
          ? lines.map(([field, people]) => `${field}: ${addressListText(people)}`).join('\n')
          : `to ${[...to, ...cc].map((who) => senderLabel(who, me)).join(', ')}`}
      </span>
      <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={14} />
    </button>
  );
}

/** One message of a conversation: a line, or all of it. */
export function MessageCard({ message, fromHere, expanded, onToggle, onReply, me }: MessageCardProps) {
  const { from } = message;
  // Can be “me”, a name or the address itself. The expanded head therefore compares it with the
  // address, so that a sender without a name is not written twice.
  const sender = from ? senderLabel(from, me) : '(unknown sender)';
  // Serves as the tooltip of the short date and as part of the expanded card's accessible name.
  const fullDate = formatMailFullDate(message.date);
  const date = (
    <time class="orvu-mail-date" title={fullDate}>
      {formatMailDate(message.date)}
    </time>
  );
  // Returning here keeps body, recipients and attachments from being rendered for a collapsed
  // message. Collapsing also unmounts `Recipients`, so it is folded again when the card is next
  // expanded.
  if (!expanded) {
    return (
      <button type="button" class="orvu-mail-msg mod-collapsed" aria-expanded={false} onClick={onToggle}>
        <MailAvatar who={from} size="sm" />
        <bdi class="orvu-mail-from">{sender}</bdi>
        <bdi class="orvu-mail-snippet">{message.snippet}</bdi>
        {date}
      </button>
    );
  }
  // Only the sender collapses the card again. The whole card cannot be one button as in the
  // collapsed form, because it contains buttons of its own.
  return (
    <article class="orvu-mail-msg mod-expanded" aria-label={`${sender}, ${fullDate}`}>
      <div class="orvu-mail-msg-head">
        <MailAvatar who={from} size="md" />
        <button type="button" class="orvu-mail-sender" aria-expanded={true} onClick={onToggle}>
          <bdi class="orvu-mail-from">{sender}</bdi>{' '}
          {from && from.addr !== sender && <bdi class="orvu-mail-addr">{from.addr}</bdi>}
        </button>
        <Recipients message={message} me={me} />
        {date}
        <div class="orvu-mail-replies">
          {replyModes.map(({ mode, label }) => (
            <MailIconButton key={mode} label={label} icon={mode} onClick={() => onReply(mode)} />
          ))}
        </div>
        <MailIconButton
          label="More"
          icon="ellipsis"
          onClick={(button) => openMenu(button, messageMenu(message, fromHere), { align: 'end' })}
        />
      </div>
      <MailBody message={message} />
      <AttachmentTiles attachments={message.attachments} />
    </article>
  );
}
