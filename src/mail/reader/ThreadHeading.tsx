/*
 * Draws the top of a conversation from the `MailThread` that the reader has already read, and
 * reads nothing from the store itself. Its chips act on the whole conversation: removing a label
 * goes through `applyMailOp` with the thread's key, and leaving a list goes through
 * `followUnsubscribe`.
 */
import type { Mailbox, MailMessage, MailThread } from '../../bridge/records/mail';
import { Icon } from '../../shared/icons/Icon';
import { withoutDirectionMarks } from '../../shared/text/directionMarks';
import { applyMailOp } from '../operations/applyMailOp';
import { MailAccountChip } from '../views/MailAccountChip';
import { followUnsubscribe, unsubscribeTarget } from './unsubscribe';

/** The user's own folders and labels that any of the messages is in, each once. */
function userMailboxes(messages: readonly MailMessage[]): readonly Mailbox[] {
  // A mailbox with a `role` gets no chip, so it can't be removed here.
  const own = messages.flatMap(({ mailboxes }) => mailboxes).filter(({ role }) => !role);
  // A Map keeps the place of the first entry but the value of the last: ids a, b, a give a, b,
  // with the later record of a.
  return [...new Map(own.map((mailbox) => [mailbox.id, mailbox])).values()];
}

/** The subject of a conversation, with its labels, its account and the way off a mailing list. */
export function ThreadHeading({
  thread,
  conversation,
}: {
  readonly thread: string;
  readonly conversation: MailThread;
}) {
  const { subject, account, messages } = conversation;
  // Only the first message with a non-empty header counts. If that header holds no https or
  // `mailto:` target, the button is left out, whatever later messages carry.
  const unsubscribe = unsubscribeTarget(messages.find(({ listUnsubscribe }) => listUnsubscribe)?.listUnsubscribe);
  return (
    <>
      <h1 class="orvu-mail-subject" dir="auto">
        {withoutDirectionMarks(subject) || '(no subject)'}
      </h1>
      <div class="orvu-mail-chips">
        {userMailboxes(messages).map(({ id, name }) => (
          <span key={id} class="orvu-chip mod-plain">
            <bdi class="orvu-chip-label">{name}</bdi>
            <button
              type="button"
              class="orvu-chip-remove"
              title={`Remove ${name}`}
              onClick={() => applyMailOp('unlabel', [thread], { mailbox: id })}
            >
              <Icon name="x" size={14} />
            </button>
          </span>
        ))}
        <MailAccountChip account={account} />
        {unsubscribe && (
          <button type="button" class="orvu-chip" onClick={() => followUnsubscribe(unsubscribe)}>
            Unsubscribe
          </button>
        )}
      </div>
    </>
  );
}
