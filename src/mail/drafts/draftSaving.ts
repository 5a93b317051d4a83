import { type ReadonlySignal, type Signal, signal } from '@preact/signals';
import type { MailStore } from '../../bridge/mailStore';
import type { MailDraft, MailDraftPatch } from '../../bridge/records/mail';
import { retryMs } from '../../editor/autosave/unsavedTexts';
import { EventHub } from '../../shared/eventHub';
import { sameJson } from '../../shared/mergeChanges';
import { pendingWrites } from '../../shared/pendingWrites';
import { toast } from '../../shared/toast/toast';
import { changeMail } from '../changeMail';
import { withMailStore } from '../mailErrors';
import { type DraftCopy, mergeDraft } from './mergeDraft';

const saveDelayMs = 600;

const fields = ['account', 'to', 'cc', 'bcc', 'subject', 'bodyMd', 'includeQuote'] as const;

/** A draft with a form, or with changes that aren't written yet. */
interface OpenDraft {
  /** What its form shows. */
  readonly copy: Signal<DraftCopy>;
  /** The copy when it last agreed with the store. */
  base: DraftCopy;
  /** What the store held then. It may write things in its own way. */
  stored: MailDraft;
  /** How often others have changed what the form shows. */
  changesByOthers: number;
  forms: number;
  timer?: number | undefined;
}

const openDrafts = new Map<string, OpenDraft>();
const saving = signal<ReadonlySet<string>>(new Set());

/** Keys of the drafts with changes that aren't written yet. */
export const savingMailDrafts: ReadonlySignal<ReadonlySet<string>> = saving;

/** Asks fields to hand over the text that only they hold. */
export const commitDraftFields = new EventHub();

/** The fields in which one differs from the other. */
function changedFields(from: DraftCopy, to: DraftCopy): MailDraftPatch {
  return Object.fromEntries(fields.filter((name) => !sameJson(from[name], to[name])).map((name) => [name, to[name]]));
}

function copyOf({ account, to, cc, bcc, subject, bodyMd, includeQuote }: MailDraft): DraftCopy {
  return { account, to, cc, bcc, subject, bodyMd, includeQuote };
}

/** Opens a draft for a form. Answers what it is to show, which follows the store, and the function that ends it. */
export function openDraft(stored: MailDraft): { readonly copy: ReadonlySignal<DraftCopy>; readonly close: () => void } {
  const { key } = stored;
  const base = copyOf(stored);
  const draft = openDrafts.get(key) ?? { copy: signal(base), base, stored, changesByOthers: 0, forms: 0 };
  openDrafts.set(key, draft);
  draft.forms++;
  const close = () => {
    draft.forms--;
    flushDraftSave(key);
    if (!isDraftOpen(key) && !saving.peek().has(key)) openDrafts.delete(key);
  };
  return { copy: draft.copy, close };
}

export function isDraftOpen(key: string): boolean {
  return (openDrafts.get(key)?.forms ?? 0) > 0;
}

/** Counts the changes by others that the form of a draft has taken over. */
export function draftChangesByOthers(key: string): number {
  return openDrafts.get(key)?.changesByOthers ?? 0;
}

/** Puts the own changes onto what the store holds by now. */
function takeOver(store: MailStore, draft: OpenDraft, stored: MailDraft): void {
  if (sameJson({ ...stored, revision: 0 }, { ...draft.stored, revision: 0 })) return;
  const theirs = { ...draft.base, ...changedFields(copyOf(draft.stored), copyOf(stored)) };
  const { copy, isTorn } = mergeDraft(draft.base, draft.copy.peek(), theirs);
  if (![draft.base.subject, copy.subject].includes(theirs.subject))
    toast(`Others have changed the subject, too: “${theirs.subject}”`);
  if (isTorn) {
    store.updateDraft(store.createDraft({ account: theirs.account, mode: 'new' }), theirs);
    toast('Others have changed the same words. Their text is a draft of its own.');
  }
  draft.base = theirs;
  draft.stored = stored;
  draft.changesByOthers++;
  draft.copy.value = copy;
}

/** Brings the open form of a draft up to date with one that was read anew. */
export function takeOverDraft(stored: MailDraft): void {
  const draft = openDrafts.get(stored.key);
  if (draft) withMailStore(undefined, (store) => takeOver(store, draft, stored));
}

function setSaving(key: string, isSaving: boolean): void {
  if (saving.peek().has(key) === isSaving) return;
  const keys = new Set(saving.peek());
  if (isSaving) keys.add(key);
  else keys.delete(key);
  saving.value = keys;
}

/** Changes what the form of a draft shows, and the draft a moment later. */
export function queueDraftSave(key: string, patch: MailDraftPatch): void {
  const draft = openDrafts.get(key);
  if (!draft) return;
  draft.copy.value = { ...draft.copy.peek(), ...patch };
  clearTimeout(draft.timer);
  draft.timer = window.setTimeout(() => flushDraftSave(key), saveDelayMs);
  setSaving(key, true);
}

/**
 * Whether all changes are written. Those that couldn't be stay pending for as long as their draft exists, and are tried
 * again without a word.
 */
export function flushDraftSave(key: string, tell?: (failure: unknown) => void): boolean {
  const draft = openDrafts.get(key);
  if (!draft || !saving.peek().has(key)) return true;
  clearTimeout(draft.timer);
  const isWritten = changeMail((store) => {
    // A page that goes away may write, but no longer read.
    const storedNow = () => withMailStore(null, () => store.draft(key), draft.stored);
    const stored = storedNow();
    if (stored) takeOver(store, draft, stored);
    const copy = draft.copy.peek();
    const patch = changedFields(draft.base, copy);
    if (Object.keys(patch).length > 0) store.updateDraft(key, patch);
    draft.base = copy;
    draft.stored = storedNow() ?? draft.stored;
    setSaving(key, false);
  }, tell);
  if (!isWritten) draft.timer = window.setTimeout(() => flushDraftSave(key, () => {}), retryMs);
  if (!isWritten && withMailStore(false, (store) => store.draft(key) === null)) forgetDraftSave(key);
  return isWritten;
}

/** Writes what has changed in any draft. What somebody is typing into a field comes once it is left. */
pendingWrites.on(() => {
  for (const key of saving.peek()) flushDraftSave(key);
});

export function forgetDraftSave(key: string): void {
  clearTimeout(openDrafts.get(key)?.timer);
  setSaving(key, false);
}
