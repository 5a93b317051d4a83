import { effect } from '@preact/signals';
import { type MailStore, mailStore } from '../../bridge/mailStore';
import type { MailApproval } from '../../bridge/records/mail';
import { approveSend, type SendApproval } from '../../bridge/services/mail';
import { currentToast, type ToastAction, toast } from '../../shared/toast/toast';
import { preferences } from '../../state/settings/preferences';
import { changeMail } from '../changeMail';
import { formatScheduledTime } from '../mailDates';
import { requireMailStore, toastMailError, withMailStore } from '../mailErrors';
import { bumpMail, onMailEvent } from '../mailState';
import { openMailCompose } from '../routes';
import { isAttachingTo } from './draftFiles';
import { draftChangesByOthers, flushDraftSave, forgetDraftSave, takeOverDraft } from './draftSaving';

const sendsUnderWay = new Set<string>();

/** When a mail goes out that is sent now. */
export function undoWindowEnd(): number {
  return Date.now() + preferences.peek().mailUndoSendSeconds * 1000;
}

export function pendingAgentApproval(key: string): Pick<MailApproval, 'key' | 'requestedBy'> | null {
  const pending = withMailStore([], (store) => store.approvals('pending'));
  return pending.find(({ draft, requestedBy }) => draft === key && requestedBy !== 'user') ?? null;
}

export function isQueued(store: MailStore, key: string): boolean {
  return store.drafts(['queued'], null).some((draft) => draft.key === key);
}

/** Whether the host holds the draft for this very time. A second is lost where times are kept in seconds. */
function isQueuedFor(key: string, time: number): boolean {
  const queued = withMailStore([], (store) => store.drafts(['queued'], null));
  return queued.some((draft) => draft.key === key && Math.abs((draft.sendAt ?? 0) - time) < 1000);
}

/** A mail whose answer was lost goes out all the same, so that is no failure. */
async function release(key: string, request: SendApproval): Promise<void> {
  const { ok, error } = await approveSend(request);
  bumpMail();
  if (!ok && !isQueuedFor(key, request.sendAt)) throw new Error(error ?? "The email wasn't sent.");
}

/** Releases a waiting send. With `shownHash`, the host refuses a draft that has changed since it was shown. */
export async function approveMailSend(approval: string, sendAt = undoWindowEnd(), shownHash?: string): Promise<void> {
  const store = requireMailStore();
  const found = store.approvals(null).find(({ key }) => key === approval);
  if (!found) throw new Error(`${approval} is not an approval in this vault.`);
  await release(found.draft, { approval, hash: shownHash ?? store.draftHash(found.draft), sendAt });
}

/** Lets out what the form shows, and nothing else: `seen` counts what it had taken over from others. */
function handOver(key: string, sendAt: number, seen: number): Promise<void> {
  if (isAttachingTo(key)) throw new Error('A file is still being attached. Send again once it shows.');
  const store = requireMailStore();
  const asked = pendingAgentApproval(key);
  const shownHash = store.draftHash(key);
  const refuse = (): never => {
    bumpMail();
    throw new Error('This email has changed since it was shown. Look at it again.');
  };
  const stored = store.draft(key);
  if (stored) takeOverDraft(stored);
  if (seen !== draftChangesByOthers(key)) refuse();
  if (asked) return approveMailSend(asked.key, sendAt, shownHash);
  const { approval, hash } = store.requestSend(key);
  if (hash !== shownHash) refuse();
  return release(key, { approval, hash, sendAt });
}

/** Takes a send back and opens its draft. False when that is refused. */
function cancelMailSend(key: string): boolean {
  const isCancelled = changeMail((store) => store.cancelSend(key));
  if (isCancelled) openMailCompose(key);
  return isCancelled;
}

/** It can be tried again, until the mail is gone. */
const undoAction = (key: string): ToastAction => ({
  label: 'Undo',
  run: () => cancelMailSend(key) || !withMailStore(true, (store) => isQueued(store, key)),
});

interface UndoOffer {
  readonly key: string;
  readonly sendAt: number;
  /** Names the mail: by the time that it is shown, others may have been sent or taken back. */
  readonly text: string;
  readonly action: ToastAction;
}

/** Those that still count, the newest first. */
let undoOffers: readonly UndoOffer[] = [];

function offerUndo(key: string, sendAt: number, text: string, laterText = text): void {
  const action = undoAction(key);
  undoOffers = [{ key, sendAt, text: laterText, action }, ...undoOffers];
  toast(text, action, 'success', sendAt - Date.now());
}

/**
 * Lets each send be undone for as long as it waits. Whatever else is said meanwhile, such as that the conversation was
 * archived, only covers the offer. Answers the function that ends it.
 */
export function bringBackUndo(): () => void {
  let last: ToastAction | undefined;
  return effect(() => {
    const shown = currentToast.value;
    const ended = last;
    last = shown?.action;
    if (shown || undoOffers.length === 0) return;
    undoOffers = undoOffers.filter(
      ({ key, sendAt, action }) => action !== ended && Date.now() < sendAt && isQueuedFor(key, sendAt),
    );
    const [newest] = undoOffers;
    if (newest) toast(newest.text, newest.action, 'success', newest.sendAt - Date.now());
  });
}

export function showSendToast(key: string, sendAt: number, isChosen: boolean): void {
  const subject = withMailStore(null, (store) => store.draft(key))?.subject || '(no subject)';
  if (sendAt <= Date.now()) toast('Sending…');
  else if (isChosen) toast(`Scheduled for ${formatScheduledTime(sendAt)}`, undoAction(key));
  else offerUndo(key, sendAt, 'Sending…', `Sending “${subject}”`);
}

/** Sends at the chosen time, else after the undo window. Answers whether the host took it; a toast says why not. */
export async function sendMailDraft(key: string, chosenTime?: number): Promise<boolean> {
  const seen = draftChangesByOthers(key);
  if (!mailStore() || sendsUnderWay.has(key) || !flushDraftSave(key)) return false;
  const sendAt = chosenTime ?? undoWindowEnd();
  sendsUnderWay.add(key);
  try {
    await handOver(key, sendAt, seen);
  } catch (failure) {
    toastMailError(failure);
    return false;
  } finally {
    sendsUnderWay.delete(key);
  }
  forgetDraftSave(key);
  showSendToast(key, sendAt, chosenTime !== undefined);
  return true;
}

/** Tells of sends that failed, and of those that agents make by themselves. Answers the function that ends it. */
export function watchSendEvents(): () => void {
  return onMailEvent((event) => {
    if (event.t === 'send-failed') {
      toast(event.error, { label: 'Open draft', run: () => openMailCompose(event.draft) }, 'error');
    } else if (event.t === 'approval' && event.auto) {
      const sendAt = event.send_at ?? 0;
      if (sendAt > Date.now()) offerUndo(event.draft, sendAt, `${event.requested_by} is sending “${event.subject}”`);
    }
  });
}
