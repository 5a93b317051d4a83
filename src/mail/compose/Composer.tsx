import { type ReadonlySignal, useSignal } from '@preact/signals';
import { useEffect, useRef, useState } from 'preact/hooks';
import type { MailDraft } from '../../bridge/records/mail';
import type { EditorHandle } from '../../editor/setup/createEditor';
import { classNames } from '../../shared/classNames';
import { confirm } from '../../shared/dialog/dialogState';
import { Icon } from '../../shared/icons/Icon';
import { isPhone } from '../../shared/isPhone';
import { ignoreSecondTap } from '../../shared/secondTap';
import { toast, toastIfFails } from '../../shared/toast/toast';
import { paneOfLeaf, patchLeaf } from '../../state/leaves';
import { closeLeaf } from '../../state/navigate';
import { openSettings } from '../../state/settings/preferences';
import { confirmDiscardDraft } from '../drafts/discardDraft';
import { attachTransferredFiles, attachVaultFileToDraft, draggedVaultPath } from '../drafts/draftFiles';
import { commitDraftFields, flushDraftSave, savingMailDrafts } from '../drafts/draftSaving';
import type { DraftCopy } from '../drafts/mergeDraft';
import { pendingAgentApproval, sendMailDraft } from '../drafts/sendMailDraft';
import { keepDraft } from '../drafts/untouchedDrafts';
import { mailAccountById } from '../mailState';
import { openMailCompose } from '../routes';
import { useMailRead } from '../useMailStore';
import { AttachmentTray } from './AttachmentTray';
import { ComposeFields } from './ComposeFields';
import { ComposeFooter } from './ComposeFooter';
import { ComposeQuote } from './ComposeQuote';
import { DraftPreview } from './DraftPreview';
import { hasSoundRecipients, useDraftCopy } from './draftCopy';
import { MailComposeBody } from './MailComposeBody';
import { sendOnModEnter } from './SendLater';

interface ComposerProps {
  readonly draftKey: string;
  /** Inside a reader. */
  readonly inline?: boolean;
  /** Sent, discarded, or moved to a tab of its own. */
  readonly onClose: () => void;
  readonly onSubject?: (subject: string) => void;
}

/** The host takes a moment to close a form that was sent; a second tap must find it still busy. */
const closingMs = 1000;

function useSend(key: string, copy: ReadonlySignal<DraftCopy>, onClose: () => void) {
  const sending = useSignal(false);
  const send = async (time?: number) => {
    commitDraftFields.deliver();
    if (sending.peek() || !hasSoundRecipients(copy.peek())) return;
    const question = { title: 'Send without a subject?', body: '', confirmLabel: 'Send' };
    if (copy.peek().subject.trim() === '' && !(await confirm(question))) return;
    const done = () => {
      sending.value = false;
    };
    sending.value = true;
    if (!(await sendMailDraft(key, time))) return done();
    setTimeout(done, closingMs);
    // "Reply" or another mail comes under the finger.
    ignoreSecondTap();
    onClose();
  };
  return { isSending: sending.value, send };
}

function attachDropped(key: string, event: DragEvent): void {
  if (event.defaultPrevented) return;
  const path = draggedVaultPath(event.dataTransfer);
  if (path !== null) attachVaultFileToDraft(key, path);
  if (path !== null || attachTransferredFiles(key, event.dataTransfer)) event.preventDefault();
}

function statusText({ key, origin }: MailDraft): string {
  if (origin !== 'user') return `Draft by ${origin}`;
  return savingMailDrafts.value.has(key) ? 'Saving…' : 'Saved';
}

function editSignature(): void {
  if (isPhone()) toast('Signatures are set on a computer.');
  else toastIfFails(() => openSettings('email'));
}

