/** Who gives the shared text its first content, and what becomes of the text of those who come later. */

import * as Y from 'yjs';
import { errorText } from '../../bridge/hostErrors';
import { readMeta } from '../../bridge/indexLookups';
import { sha256Hex } from '../../bridge/sha256';
import { vaultStore } from '../../bridge/vaultStore';
import { reportVaultError } from '../../bridge/vaultTree';
import { diffLines } from '../../shared/text/lineDiff';
import { rebaseLiveChanges } from '../../shared/text/rebaseChanges';
import { liveRooms, pathInSpace, roomFor } from '../presence/liveRooms';
import { ownAccountId, ownOpenedAt } from '../presence/ownPresence';
import { presenceByRoom } from '../presence/presenceStore';
import type { HashRing } from './hashList';
import { applyFileChanges, applyTextChanges, coeditExternalOrigin, sharedTextName } from './sharedText';

const seedQuietMs = 800;
const seedElderExtraMs = 3000;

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
  readonly elder: boolean;
}

/** "remote": adopt the room's text. "local": seed the room from the own note. */
export function seedingDecision({ elapsed, remote, partial, elder }: SeedingState): 'wait' | 'remote' | 'local' {
  if (remote) return partial ? 'wait' : 'remote';
  return elapsed < seedQuietMs + (elder ? seedElderExtraMs : 0) ? 'wait' : 'local';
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

function isElderPeer(a: Seniority, b: Seniority): boolean {
  return a.openedAt < b.openedAt || (a.openedAt === b.openedAt && a.key < b.key);
}

/** Whether presence tells of somebody who had the note open earlier. */
export function hasElderPeer(path: string, conn: string | null, sessionOpenedAt: number): boolean {
  const room = roomFor(path, liveRooms.peek());
  if (!room) return false;
  const own = { openedAt: ownOpenedAt(path) ?? sessionOpenedAt, key: `${ownAccountId.peek() ?? ''}:${conn ?? ''}` };
  const records = [...(presenceByRoom.peek().get(room.room)?.values() ?? [])];
  return records
    .filter((peer) => peer.conn !== conn && peer.path === pathInSpace(path, room))
    .some((peer) => isElderPeer({ openedAt: peer.openedAt, key: `${peer.account_id}:${peer.conn}` }, own));
}

/** The shared text as it was when the connection was lost. */
export interface LeftText {
  /** In order, each with the Yjs id of its first letter. */
  readonly pieces: readonly { readonly id: Y.ID; readonly text: string }[];
  /** Where the piece stands that was typed last on this page. */
  readonly lastTyped: { readonly from: number; readonly to: number } | undefined;
}

export function leftTextOf(text: Y.Text): LeftText {
  const pieces = [];
  let lastTyped: { from: number; to: number; clock: number } | undefined;
  let from = 0;
  for (let item = text._start; item; item = item.right) {
    if (item.deleted || !(item.content instanceof Y.ContentString)) continue;
    const { client, clock } = item.id;
    const to = from + item.length;
    if (client === text.doc?.clientID && clock >= (lastTyped?.clock ?? 0)) lastTyped = { from, to, clock };
    pieces.push({ id: item.id, text: item.content.str });
    from = to;
  }
  return { pieces, lastTyped };
}

/** The note as this page has it when it joins. */
export interface OwnNote {
  readonly path: string;
  readonly editorText: string;
  readonly savedText: string;
  /** What this page had on the disk before that, newest first: it saves while it joins. */
  readonly earlierTexts: readonly string[];
  readonly leftText: LeftText | undefined;
}

/** Fills an empty shared text with the saved text, and puts the unsaved edits on top. */
export function seedFromNote(doc: Y.Doc, { editorText, savedText }: OwnNote): true {
  const scratch = new Y.Doc();
  scratch.clientID = seedClientId(sha256Hex(savedText));
  scratch.getText(sharedTextName).insert(0, savedText);
  Y.applyUpdate(doc, Y.encodeStateAsUpdate(scratch), coeditExternalOrigin);
  scratch.destroy();
  const text = doc.getText(sharedTextName);
  applyTextChanges(text, diffLines(text.toString(), editorText));
  return true;
}

/**
 * Before the editor takes the room's text: what only this page has goes into that text, or into a conflict copy. False
 * when something went there.
 */
export function adoptRoomText(text: Y.Text, ring: HashRing, note: OwnNote): boolean {
  const { path, editorText, savedText, earlierTexts, leftText } = note;
  const roomText = text.toString();
  if (editorText === roomText) return true;
  const arrived = leftText && arrivedPart(leftText, text);
  const isKnown = (version: string) => version === '' || version === roomText || ring.has(sha256Hex(version));
  // What the base holds and the room never had, a merge takes as deleted by the others.
  const knownText = leftText ? undefined : [savedText, ...earlierTexts].find(isKnown);
  const base = arrived || (leftText ? withoutLostLetters(leftText, roomText) : (knownText ?? savedText));
  const changes = !leftText && base === editorText ? [] : rebaseLiveChanges(base, roomText, editorText);
  if (!changes) return preserve(path, editorText, overlapReason);
  applyFileChanges(text, changes);
  if (arrived || knownText !== undefined || isKnown(base) || text.toString() === editorText) return true;
  if (!leftText) return preserve(path, editorText, unseenReason);
  const hasDeletions = diffLines(base, roomText).some(({ from, to }) => to > from);
  return !hasDeletions || preserve(path, editorText, overlapReason);
}

/**
 * The last edits before a connection is lost may never arrive: they are merged like those made since. Empty when the room
 * knows nothing of the left text, having been seeded anew.
 */
function arrivedPart({ pieces }: LeftText, { doc }: Y.Text): string {
  const arrived = ({ client, clock }: Y.ID) => Math.max(0, (doc ? Y.getState(doc.store, client) : 0) - clock);
  return pieces.map(({ id, text }) => text.slice(0, arrived(id))).join('');
}

/** A room that was seeded anew has no ids to tell by: where it lacks just the letters typed last, they never arrived. */
function withoutLostLetters({ pieces, lastTyped }: LeftText, roomText: string): string {
  const left = pieces.map(({ text }) => text).join('');
  if (!lastTyped) return left;
  const change = diffLines(left, roomText).find(({ from, to }) => from <= lastTyped.to && lastTyped.to <= to);
  const isLoss = change?.insert === '' && change.to - change.from <= lastTyped.to - lastTyped.from;
  return isLoss ? left.slice(0, change.from) + left.slice(change.to) : left;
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
