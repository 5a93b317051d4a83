/*
 * Shows a send that waits for approval, with its addresses, subject, files and a preview, and lets
 * the user send, schedule, edit or deny it. The draft and its hash are read together, and the hash
 * goes along with the approval, so the answer is tied to the content on screen. Sending goes
 * through one function for both the buttons and the keyboard. Denying opens a small form in place
 * of its button.
 */
import { useSignal } from '@preact/signals';
import { Fragment } from 'preact';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import type { MailStore } from '../../bridge/mailStore';
import type { MailApproval } from '../../bridge/records/mail';
import { TextButton } from '../../shared/controls/TextButton';
import { formatTimeAgo } from '../../shared/dates/clockTexts';
import { Icon } from '../../shared/icons/Icon';
import { withoutDirectionMarks } from '../../shared/text/directionMarks';
import { toastIfFails } from '../../shared/toast/toast';
import { FileChip } from '../compose/RemovableChip';
import { SendButtons, sendOnModEnter } from '../compose/SendLater';
import { approveMailSend, undoWindowEnd } from '../drafts/sendMailDraft';
import { showSendToast } from '../drafts/undoSend';
import { formatMailFullDate } from '../mailDates';
import { requireMailStore, toastMailError } from '../mailErrors';
import { bumpMail } from '../mailState';
import { openMailCompose } from '../routes';
import { useMailRead, useMailRequest } from '../useMailStore';
import { MailAccountChip } from '../views/MailAccountChip';
import { ApprovalPreviewFrame } from './ApprovalPreviewFrame';

/**
 * A reason that is empty or only spaces is passed as null. When `deny` throws, `bumpMail` is
 * skipped and the caller handles the error.
 */
function denyMailApproval(approval: string, reason: string): void {
  requireMailStore().deny(approval, reason.trim() || null);
  bumpMail();
}

/**
 * The card keys this by draft and revision, so an edited draft mounts a new preview that starts
 * folded again. If rendering fails, the preview is left out and the rest of the card stays usable.
 */
function Preview({ draftKey }: { readonly draftKey: string }) {
  const { answer, error } = useMailRequest((store) => store.renderDraft(draftKey), [draftKey]);
  const [isTall, setTall] = useState(false);
  const [expanded, setExpanded] = useState(false);
  if (error !== undefined) return null;
  return (
    <div class="orvu-mail-frame-card">
      {answer && <ApprovalPreviewFrame html={answer.html} expanded={expanded} onTall={setTall} />}
      {isTall && !expanded && <TextButton label="Show all" onClick={() => setExpanded(true)} />}
    </div>
  );
}

function DenyForm({ approval, onDone }: { readonly approval: MailApproval; readonly onDone: () => void }) {
  const reason = useRef<HTMLInputElement>(null);
  const button = useRef<HTMLButtonElement>(null);
  // The form is mounted by pressing "Deny", which removes that button, so the focus moves on to
  // the field. A layout effect does this before the next paint.
  useLayoutEffect(() => reason.current?.focus(), []);
  const label = `Tell ${approval.requestedBy} why (optional)`;
  const deny = (event: Event) => {
    event.preventDefault();
    // `onDone` runs only after the denial went through. If it throws, the form stays open with the
    // typed reason still in it.
    toastIfFails(() => {
      denyMailApproval(approval.key, reason.current?.value ?? '');
      onDone();
    }, toastMailError);
  };
  // Escape moves the focus from the field to the submit button and keeps the text. Stopping the
  // event keeps it from key listeners further out, which could otherwise act on the same press.
  const leaveField = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    event.stopPropagation();
    button.current?.focus();
  };
  return (
    <form class="orvu-mail-apr-deny" onSubmit={deny}>
      <input ref={reason} class="orvu-input" placeholder={label} aria-label={label} onKeyDown={leaveField} />
      <button ref={button} type="submit" class="orvu-btn mod-primary mod-danger">
        Deny
      </button>
    </form>
  );
}