function Signature({ account }: { readonly account: string }) {
  const signature = mailAccountById(account)?.signatureMd;
  return (
    <div class="orvu-mail-compose-signature">
      {signature && <pre>{signature}</pre>}
      <button type="button" class="orvu-link-btn" onClick={editSignature}>
        Edit signature
      </button>
    </div>
  );
}

function DraftForm({ draft, inline = false, onClose, onSubject }: ComposerProps & { readonly draft: MailDraft }) {
  const { key, quoteMessage } = draft;
  const root = useRef<HTMLDivElement>(null);
  const editor = useRef<EditorHandle>(null);
  const { copy, edit, editBody } = useDraftCopy(draft, editor);
  const { isSending, send } = useSend(key, copy, onClose);
  const [preview, setPreview] = useState(false);
  const [typed, setTyped] = useState('');
  const asked = useMailRead(null, () => pendingAgentApproval(key), [key]);
  const { account, subject, bodyMd, includeQuote } = copy.value;

  useEffect(() => onSubject?.(subject), [subject, onSubject]);
  useEffect(() => {
    if (!inline) return;
    if (copy.peek().to.length > 0) editor.current?.view.focus();
    root.current?.scrollIntoView({ block: 'nearest' });
  }, [inline, copy]);

  const saveNow = () => {
    commitDraftFields.deliver();
    return flushDraftSave(key);
  };
  const include = (next: boolean) => {
    edit({ includeQuote: next });
    saveNow();
  };
  const openInTab = () => {
    if (!saveNow()) return;
    keepDraft(key);
    openMailCompose(key);
    onClose();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keys and drops of the controls inside
    <div
      ref={root}
      class={classNames('orvu-mail-compose', inline && 'mod-inline')}
      inert={isSending}
      onKeyDown={sendOnModEnter(send)}
      onDragOver={(event) => event.preventDefault()}
      onDrop={(event) => attachDropped(key, event)}
    >
      {asked && (
        <p class="orvu-mail-compose-banner" role="status">
          <Icon name="shield-check" />
          {asked.requestedBy} asked to send this. Sending it here approves it.
        </p>
      )}
      <ComposeFields copy={copy.value} edit={edit} onTyped={setTyped} onDone={() => editor.current?.view.focus()} />
      {preview ? (
        <DraftPreview draftKey={key} />
      ) : (
        <MailComposeBody draftKey={key} initial={bodyMd} handle={editor} onChange={editBody} onSend={send} />
      )}
      <Signature account={account} />
      {quoteMessage && <ComposeQuote message={quoteMessage} include={includeQuote} onInclude={include} />}
      <AttachmentTray draftKey={key} files={draft.attachments} />
      <ComposeFooter
        canSend={!isSending && ['', typed].some((text) => hasSoundRecipients(copy.value, text))}
        preview={preview}
        status={statusText(draft)}
        onSend={send}
        onPreview={() => setPreview(!preview && saveNow())}
        onOpenInTab={inline ? openInTab : null}
        onDiscard={async () => (await confirmDiscardDraft(key)) && onClose()}
      />
    </div>
  );
}

/** The form of one draft. */
export function Composer(props: ComposerProps) {
  const { draftKey } = props;
  const draft = useMailRead(null, (store) => store.draft(draftKey), [draftKey]);
  if (!draft) return <div class="orvu-mail-compose mod-empty">Nothing here</div>;
  return <DraftForm key={draftKey} {...props} draft={draft} />;
}

/** The surface "mail-compose". Its target is the key of a draft. */
export function MailComposeLeaf({ leafId, target }: { readonly leafId: string; readonly target: string }) {
  const [setTitle] = useState(() => (subject: string) => patchLeaf(leafId, { title: subject.trim() || 'New email' }));
  const close = () => {
    const pane = paneOfLeaf(leafId);
    if (pane !== null) closeLeaf(pane, leafId);
  };
  return (
    <div class="orvu-mail-compose-leaf">
      <Composer draftKey={target} onSubject={setTitle} onClose={close} />
    </div>
  );
}
