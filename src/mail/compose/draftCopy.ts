import { type ReadonlySignal, useSignal } from '@preact/signals';
import type { RefObject } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import type { MailDraft, MailDraftPatch } from '../../bridge/records/mail';
import type { EditorHandle } from '../../editor/setup/createEditor';
import { isMailAddress } from '../../shared/text/mailAddress';
import {
  commitDraftFields,
  flushDraftSave,
  isOwnDraftRevision,
  pendingDraftPatch,
  queueDraftSave,
  setShownDraftRevision,
} from '../drafts/draftSaving';
import { isQueued } from '../drafts/sendMailDraft';
import { dropUntouchedDraft } from '../drafts/untouchedDrafts';
import { useMailRead } from '../useMailStore';

/** All of a draft that its form edits. */
export type DraftCopy = Required<MailDraftPatch>;

function draftHeaderFields({ account, to, cc, bcc, subject }: MailDraft) {
  return { account, to, cc, bcc, subject };
}

/** Own edits that aren't written yet stay on top of the stored draft. */
function copyOf(draft: MailDraft): DraftCopy {
  const { bodyMd, includeQuote, key } = draft;
  return { ...draftHeaderFields(draft), bodyMd, includeQuote, ...pendingDraftPatch(key) };
}

/** At least one recipient, and none that is no address. */
export function hasSoundRecipients({ to, cc, bcc }: DraftCopy): boolean {
  const recipients = [...to, ...cc, ...bcc];
  return recipients.length > 0 && recipients.every(({ addr }) => isMailAddress(addr));
}

/** The working copy of one draft: edits go on to be saved, and changes made elsewhere are taken over. */
export function useDraftCopy(draft: MailDraft, editor: RefObject<EditorHandle | null>) {
  const { key, revision } = draft;
  const isOnItsWay = useMailRead(false, (store) => isQueued(store, key), [key]);
  const copy = useSignal(copyOf(draft));
  const seenRevision = useRef(revision);

  useLayoutEffect(() => {
    if (seenRevision.current !== revision && !isOwnDraftRevision(key, revision)) {
      copy.value = copyOf(draft);
      const { bodyMd } = copy.peek();
      if (editor.current?.view.state.doc.toString() !== bodyMd) editor.current?.setDoc(bodyMd);
    }
    seenRevision.current = revision;
    setShownDraftRevision(key, revision);
  }, [key, revision, draft, editor]);

  useLayoutEffect(
    () => () => {
      commitDraftFields.deliver();
      flushDraftSave(key);
      setShownDraftRevision(key, undefined);
      // The same draft may be shown anew right away.
      setTimeout(dropUntouchedDraft, 0, key);
    },
    [key],
  );

  const edit = (patch: MailDraftPatch) => {
    copy.value = { ...copy.peek(), ...patch };
    queueDraftSave(key, patch);
    // A change takes the send back, if it comes in time.
    if (isOnItsWay) flushDraftSave(key);
  };
  /** The editor also reports the text that it was just given, which is no edit. */
  const editBody = (bodyMd: string) => {
    if (bodyMd !== copy.peek().bodyMd) edit({ bodyMd });
  };
  const shown: ReadonlySignal<DraftCopy> = copy;
  return { copy: shown, edit, editBody };
}