/** The hash first: a change between the two reads then makes the host refuse, and releases nothing unseen. */
function readShown(store: MailStore, key: string) {
  return { hash: store.draftHash(key), draft: store.draft(key) };
}

/** What an agent wants to send, and the user's answer to it. */
export function ApprovalCard({ approval }: { readonly approval: MailApproval }) {
  const { key, draft: draftKey, account, requestedBy, requestedAt, summary } = approval;
  // One read supplies both values, so the hash kept for `send` belongs to the same render as the
  // fields below.
  const { hash, draft } = useMailRead({ hash: '', draft: null }, (store) => readShown(store, draftKey), [draftKey]);
  // A signal, because `peek` sees the new value at once. State would still read false in a handler
  // from the earlier render, and a quick second press would send again.
  const running = useSignal(false);
  const [isDenying, setDenying] = useState(false);
  const send = async (time?: number) => {
    // The disabled buttons alone aren't enough: the key handler on the section calls this function
    // too.
    if (running.peek()) return;
    running.value = true;
    // Without a chosen time the mail goes out when the undo window ends. The same moment is given
    // to the toast, whose last argument tells whether the user picked the time.
    const sendAt = time ?? undoWindowEnd();
    // A refused approval ends in a toast instead of a rejection, so the line after it still runs
    // and the buttons work again.
    await approveMailSend(key, sendAt, hash).then(
      () => showSendToast(draftKey, sendAt, time !== undefined),
      toastMailError,
    );
    running.value = false;
  };
  const title = `${requestedBy} wants to send`;
  // From the draft that the hash stands for: a host's summary may be as old as the request.
  const addresses = (field: 'to' | 'cc' | 'bcc') => draft?.[field].map(({ addr }) => addr);
  // An empty list in the draft counts as an answer and doesn't fall back to the summary: with no
  // Cc in the draft the text is "" and the row is dropped, even if the summary names someone. To
  // and Subject stay when empty, so that a missing one is noticed. Bcc comes from the draft alone.
  const fields = [
    { name: 'To', text: (addresses('to') ?? summary.to).join(', '), always: true },
    { name: 'Cc', text: (addresses('cc') ?? summary.cc).join(', ') },
    { name: 'Bcc', text: addresses('bcc')?.join(', ') },
    { name: 'Subject', text: withoutDirectionMarks(draft?.subject ?? summary.subject), always: true },
  ].filter(({ text, always }) => always || text);
  // `tabIndex` and `data-approval` belong together: `ApprovalList` finds a card by its key and
  // focuses it, which a section without a tab index wouldn't accept.
  return (
    <section
      class="orvu-mail-apr"
      tabIndex={-1}
      data-approval={key}
      aria-label={title}
      onKeyDown={sendOnModEnter(send)}
    >
      <header class="orvu-mail-apr-head">
        <Icon name="shield-check" size={18} />
        <strong>{title}</strong>
        <time class="orvu-mail-hint" title={formatMailFullDate(requestedAt)}>
          {formatTimeAgo(requestedAt)}
        </time>
        <MailAccountChip account={draft?.account ?? account} />
      </header>
      <dl class="orvu-mail-apr-fields">
        {fields.map(({ name, text }) => (
          <Fragment key={name}>
            <dt>{name}</dt>
            <dd>{text}</dd>
          </Fragment>
        ))}
      </dl>
      <div class="orvu-mail-actions">
        {draft?.attachments.map((file) => (
          <FileChip key={file.filename} file={file} />
        ))}
      </div>
      {draft && <Preview key={`${draftKey} ${draft.revision}`} draftKey={draftKey} />}
      <div class="orvu-mail-actions">
        <SendButtons disabled={running.value} onSend={send} />
        <TextButton label="Edit" large onClick={() => openMailCompose(draftKey)} />
        {isDenying ? (
          <DenyForm approval={approval} onDone={() => setDenying(false)} />
        ) : (
          <TextButton label="Deny" mods="mod-ghost mod-danger" large onClick={() => setDenying(true)} />
        )}
      </div>
    </section>
  );
}
