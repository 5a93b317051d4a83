import type { RefObject } from 'preact';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { mailStoreError } from '../../bridge/mailStore';
import type { MailMessage } from '../../bridge/records/mail';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { classNames } from '../../shared/classNames';
import { TextButton } from '../../shared/controls/TextButton';
import { takeLostFocus } from '../../shared/focus';
import { Icon } from '../../shared/icons/Icon';
import { liftToasts } from '../../shared/toast/toast';
import { closeLeaf } from '../../state/navigate';
import { preferences } from '../../state/settings/preferences';
import { ApprovalCard } from '../approvals/ApprovalCard';
import { Composer } from '../compose/Composer';
import { InlineDraftCard } from '../compose/InlineDraftCard';
import { createMailDraft, type ReplyMode } from '../drafts/createMailDraft';
import { mailCursor } from '../list/mailSelection';
import { onMailKeyDown, useMailKeys } from '../mailKeys';
import { bumpMail } from '../mailState';
import { useAutoMarkRead } from '../operations/useAutoMarkRead';
import { ownAddresses } from '../people';
import { openMailCompose } from '../routes';
import { useMailRead } from '../useMailStore';
import { MailUnavailable } from '../views/MailUnavailable';
import { MessageCard } from './MessageCard';
import { ReaderToolbar } from './ReaderToolbar';
import { replyModes, runReaderKey, type ShownReader } from './readerActions';
import { ThreadHeading } from './ThreadHeading';

/** Less than this of a message in sight is too little to see that it is there. */
const farFromEnd = 240;

/** What lies behind the reply bar is not in sight. */
const barHeight = 80;

interface ThreadReaderProps {
  readonly leafId: string;
  readonly thread: string;
  /** Given where the reader covers its list. */
  readonly onBack?: (() => void) | undefined;
  /** Archived or in the trash, the conversation is not shown any more. */
  readonly onGone: () => void;
  /** Whether it answers mail keys itself; beside a list, the list does. */
  readonly keys?: boolean;
}

interface MessagesProps {
  readonly messages: readonly MailMessage[];
  /** The key of a message, where the list shows single ones. */
  readonly pressed: string | null;
  readonly onReply: (mode: ReplyMode, message: MailMessage) => void;
}

/**
 * The last message, the unread ones and the one that was pressed in a list are open until the user says otherwise: also
 * when they are read by now, or others have come, for somebody is in the middle of them.
 */
function Messages({ messages, pressed, onReply }: MessagesProps) {
  const [choices, setChoices] = useState<ReadonlyMap<string, boolean>>(new Map());
  const [opened] = useState(() => new Set<string>());
  const keys = messages.map(({ key }) => key);
  return (
    <>
      {messages.map((message, index) => {
        if (message.unread || index === messages.length - 1 || message.key === pressed) opened.add(message.key);
        const expanded = choices.get(message.key) ?? opened.has(message.key);
        return (
          <MessageCard
            key={message.key}
            message={message}
            fromHere={keys.slice(index)}
            expanded={expanded}
            onToggle={() => setChoices(new Map(choices).set(message.key, !expanded))}
            onReply={(mode) => onReply(mode, message)}
            me={ownAddresses.value}
          />
        );
      })}
    </>
  );
}

/** A long conversation starts at what is new in it. Answers what ends that. */
function showFirstOpenMessage(reader: HTMLElement): (() => void) | undefined {
  const first = reader.querySelector('.orvu-mail-msg.mod-expanded');
  const isFarDown = first && first.getBoundingClientRect().top > reader.getBoundingClientRect().bottom - farFromEnd;
  if (!isFarDown) return;
  // Its text comes later, and only that makes the room to scroll. Until then somebody may have begun to read elsewhere.
  const observer = new ResizeObserver(() => first.scrollIntoView());
  observer.observe(first);
  const stop = () => observer.disconnect();
  for (const type of ['pointerdown', 'wheel', 'keydown']) reader.addEventListener(type, stop, { passive: true });
  return stop;
}

/**
 * The message that "Reply" answers: the last one, but none that has come in below meanwhile and was never in sight. It may
 * be from somebody else.
 */
function useAnswered(reader: RefObject<HTMLElement | null>, messages: readonly MailMessage[]): MailMessage | undefined {
  const count = messages.length;
  const [known, setSeen] = useState(0);
  // All that the conversation came with, which may have been at the second try.
  const seen = known || count;
  useLayoutEffect(() => {
    setSeen(seen);
    if (seen >= count) return;
    const cards = [...(reader.current?.querySelectorAll('.orvu-mail-msg') ?? [])];
    const onChange: IntersectionObserverCallback = (changes) => {
      const latest = Math.max(...changes.map((change) => (change.isIntersecting ? cards.indexOf(change.target) : -1)));
      setSeen((before) => Math.max(before, latest + 1));
    };
    const observer = new IntersectionObserver(onChange, {
      root: reader.current,
      rootMargin: `0px 0px -${barHeight}px`,
    });
    for (const card of cards.slice(seen)) observer.observe(card);
    return () => observer.disconnect();
  }, [reader, count, seen]);
  return messages[seen - 1] ?? messages.at(-1);
}

