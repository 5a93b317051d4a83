/** Who gives the shared text its first content, and what becomes of the text of those who come later. */

import * as Y from 'yjs';
import { errorText } from '../../bridge/hostErrors';
import { readMeta } from '../../bridge/indexLookups';
import { sha256Hex } from '../../bridge/sha256';
import { vaultStore } from '../../bridge/vaultStore';
import { reportVaultError } from '../../bridge/vaultTree';
import { diffLines, diffWords } from '../../shared/text/lineDiff';
import { mergeText } from '../../shared/text/mergeText';
import { shiftToWordBoundaries } from '../../shared/text/wordBoundaries';
import { liveRooms, pathInSpace, roomFor } from '../presence/liveRooms';
import { ownAccountId, ownOpenedAt } from '../presence/ownPresence';
import { presenceByRoom } from '../presence/presenceStore';
import { NoteText } from './NoteText';
import type { SharedNote } from './SharedNote';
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

/** The note as this page has it when it joins. */
export interface OwnNote {
  readonly path: string;
  readonly editorText: string;
  readonly savedText: string;
  /** The newest version of the file that the room knows, and all since then was typed on this page. */
  readonly base: string | undefined;
  /** Where there is none: the newest known one that the file has grown from, through whomever. */
  readonly fileBase: string | undefined;
}

/**
 * Fills an empty shared text with the saved text, and puts the unsaved edits on top. Both at once: what others have written on
 * the same seed may be waiting for it, and would move the places of those edits.
 */
export function seedFromNote({ doc }: SharedNote, { editorText, savedText }: OwnNote): void {
  const seed = new Y.Doc({ gc: false });
  const text = seed.get(sharedTextName, NoteText);
  text.insertAs(seedClientId(sha256Hex(savedText)), 0, savedText);
  applyTextChanges(text, shiftToWordBoundaries(savedText, diffLines(savedText, editorText)));
  Y.applyUpdate(doc, Y.encodeStateAsUpdate(seed), coeditExternalOrigin);
  seed.destroy();
}

/**
 * Before the editor takes the room's text: what was typed on this page goes into that text. Both have grown from `common`.
 * Answers what else there is: nothing, a file that is yet to be merged, or a conflict copy. Fails when that can't be written:
 * the editor has the only one.
 */
export function adoptRoomText(
  { text }: SharedNote,
  { path, editorText, savedText, base, fileBase }: OwnNote,
  common = base ?? savedText,
): 'nothing' | 'file' | 'copy' {
  const room = text.toString();
  const merged = mergeText(common, room, editorText);
  if (merged === null) return preserve(path, editorText, overlapReason);
  const isUnseen = base === undefined && merged !== editorText;
  const isCopied = isUnseen && fileBase === undefined && preserve(path, editorText, unseenReason);
  applyFileChanges(text, diffWords(room, merged));
  return isCopied || (isUnseen ? 'file' : 'nothing');
}

function preserve(path: string, text: string, reason: string): 'copy' {
  try {
    const copy = vaultStore().conflictSidecar(path, text, readMeta(path)?.hash ?? '', 'editor');
    reportVaultError(`${path}: ${reason}; it is in ${copy}`);
    return 'copy';
  } catch (error) {
    reportVaultError(`${path}: ${reason}, and it could not be kept (${errorText(error)})`);
    throw error;
  }
}
