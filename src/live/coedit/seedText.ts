/** Who gives the shared text its first content, and what becomes of the text of those who come later. */

import * as Y from 'yjs';
import { errorText } from '../../bridge/hostErrors';
import { readMeta } from '../../bridge/indexLookups';
import { sha256Hex } from '../../bridge/sha256';
import { vaultStore } from '../../bridge/vaultStore';
import { reportVaultError } from '../../bridge/vaultTree';
import { liveRooms, pathInSpace, roomFor } from '../presence/liveRooms';
import { ownAccountId, ownOpenedAt } from '../presence/ownPresence';
import { presenceByRoom } from '../presence/presenceStore';
import type { FreshDeletions } from './FreshDeletions';
import type { RecentHashes } from './hashList';
import { mergeText } from './mergeText';
import { applyFileChanges, applyTextChanges, coeditExternalOrigin, sharedTextName } from './sharedText';

const seedQuietMs = 800;
const earlierPeerExtraMs = 3000;

const overlapReason = 'your text overlaps what others typed';
const unseenReason = 'the note on disk had text nobody in the live note has seen';

export interface SeedingState {
  /** Milliseconds since the join. */
  readonly elapsed: number;
  /** Whether content has come from the room. */
  readonly remote: boolean;
  /** Whether that content still waits for missing pieces. */
  readonly partial: boolean;
  /** Whether somebody else is more likely to seed. */
  readonly earlierPeer: boolean;
}

/** "remote": adopt the room's text. "local": seed the room from the own note. */
export function seedingDecision({ elapsed, remote, partial, earlierPeer }: SeedingState): 'wait' | 'remote' | 'local' {
  if (remote) return partial ? 'wait' : 'remote';
  return elapsed < seedQuietMs + (earlierPeer ? earlierPeerExtraMs : 0) ? 'wait' : 'local';
}

/** The Yjs client under which a text with this hash is seeded: equal seeds of two people then merge into one. */
export function seedClientId(hash: string): number {
  return Number.parseInt(hash.slice(0, 8), 16) & 0x7fffffff || 1;
}

interface Seniority {
  readonly openedAt: number;
  /** Account id and connection id, joined by a colon. */
  readonly key: string;
}

function isEarlierPeer(a: Seniority, b: Seniority): boolean {
  return a.openedAt < b.openedAt || (a.openedAt === b.openedAt && a.key < b.key);
}

/** Whether presence tells of somebody who had the note open earlier. */
export function hasEarlierPeer(path: string, conn: string | null, sessionOpenedAt: number): boolean {
  const room = roomFor(path, liveRooms.peek());
  if (!room) return false;
  const own = { openedAt: ownOpenedAt(path) ?? sessionOpenedAt, key: `${ownAccountId.peek() ?? ''}:${conn ?? ''}` };
  const records = [...(presenceByRoom.peek().get(room.room)?.values() ?? [])];
  return records
    .filter((peer) => peer.conn !== conn && peer.path === pathInSpace(path, room))
    .some((peer) => isEarlierPeer({ openedAt: peer.openedAt, key: `${peer.account_id}:${peer.conn}` }, own));
}

/** The note as this page had it when the connection was lost. Its last edits may never have reached the others. */
export interface LeftNote {
  readonly text: Y.Text;
  /** As those of `OwnNote`. */
  readonly savedTexts: readonly [string, ...string[]];
  readonly deletions: FreshDeletions;
}

/** The note as this page has it when it joins. */
export interface OwnNote {
  readonly path: string;
  readonly editorText: string;
  /** What this page has had on the disk, newest first: it saves while it is on its own. */
  readonly savedTexts: readonly [string, ...string[]];
  readonly left: LeftNote | undefined;
}

/** Fills an empty shared text with the saved text, and puts the unsaved edits on top. */
export function seedFromNote(doc: Y.Doc, { editorText, savedTexts: [savedText] }: OwnNote): true {
  const scratch = new Y.Doc();
  scratch.clientID = seedClientId(sha256Hex(savedText));
  scratch.getText(sharedTextName).insert(0, savedText);
  Y.applyUpdate(doc, Y.encodeStateAsUpdate(scratch), coeditExternalOrigin);
  scratch.destroy();
  const text = doc.getText(sharedTextName);
  applyTextChanges(text, mergeText(text, { text: savedText, isKnown: true }, editorText) ?? []);
  return true;
}

/**
 * Before the editor takes the room's text: what only this page has goes into that text. Each text that it had on the disk
 * meanwhile goes in, too: the others may have read it there, words that were deleted again included. False when a text went
 * into a conflict copy instead.
 */
export function adoptRoomText(doc: Y.Doc, recentHashes: RecentHashes, note: OwnNote): boolean {
  const { path, editorText, savedTexts } = note;
  const text = doc.getText(sharedTextName);
  const arrived = note.left ? arrivedText(note.left.text, doc) : '';
  const left = arrived === '' ? undefined : note.left;
  const deletedByOthers = Y.createDeleteSetFromStructStore(doc.store);
  const isNews = (letter: Y.ID) => Y.isDeleted(deletedByOthers, letter) && !left?.deletions.has(letter);
  left?.deletions.repeatIn(doc);
  const isKnown = (saved: string) => recentHashes.has(sha256Hex(saved));
  const isSavedByOthers = (version: string, since: string) =>
    savedTexts.includes(version) && isKnown(since) && recentHashes.has(sha256Hex(version), sha256Hex(since));
  const wasSavedThen = (_: string, at: number) =>
    savedTexts.slice(at).every((saved, i) => saved === left?.savedTexts[i]);
  const baseAt = savedTexts.findIndex(left ? wasSavedThen : isKnown);
  const since = baseAt < 0 ? savedTexts : savedTexts.slice(0, baseAt);
  let base = left ? arrived : savedTexts[baseAt];
  const versions = [...(left ? [left.text.toString()] : []), ...since.toReversed(), editorText];
  for (const [index, version] of versions.entries()) {
    const before = index === 1 ? left?.savedTexts[0] : versions[index - 1];
    // What it lacks was not deleted here: the editor has only followed its file.
    if (left && before !== undefined && isSavedByOthers(version, before)) {
      base = version;
      continue;
    }
    const from = base === undefined ? null : { text: base, isKnown: true };
    const changes = mergeText(text, from, version, isNews);
    if (!changes) return preserve(path, editorText, overlapReason);
    const shared = version.length - changes.reduce((sum, { insert }) => sum + insert.length, 0);
    const isAnotherText = !from && 2 * shared < Math.min(version.length, text.length);
    if (isAnotherText) return preserve(path, editorText, unseenReason);
    applyFileChanges(text, changes);
    base = version;
  }
  return true;
}

/** The part of a text that another document of the same note has had, whatever became of it there. */
function arrivedText(text: Y.Text, doc: Y.Doc): string {
  let arrived = '';
  for (let item = text._start; item; item = item.right) {
    const { client, clock } = item.id;
    if (!item.deleted && item.content instanceof Y.ContentString)
      arrived += item.content.str.slice(0, Math.max(0, Y.getState(doc.store, client) - clock));
  }
  return arrived;
}

function preserve(path: string, text: string, reason: string): false {
  try {
    const copy = vaultStore().conflictSidecar(path, text, readMeta(path)?.hash ?? '', 'editor');
    reportVaultError(`${path}: ${reason}; it is in ${copy}`);
  } catch (error) {
    reportVaultError(`${path}: ${reason}, and it could not be kept (${errorText(error)})`);
  }
  return false;
}
