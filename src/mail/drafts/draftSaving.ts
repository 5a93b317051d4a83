import { type ReadonlySignal, signal } from '@preact/signals';
import type { MailDraftPatch } from '../../bridge/records/mail';
import { EventHub } from '../../shared/eventHub';
import { changeMail } from '../changeMail';
import { withMailStore } from '../mailErrors';

const saveDelayMs = 600;

const pendingSaves = new Map<string, { readonly patch: MailDraftPatch; readonly timer: number }>();
const ownRevisions = new Map<string, number>();
/** The revision that the open form of a draft stands on. */
const shownRevisions = new Map<string, number>();
const saving = signal<ReadonlySet<string>>(new Set());

/** Keys of the drafts with changes that aren't written yet. */
export const savingMailDrafts: ReadonlySignal<ReadonlySet<string>> = saving;

/** Asks fields to hand over the text that only they hold. */
export const commitDraftFields = new EventHub();

export function queueDraftSave(key: string, patch: MailDraftPatch): void {
  const earlier = pendingSaves.get(key);
  clearTimeout(earlier?.timer);
  const timer = window.setTimeout(() => flushDraftSave(key), saveDelayMs);
  pendingSaves.set(key, { patch: { ...earlier?.patch, ...patch }, timer });
  if (!earlier) saving.value = new Set(pendingSaves.keys());
}

export function pendingDraftPatch(key: string): MailDraftPatch {
  return pendingSaves.get(key)?.patch ?? {};
}

function dropPending(key: string): void {
  clearTimeout(pendingSaves.get(key)?.timer);
  if (pendingSaves.delete(key)) saving.value = new Set(pendingSaves.keys());
}

/** Whether all changes are written. Those that couldn't be stay pending for as long as their draft exists. */
export function flushDraftSave(key: string): boolean {
  const pending = pendingSaves.get(key);
  if (!pending) return true;
  clearTimeout(pending.timer);
  const isWritten = changeMail((store) => {
    const revision = store.updateDraft(key, pending.patch);
    dropPending(key);
    // A greater step holds somebody else's change, which the form has yet to show.
    if (shownRevisions.get(key) !== revision - 1) return;
    ownRevisions.set(key, revision);
    shownRevisions.set(key, revision);
  });
  if (!isWritten && withMailStore(false, (store) => store.draft(key) === null)) forgetDraftSave(key);
  return isWritten;
}

/** Writes all that was typed into any draft. */
export function flushDraftSaves(): void {
  commitDraftFields.deliver();
  for (const key of [...pendingSaves.keys()]) flushDraftSave(key);
}

export function forgetDraftSave(key: string): void {
  dropPending(key);
  ownRevisions.delete(key);
}

/** Whether this page's own save, and nothing else, led to the revision. */
export function isOwnDraftRevision(key: string, revision: number): boolean {
  return ownRevisions.get(key) === revision;
}

/** Null when the form closes. */
export function setShownDraftRevision(key: string, revision: number | null): void {
  if (revision === null) shownRevisions.delete(key);
  else shownRevisions.set(key, revision);
}

/** Undefined while no form shows the draft. */
export function shownDraftRevision(key: string): number | undefined {
  return shownRevisions.get(key);
}