function ReplyBar({ onReply }: { readonly onReply: (mode: ReplyMode) => void }) {
  return (
    <div ref={liftToasts} class="orvu-mail-replybar">
      {replyModes.map(({ mode, label }) => (
        <button
          key={mode}
          type="button"
          class={classNames('orvu-btn', mode === preferences.value.mailReplyDefault && 'mod-primary')}
          onClick={() => onReply(mode)}
        >
          <Icon name={mode} />
          <span>{label}</span>
        </button>
      ))}
    </div>
  );
}

/** Without a toolbar, this is the only way back to the list. */
function NoConversation({ failed, onBack }: { readonly failed: boolean; readonly onBack: (() => void) | undefined }) {
  const button = (label: string, onClick: () => void) => (
    <TextButton key={label} label={label} large onClick={onClick} />
  );
  const actions = [onBack && button('Back', onBack), failed && button('Retry', bumpMail)];
  const body = failed && "Couldn't read this conversation.";
  return <NoticeBlock icon="mail" title="Nothing here" body={body} actions={actions} />;
}

/** One conversation. Use `ThreadReaderFor`, which starts afresh for each. */
function ThreadReader({ leafId, thread, onBack, onGone, keys = false }: ThreadReaderProps) {
  const root = useRef<HTMLDivElement>(null);
  const conversation = useMailRead(undefined, (store) => store.thread(thread), [thread]);
  const { account, messages = [], drafts = [] } = conversation ?? {};
  const pending = useMailRead([], (store) => (drafts.length > 0 ? store.approvals('pending') : []), [thread]);
  const approvals = pending.filter((approval) => drafts.some(({ key }) => key === approval.draft));
  const [inlineDraft, setInlineDraft] = useState<string | null>(null);
  const restingDrafts = drafts.filter(
    ({ key }) => key !== inlineDraft && !approvals.some(({ draft }) => draft === key),
  );
  const answered = useAnswered(root, messages);
  const reply = (mode: ReplyMode, message = answered) => {
    const key = message && createMailDraft({ mode, replyTo: message.key, account, inline: true });
    if (key) setInlineDraft(key);
  };
  // A send that the host takes late finds another answer begun.
  const closeDraft = (key: string) => setInlineDraft((shown) => (shown === key ? null : shown));
  const starred = messages.some((message) => message.starred);
  const [pressed] = useState(() => mailCursor(leafId));
  const isCovering = onBack !== undefined;
  useLayoutEffect(() => (root.current ? showFirstOpenMessage(root.current) : undefined), []);
  // The row that was pressed is covered, and a reply that was sent takes its fields along.
  useLayoutEffect(() => {
    if (isCovering && document.hasFocus()) root.current?.focus({ preventScroll: true });
  }, [isCovering]);
  useLayoutEffect(() => {
    if (inlineDraft === null) takeLostFocus(root.current);
  }, [inlineDraft]);
  const reader: ShownReader = { thread, account, starred, reply, onBack, onGone };

  useAutoMarkRead(leafId, conversation ? thread : null);
  useMailKeys(
    keys ? leafId : null,
    () => root.current,
    (action) => root.current !== null && runReaderKey(reader, root.current, action),
  );

  return (
    <section ref={root} class="orvu-mail-reader" aria-label="Conversation" tabIndex={-1} onKeyDown={onMailKeyDown}>
      {conversation ? (
        <>
          <ReaderToolbar reader={reader} />
          <div class="orvu-mail-col">
            <ThreadHeading thread={thread} conversation={conversation} />
            {approvals.map((approval) => (
              <ApprovalCard key={approval.key} approval={approval} />
            ))}
            <Messages messages={messages} pressed={pressed} onReply={reply} />
            {restingDrafts.map((draft) => (
              <InlineDraftCard key={draft.key} draft={draft} onEdit={() => openMailCompose(draft.key)} />
            ))}
            {inlineDraft !== null && <Composer draftKey={inlineDraft} inline onClose={() => closeDraft(inlineDraft)} />}
          </div>
          {inlineDraft === null && <ReplyBar onReply={reply} />}
        </>
      ) : (
        <NoConversation failed={conversation === undefined} onBack={onBack} />
      )}
    </section>
  );
}

export function ThreadReaderFor(props: ThreadReaderProps) {
  return <ThreadReader key={props.thread} {...props} />;
}

/** The surface "mail-thread". Its target is the key of a thread. */
export function MailThreadLeaf({ leafId, target }: { readonly leafId: string; readonly target: string }) {
  if (mailStoreError.value !== null) return <MailUnavailable />;
  return <ThreadReaderFor leafId={leafId} thread={target} onGone={closeLeaf} keys />;
}
