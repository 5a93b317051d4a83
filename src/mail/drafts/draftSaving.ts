import { type ReadonlySignal, signal } from '@preact/signals';
import type { MailDraftPatch } from '../../bridge/records/mail';
import { retryMs } from '../../editor/autosave/leftTexts';
import { EventHub } from '../../shared/eventHub';
import { changeMail } from '../changeMail';
import { withMailStore } from '../mailErrors';

const saveDelayMs = 600;

/** What this page knows of a draft beyond the store. */
interface OpenDraft {
  /** Changes that aren't written yet. */
  pending?: { readonly patch: MailDraftPatch; timer: number } | undefined;
  /** The revision that this page's own save led to. */
  ownRevision?: number | undefined;
  /** The revision that the open form stands on. */
  shownRevision?: number | undefined;
}

const openDrafts = new Map<string, OpenDraft>();
const saving = signal<ReadonlySet<string>>(new Set());

/** Keys of the drafts with changes that aren't written yet. */
export const savingMailDrafts: ReadonlySignal<ReadonlySet<string>> = saving;

/** Asks fields to hand over the text that only they hold. */
export const commitDraftFields = new EventHub();

function openDraft(key: string): OpenDraft {
  const known = openDrafts.get(key) ?? {};
  openDrafts.set(key, known);
  return known;
}

function tellSaving(): void {
  saving.value = new Set([...openDrafts].flatMap(([key, { pending }]) => (pending ? [key] : [])));
}

export function queueDraftSave(key: string, patch: MailDraftPatch): void {
  const draft = openDraft(key);
  const earlier = draft.pending;
  clearTimeout(earlier?.timer);
  const timer = window.setTimeout(() => flushDraftSave(key), saveDelayMs);
  draft.pending = { patch: { ...earlier?.patch, ...patch }, timer };
  if (!earlier) tellSaving();
}

export function pendingDraftPatch(key: string): MailDraftPatch {
  return openDrafts.get(key)?.pending?.patch ?? {};
}

function dropPending(draft: OpenDraft): void {
  if (!draft.pending) return;
  clearTimeout(draft.pending.timer);
  draft.pending = undefined;
  tellSaving();
}

/**
 * Whether all changes are written. Those that couldn't be stay pending for as long as their draft exists, and are tried
 * again without a word.
 */
export function flushDraftSave(key: string, tell?: (failure: unknown) => void): boolean {
  const draft = openDraft(key);
  const { pending } = draft;
  if (!pending) return true;
  clearTimeout(pending.timer);
  const isWritten = changeMail((store) => {
    const before = store.draft(key)?.revision;
    const revision = store.updateDraft(key, pending.patch);
    dropPending(draft);
    // Another revision before holds somebody else's change, which the form has yet to show.
    if (draft.shownRevision === before) draft.ownRevision = draft.shownRevision = revision;
  }, tell);
  if (draft.pending) draft.pending.timer = window.setTimeout(() => flushDraftSave(key, () => {}), retryMs);
  if (!isWritten && withMailStore(false, (store) => store.draft(key) === null)) forgetDraftSave(key);
  return isWritten;
}

/** Writes what has changed in any draft. What somebody is typing into a field comes once it is left. */
export function flushDraftSaves(): void {
  for (const key of saving.peek()) flushDraftSave(key);
}

export function forgetDraftSave(key: string): void {
  const draft = openDraft(key);
  dropPending(draft);
  draft.ownRevision = undefined;
}

/** Whether this page's own save, and nothing else, led to the revision. */
export function isOwnDraftRevision(key: string, revision: number): boolean {
  return openDrafts.get(key)?.ownRevision === revision;
}

/** Undefined when the form closes. */
export function setShownDraftRevision(key: string, revision: number | undefined): void {
  openDraft(key).shownRevision = revision;
}

/** Undefined while no form shows the draft. */
export function shownDraftRevision(key: string): number | undefined {
  return openDrafts.get(key)?.shownRevision;
}
