import type { ActivityValue, TaskActivityEntry } from '../../../src/bridge/records/tasks';
import type { FrontmatterValue, NoteMeta } from '../../../src/bridge/records/vault';
import { findFrontmatter } from '../../../src/shared/text/frontmatterBounds';
import { failure } from '../failures';
import { isNote, type NoteIndex } from '../index/noteIndex';
import { isTask } from '../index/noteTypes';
import type { Vault } from '../vault';

const recordedKeys = [
  'status',
  'priority',
  'due',
  'scheduled',
  'recurrence',
  'flagged',
  'archived',
  'contexts',
  'projects',
  'group',
];

const decoder = new TextDecoder();
const headSize = 20_000;

const isFileName = (id: unknown): id is string => typeof id === 'string' && /^(?!\.\.?$)[^/\\\0]+$/.test(id);

/** An id is free text of a note. */
function logPath(id: string): string {
  if (!isFileName(id)) throw failure(`no activity can be kept under the id ${id}`);
  return `.orvu/activity/${id}`;
}

function logText(vault: Vault, id: string): string {
  const path = logPath(id);
  return vault.stat(path) ? vault.text(path) : '';
}

function entryOf(line: string): TaskActivityEntry[] {
  try {
    const entry = JSON.parse(line);
    return typeof entry.at === 'string' && ['created', 'comment', 'changed'].includes(entry.kind) ? [entry] : [];
  } catch {
    return [];
  }
}

/** Oldest first. A damaged line is passed over, and stays in the file. */
export function readActivity(vault: Vault, id: string): TaskActivityEntry[] {
  return logText(vault, id).split('\n').flatMap(entryOf);
}

/** The log of a task's note; nothing without an id that one can be kept under. */
export function activityOf(vault: Vault, meta: NoteMeta): TaskActivityEntry[] {
  const id = activityValue(meta.frontmatter.id);
  return isFileName(id) ? readActivity(vault, id) : [];
}

/** One line of JSON for each entry. */
export function appendActivity(vault: Vault, id: string, entries: readonly TaskActivityEntry[]): void {
  if (entries.length === 0) return;
  const lines = [logText(vault, id).trimEnd(), ...entries.map((entry) => JSON.stringify(entry))];
  vault.write(logPath(id), `${lines.filter(Boolean).join('\n')}\n`);
}

function activityValue(value: FrontmatterValue | undefined): ActivityValue {
  if (!value || value.t === 'null' || value.t === 'object') return null;
  if (value.t === 'list') return value.v.flatMap((item) => activityValue(item) ?? []).map(String);
  return value.t === 'bool' ? value.v : String(value.v);
}

function changesBetween(before: NoteMeta, after: NoteMeta): TaskActivityEntry[] {
  const at = new Date().toISOString();
  return recordedKeys.flatMap((key) => {
    const from = activityValue(before.frontmatter[key]);
    const to = activityValue(after.frontmatter[key]);
    return JSON.stringify(from) === JSON.stringify(to) ? [] : { at, kind: 'changed', key, from, to };
  });
}

/** A long note is decoded only as far as its properties go. */
function mayHaveId(bytes: Uint8Array): boolean {
  const head = findFrontmatter(decoder.decode(bytes.subarray(0, headSize)));
  return head !== null && (!head.closed || /^["']?id["']?[ \t]*:/m.test(head.yaml));
}

/** Keeps the log of every task that has an id, whichever method writes its note. */
export function recordActivity(vault: Vault, index: NoteIndex): void {
  vault.onWrite((path, bytes) => {
    // Most saves are of other notes, which needn't be parsed for this.
    if (!isNote(path) || !mayHaveId(bytes)) return null;
    const before = index.meta(path);
    return () => {
      const meta = index.meta(path);
      const id = activityValue(meta?.frontmatter.id);
      if (!meta || !isTask({ meta }) || !isFileName(id)) return;
      const created: TaskActivityEntry = {
        at: new Date(before?.ctime_ms ?? Date.now()).toISOString(),
        kind: 'created',
      };
      const changes = before?.fm_ok ? changesBetween(before, meta) : [];
      appendActivity(vault, id, vault.stat(logPath(id)) ? changes : [created, ...changes]);
    };
  });
}
