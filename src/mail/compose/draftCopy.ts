import { Transaction } from '@codemirror/state';
import type { RefObject } from 'preact';
import { useLayoutEffect, useMemo } from 'preact/hooks';
import type { MailDraft, MailDraftPatch } from '../../bridge/records/mail';
import type { EditorHandle } from '../../editor/setup/createEditor';
import { diffLines } from '../../shared/text/lineDiff';
import { isMailAddress } from '../../shared/text/mailAddress';
import { commitDraftFields, flushDraftSave, openDraft, queueDraftSave, takeOverDraft } from '../drafts/draftSaving';
import type { DraftCopy } from '../drafts/mergeDraft';
import { isQueued } from '../drafts/undoSend';
import { dropUntouchedDraft } from '../drafts/untouchedDrafts';
import { useMailRead } from '../useMailStore';
import { parseMailAddressList } from './recipientText';

/** Whether a draft has at least one recipient, and none that is no address. Sending takes what is `typed`, too. */
export function hasSoundRecipients({ to, cc, bcc }: DraftCopy, typed = ''): boolean {
  const recipients = [...to, ...cc, ...bcc, ...parseMailAddressList(typed)];
  return recipients.length > 0 && recipients.every(({ addr }) => isMailAddress(addr));
}

/** What the form of one draft shows: edits go on to be saved, and changes made elsewhere are taken over. */
export function useDraftCopy(draft: MailDraft, editor: RefObject<EditorHandle | null>) {
  const { key } = draft;
  const isOnItsWay = useMailRead(false, (store) => isQueued(store, key), [key]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: later versions are taken over
  const { copy, close } = useMemo(() => openDraft(draft), [key]);

  useLayoutEffect(() => takeOverDraft(draft), [draft]);
  useLayoutEffect(
    () =>
      copy.subscribe(({ bodyMd }) => {
        const view = editor.current?.view;
        const changes = diffLines(view?.state.doc.toString() ?? bodyMd, bodyMd);
        if (changes.length > 0) view?.dispatch({ changes, annotations: Transaction.addToHistory.of(false) });
      }),
    [copy, editor],
  );
  useLayoutEffect(
    () => () => {
      commitDraftFields.deliver();
      close();
      // The same draft may be shown anew right away.
      setTimeout(dropUntouchedDraft, 0, key);
    },
    [key, close],
  );

  const edit = (patch: MailDraftPatch) => {
    queueDraftSave(key, patch);
    // A change takes the send back, if it comes in time.
    if (isOnItsWay) flushDraftSave(key);
  };
  /** The editor also reports the text that it was just given, which is no edit. */
  const editBody = (bodyMd: string) => {
    if (bodyMd !== copy.peek().bodyMd) edit({ bodyMd });
  };
  return { copy, edit, editBody };
}
