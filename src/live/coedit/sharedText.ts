import * as Y from 'yjs';
import { cutsPair, type TextChange } from '../../shared/text/textChanges';
import { fnv1a } from '../../shared/text/textHues';
import { shiftToWordBoundaries } from '../../shared/text/wordBoundaries';
import { lateIds, type NoteText } from './NoteText';

/** The name of the note's text in its Yjs document. */
export const sharedTextName = 'md';

/** Marks updates from the room. They are never sent back. */
export const coeditRemoteOrigin = Symbol('coedit-remote');

/** Marks updates made from the file or a whole text. They are sent like typing, but can't be undone. */
export const coeditExternalOrigin = Symbol('coedit-external');

/** Marks the removal of the carets of a connection that has left. */
export const coeditGoneOrigin = Symbol('coedit-gone');

/** Applies changes, given in the positions of the text before them, as one update of the external origin. */
export function applyTextChanges(
  text: Y.Text,
  changes: readonly TextChange[],
  insertText = (at: number, insert: string) => text.insert(at, insert),
): void {
  if (changes.length === 0) return;
  text.doc?.transact(() => {
    for (const { from, to, insert } of [...changes].reverse()) {
      if (to > from) text.delete(from, to - from);
      if (insert !== '') insertText(from, insert);
    }
  }, coeditExternalOrigin);
}

/**
 * Applies what a changed file brings as one update of the external origin. Several people may find that change at once. As
 * with the seed, each insertion gets a client id that follows from its text and place, so all of them make the same item and
 * it stands only once.
 */
export function applyFileChanges(text: NoteText, changes: readonly TextChange[]): void {
  const before = text.toString();
  const wide = widenDeletions(before, shiftToWordBoundaries(before, changes));
  applyTextChanges(text, wide, (at, insert) => insertOnce(text, at, insert));
}

/**
 * Two texts don't always tell which of several equal words went. Should the real deletion still come through the room, two
 * would be missing. So all that it may have covered is replaced.
 */
function widenDeletions(text: string, changes: readonly TextChange[]): TextChange[] {
  let start = 0;
  return changes.map((change, index) => {
    let { from, to } = change;
    const length = to - from;
    if (length > 0 && change.insert === '') {
      const end = changes[index + 1]?.from ?? text.length;
      while (from > start && text[from - 1] === text[from - 1 + length]) from--;
      while (to < end && text[to] === text[to - length]) to++;
      if (to - from < 2 * length) [from, to] = [change.from, change.to];
      if (cutsPair(text, from)) from++;
      if (cutsPair(text, to)) to--;
    }
    start = to;
    return { from, to, insert: text.slice(from, change.from) + change.insert + text.slice(change.to, to) };
  });
}

function insertOnce(text: NoteText, at: number, insert: string): void {
  const derivedId = lateIds + fnv1a(JSON.stringify([originsAt(text, at), insert]));
  if (text.doc?.store.clients.has(derivedId)) text.insert(at, insert);
  else text.insertAs(derivedId, at, insert);
}

/** The characters that Yjs ties an insertion to: the next one that stands, and the one before it, deleted or not. */
function originsAt(text: Y.Text, at: number): readonly [left: Y.ID | null, right: Y.ID | null] {
  let left: Y.ID | null = null;
  let offset = at;
  for (let item = text._start; item; item = item.right) {
    const length = item.deleted || !item.countable ? 0 : item.length;
    if (offset < length) {
      const { client, clock } = item.id;
      return [offset === 0 ? left : Y.createID(client, clock + offset - 1), Y.createID(client, clock + offset)];
    }
    offset -= length;
    left = item.lastId;
  }
  return [left, null];
}
