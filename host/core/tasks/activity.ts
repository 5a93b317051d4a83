import type { ActivityValue, TaskActivityEntry } from '../../../src/bridge/records/tasks';
import type { FrontmatterValue, NoteMeta } from '../../../src/bridge/records/vault';
import { findFrontmatter } from '../../../src/shared/text/frontmatterBounds';
import { sha256Hex } from '../contentHash';
import { failure } from '../failures';
import { isNote, type NoteIndex } from '../index/noteIndex';
import { isTask } from '../index/noteTypes';
import type { Vault } from '../vault';
import { isLastOfMonth } from './recurrence';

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

const activityFolder = '.orvu/activity';
const decoder = new TextDecoder();
const headSize = 20_000;

const isFileName = (id: unknown): id is string => typeof id === 'string' && /^(?!\.\.?$)[^/\\\0]+$/.test(id);

/** An id is free text of a note. */
function logPath(id: string): string {
  if (!isFileName(id)) throw failure(`no activity can be kept under the id ${id}`);
  return `${activityFolder}/${id}`;
}

/** How sync programs go on after a file's name when they keep a second version of it: " (conflict)", ".sync-conflict-…". */
const conflictMark = /^[ ._-].*conflict/i;

const timeOf = (line: string) => /"at":"([^"]*)"/.exec(line)?.[1] ?? '';

/**
 * Two devices that both added to a log leave two of them after a sync. Nobody sees the second one, so its lines count as
 * well.
 */
function logText(vault: Vault, id: string): string {
  const path = logPath(id);
  const own = vault.stat(path) ? vault.text(path) : '';
  const copies = [...vault.all(activityFolder)]
    .map(([other]) => other)
    .filter((other) => other.startsWith(path) && conflictMark.test(other.slice(path.length)));
  if (copies.length === 0) return own;
  const lines = new Set([own, ...copies.map((copy) => vault.text(copy))].flatMap((text) => text.split('\n')));
  return [...lines]
    .filter(Boolean)
    .sort((a, b) => (timeOf(a) < timeOf(b) ? -1 : Number(timeOf(a) > timeOf(b))))
    .join('\n');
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

/** The log of a task's note. One without an id has only what `keepMeantDays` kept. */
export function activityOf(vault: Vault, meta: NoteMeta): TaskActivityEntry[] {
  return readActivity(vault, logIdOf(meta));
}

const idOf = ({ frontmatter }: NoteMeta) => activityValue(frontmatter.id);

function logIdOf(meta: NoteMeta): string {
  const id = idOf(meta);
  return isFileName(id) ? id : `path ${sha256Hex(new TextEncoder().encode(meta.path)).slice(0, 16)}`;
}

/**
 * A task without an id has no log. When it has moved on to the last day of a month, only where it came from tells which
 * day it stands for, so that alone is kept.
 */
export function keepMeantDays(vault: Vault, before: NoteMeta, dates: Readonly<Record<string, unknown>>): void {
  if (isFileName(idOf(before))) return;
  const at = new Date().toISOString();
  const entries = ['due', 'scheduled'].flatMap((key): TaskActivityEntry[] => {
    const to = dates[key];
    if (typeof to !== 'string' || !isLastOfMonth(to.slice(0, 10))) return [];
    return [{ at, kind: 'changed', key, from: activityValue(before.frontmatter[key]), to }];
  });
  appendActivity(vault, logIdOf(before), entries);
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
