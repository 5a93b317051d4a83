import { effect } from '@preact/signals';
import type { MailStore } from '../../bridge/mailStore';
import { currentToast, type ToastAction, toast } from '../../shared/toast/toast';
import { changeMail } from '../changeMail';
import { formatScheduledTime } from '../mailDates';
import { withMailStore } from '../mailErrors';
import { onMailEvent } from '../mailState';
import { openMailCompose } from '../routes';

export function isQueued(store: MailStore, key: string): boolean {
  return store.drafts(['queued'], null).some((draft) => draft.key === key);
}

/** Whether the host holds the draft for this very time. A second is lost where times are kept in seconds. */
export function isQueuedFor(key: string, time: number): boolean {
  const queued = withMailStore([], (store) => store.drafts(['queued'], null));
  return queued.some((draft) => draft.key === key && Math.abs((draft.sendAt ?? 0) - time) < 1000);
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
