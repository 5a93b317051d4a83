import { batch, type ReadonlySignal, signal } from '@preact/signals';
import { EventHub } from '../shared/eventHub';
import { NoteChanges } from '../shared/NoteChanges';
import { whenTypingRests } from '../shared/whenTypingRests';
import { withFallback } from '../shared/withFallback';
import { raiseFileVersions } from './fileUrl';
import type { WatchEvent } from './records/vault';
import { notifyCalendarNotesChanged } from './services/calendar';
import { vaultStore } from './vaultStore';
import { filePathSet, refreshTree, reportVaultError } from './vaultTree';

const revision = signal(0);

/** Goes up with every change of the vault that the page hears of or makes itself. */
export const vaultRevision: ReadonlySignal<number> = revision;

/** The files that raised `vaultRevision`, by its value. */
export const vaultRevisionChanges = new NoteChanges();

/** Without paths, anything may have changed. */
function raiseRevision(paths?: readonly string[]): void {
  vaultRevisionChanges.add(revision.peek() + 1, paths);
  revision.value++;
}

const vaultChangeListeners = new EventHub<readonly WatchEvent[]>();
const writtenPathListeners = new EventHub<string>();

/** Tells of changed files in batches, settings under `.orvu/` included. The tree is up to date by then. */
export function onVaultChanges(listener: (events: readonly WatchEvent[]) => void): () => void {
  return vaultChangeListeners.on(listener);
}

/** Tells of files that the page wrote itself. */
export function onNoteWritten(listener: (path: string) => void): () => void {
  return writtenPathListeners.on(listener);
}

/** A batch this large may hold anything: reading the tree once is cheaper than finding out. */
const largestPlainBatch = 8;

/** Files that the page has written, until the host tells it of that. */
const written = new Set<string>();

/**
 * Brings counters, tree and listeners up to date with changed files. While somebody types on, the page's own saves can
 * wait: whoever else has changed such a file is found by the next one.
 */
export function fanOutWatchEvents(events: readonly WatchEvent[]): void {
  const isOwn = events.every(({ path, kind }) => kind !== 'delete' && written.has(path));
  for (const { path } of events) written.delete(path);
  if (isOwn) whenTypingRests(`changes: ${events.map(({ path }) => path).join()}`, () => fanOut(events));
  else fanOut(events);
}

function fanOut(events: readonly WatchEvent[]): void {
  const visible = events.filter((event) => !event.path.startsWith('.orvu/'));
  raiseFileVersions(visible);
  if (visible.length > 0) {
    // In one step: whoever follows the revision reads the new tree, and only once.
    batch(() => {
      raiseRevision(visible.map(({ path }) => path));
      if (mayChangeTree(visible)) refreshTree();
    });
  }
  vaultChangeListeners.deliverToAll(events, reportVaultError);
}

function mayChangeTree(events: readonly WatchEvent[]): boolean {
  return (
    events.length > largestPlainBatch ||
    events.some((event) => event.kind === 'delete' || !filePathSet.peek().has(event.path))
  );
}

/** Called after the page wrote a file of the vault; without a path when it can't say which. */
export function noteWritten(path?: string): void {
  raiseRevision(path === undefined ? undefined : [path]);
  if (path === undefined) return;
  if (mayBeEvent(path)) notifyCalendarNotesChanged();
  notifyNoteWritten(path);
}

/** Tells those who follow written files, and nobody else. */
export function notifyNoteWritten(path: string): void {
  written.add(path);
  writtenPathListeners.deliverToAll(path, reportVaultError);
}

function mayBeEvent(path: string): boolean {
  // Without an answer the file is written all the same, and the calendar would rather look once too often.
  const folder = withFallback(() => vaultStore().vaultConfig().eventsFolder.replace(/\/+$/, ''), '');
  return folder === '' || path.startsWith(`${folder}/`);
}

/** Reads the tree, has the host's index agree with the disk, and follows the vault's changes from then on. */
export async function loadVault(): Promise<void> {
  // Until the index is current, listeners would read stale entries. But notes may be open already: nothing is dropped.
  let waiting: readonly WatchEvent[] | null = [];
  try {
    vaultStore().watch((batchText) => {
      const events: unknown = JSON.parse(batchText);
      if (!Array.isArray(events)) return;
      if (waiting) waiting = [...waiting, ...events];
      else fanOutWatchEvents(events);
    });
    refreshTree();
    await vaultStore().reindex({ full: false });
    refreshTree();
    raiseRevision();
  } catch (error) {
    reportVaultError(error);
  }
  const missed = waiting;
  waiting = null;
  if (missed.length > 0) fanOutWatchEvents(missed);
}
