import { mailStore } from '../../bridge/mailStore';
import type { MailApproval } from '../../bridge/records/mail';
import { approveSend, type SendApproval } from '../../bridge/services/mail';
import { preferences } from '../../state/settings/preferences';
import { requireMailStore, toastMailError, withMailStore } from '../mailErrors';
import { bumpMail } from '../mailState';
import { isAttachingTo } from './draftFiles';
import { draftChangesByOthers, flushDraftSave, forgetDraftSave, takeOverDraft } from './draftSaving';
import { isQueuedFor, showSendToast } from './undoSend';

const sendsUnderWay = new Set<string>();

/** When a mail goes out that is sent now. */
export function undoWindowEnd(): number {
  return Date.now() + preferences.peek().mailUndoSendSeconds * 1000;
}

export function pendingAgentApproval(key: string): Pick<MailApproval, 'key' | 'requestedBy'> | null {
  const pending = withMailStore([], (store) => store.approvals('pending'));
  return pending.find(({ draft, requestedBy }) => draft === key && requestedBy !== 'user') ?? null;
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
