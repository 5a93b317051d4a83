import * as Y from 'yjs';
import { alignTyping, letterGain, type Typing } from '../../shared/text/alignTyping';
import { lineEnd, lineStart } from '../../shared/text/lineBounds';
import { diffLines } from '../../shared/text/lineDiff';
import { rebaseChanges } from '../../shared/text/rebaseChanges';
import { type TextChange, withChanges } from '../../shared/text/textChanges';
import {
  isInsideToken,
  isInsideWord,
  shiftDeletionToWordBoundary,
  shiftToWordBoundaries,
} from '../../shared/text/wordBoundaries';
import { mergeTaskMarks, withTaskMarks } from './taskMarks';

/** What a foreign text has grown from. */
export interface MergeBase {
  readonly text: string;
  /** Whether the room has had all of it: what it lacks now, it has deleted. */
  readonly isKnown: boolean;
}

/** Letters of a foreign text, and those that it lacks of its base. */
interface Segment {
  readonly kind: 'kept' | 'inserted' | 'deleted';
  readonly text: string;
}

/** The parts of two texts that stand in the same place and differ, with a line around them that both have. */
interface Region {
  readonly from: number;
  readonly to: number;
  readonly theirFrom: number;
  readonly theirTo: number;
}

/** Up to this product of lengths a region is compared letter by letter. */
const largestRegion = 2_000_000;

const phraseEnd = /[\n.:;!?)\]}]/;

const listMark = /^[ \t>]*(?:[-*+]|\d+[.)]) (?:\[.\] )?/;

/**
 * The changes that bring a foreign text into the shared one: a file that somebody saved, or an editor that was not bound.
 * Much of it may have come through the room already. So it is not compared with the shared text as it reads, but with all that
 * was ever typed there, piece by piece. What no piece accounts for is new; what the base had and the foreign text lacks goes;
 * all else stays. Null when that can't be told.
 */
export function mergeText(
  text: Y.Text,
  base: MergeBase | null,
  theirs: string,
  isFreshlyDeleted: (letter: Y.ID) => boolean = () => true,
): TextChange[] | null {
  const mine = text.toString();
  if (mine === theirs) return [];
  const isOldMark = (at: number, mark: string) => {
    const typed = typedBetween(text, at - 1, at + 2, isFreshlyDeleted);
    return Array.from(typed.text).some(
      (letter, place) => letter === mark && !typed.stands[place] && !typed.isGone[place],
    );
  };
  const marks = mergeTaskMarks(mine, base?.text ?? '', theirs, isOldMark);
  const words = mergeWords(text, base && { ...base, text: marks.base }, marks.theirs, isFreshlyDeleted);
  return words && withTaskMarks(mine, words, marks.changed);
}

function mergeWords(
  text: Y.Text,
  base: MergeBase | null,
  theirs: string,
  isFreshlyDeleted: (letter: Y.ID) => boolean,
): TextChange[] | null {
  const mine = text.toString();
  if (mine === theirs) return [];
  const segments = segmentsOf(base?.text ?? '', theirs);
  const changes: TextChange[] = [];
  for (const region of regionsOf(mine, theirs)) {
    const found = cut(segments, region.theirFrom, region.theirTo);
    const typed = typedBetween(text, region.from, region.to, isFreshlyDeleted);
    const length = found.reduce((sum, segment) => sum + segment.text.length, 0);
    if (typed.text.length * length > largestRegion) return base && rebaseChanges(base.text, mine, theirs);
    const merge = (pieces: readonly Segment[]) => mergeRegion(typed, region.from, pieces, base?.isKnown ?? false);
    const merged = merge(found);
    if (!merged) return null;
    const isReplaced = found.some(({ kind }, at) => kind === 'inserted' && found[at - 1]?.kind === 'deleted');
    const other = isReplaced && countInserted(merged) > 0 ? merge(deletedLast(found)) : null;
    const better = other && countInserted(other) < countInserted(merged) ? other : merged;
    changes.push(...withGaps(mine, better).map((change) => spaced(mine, change)));
  }
  return changes;
}

/**
 * Merges two texts without a room: what `mine` has beyond the base was typed here, or came through a room that is away. Null
 * when the edits overlap.
 */
export function mergeWithoutRoom(base: string, mine: string, theirs: string): string | null {
  const marks = mergeTaskMarks(mine, base, theirs, () => false);
  // A comparison doesn't tell whether the space before a new word came with it, or the one behind.
  const merges = [false, true].flatMap((isSpaceFirst) => {
    const doc = new Y.Doc({ gc: false });
    const text = retyped(doc, marks.base, mine, isSpaceFirst);
    const changes = mergeWords(text, { text: marks.base, isKnown: true }, marks.theirs, () => true);
    doc.destroy();
    return changes ? [withTaskMarks(mine, changes, marks.changed)] : [];
  });
  const [best] = merges.sort((a, b) => countInserted(a) - countInserted(b));
  return best ? withChanges(mine, best) : null;
}

/** A text as if somebody had made it from its base, word by word: another may have gone on with any of them. */
function retyped(doc: Y.Doc, base: string, mine: string, isSpaceFirst: boolean): Y.Text {
  const text = doc.getText();
  text.insert(0, base);
  let at = 0;
  for (const { kind, text: letters } of segmentsOf(base, mine)) {
    doc.clientID++;
    if (kind === 'deleted') text.delete(at, letters.length);
    if (kind === 'inserted') {
      const isShifted = isSpaceFirst && letters.endsWith(' ') && mine.charAt(at - 1) === ' ';
      const typed = isShifted ? ` ${letters.slice(0, -1)}` : letters;
      let end = isShifted ? at - 1 : at;
      // New lines are whole: many begin alike.
      const isLine = typed.includes('\n') || listMark.test(typed);
      for (const word of isLine ? [typed] : (typed.match(/ *[^ ]+ *$| *[^ ]+| +/g) ?? [])) {
        doc.clientID++;
        text.insert(end, word);
        end += word.length;
      }
    }
    if (kind !== 'deleted') at += letters.length;
  }
  return text;
}

function segmentsOf(base: string, theirs: string): Segment[] {
  const segments: Segment[] = [];
  const changes = shiftToWordBoundaries(base, diffLines(base, theirs));
  let at = 0;
  changes.forEach((change, index) => {
    const { from, to, insert } = shiftDeletionToWordBoundary(base, change, at);
    // Of a line with several edits this comparison sees only one, from the first to the last.
    const isReplaced = (insert !== '' && to > from) || tearsWords(base, from, to, insert || base.slice(from, to));
    const start = isReplaced ? Math.max(at, lineStart(base, from)) : from;
    const end = isReplaced ? Math.min(changes[index + 1]?.from ?? base.length, lineEnd(base, to)) : to;
    segments.push({ kind: 'kept', text: base.slice(at, start) });
    const inserted = base.slice(start, from) + insert + base.slice(to, end);
    segments.push(...finerSegments(base.slice(start, end), inserted));
    at = end;
  });
  segments.push({ kind: 'kept', text: base.slice(at) });
  return segments.filter(({ text }) => text !== '');
}

/** "[7]" has not grown to "[20][17]" from within. */
function tearsWords(base: string, from: number, to: number, span: string): boolean {
  const isInside = isInsideToken(base, from) || isInsideToken(base, to);
  return isInside && Array.from(span).some((_, at) => at > 0 && isWordEdge(span, at));
}

function finerSegments(removed: string, inserted: string): Segment[] {
  if (removed === '' || inserted === '' || removed.length * inserted.length > largestRegion) {
    return [
      { kind: 'deleted', text: removed },
      { kind: 'inserted', text: inserted },
    ];
  }
  const places = alignTyping(asWords(inserted), asWords(removed), () => 2 * letterGain);
  keepWholeWords(places, inserted, removed);
  keepListMarksWithWords(places, inserted, removed);
  const segments: Segment[] = [];
  let [start, next] = [0, 0];
  for (let at = 0; at <= inserted.length; at++) {
    const place = at < inserted.length ? (places[at] ?? -1) : removed.length;
    if (place < 0) continue;
    // In this order, as Yjs has them.
    segments.push({ kind: 'deleted', text: removed.slice(next, place) });
    segments.push({ kind: 'inserted', text: inserted.slice(start, at) });
    segments.push({ kind: 'kept', text: inserted.slice(at, at + 1) });
    [start, next] = [at + 1, place + 1];
  }
  return segments;
}

/** "cow" in the place of "cat" has kept nothing of it. */
function keepWholeWords(places: Int32Array, inserted: string, removed: string): void {
  const isSeam = (at: number) => isWordEdge(inserted, at) && isWordEdge(removed, places[at] ?? 0);
  for (let start = 0; start < places.length; ) {
    let end = start + 1;
    const place = places[start] ?? -1;
    while (place >= 0 && places[end] === place + end - start) end++;
    if (place >= 0) {
      const last = place + end - start;
      let [from, to] = [start, end];
      while (from < to && !isSeam(from)) from++;
      while (to > from && !(isWordEdge(inserted, to) && isWordEdge(removed, last - (end - to)))) to--;
      places.fill(-1, start, from);
      places.fill(-1, to, end);
    }
    start = end;
  }
}

/** Many lines of a list begin alike: "- [ ] " has been kept only with words behind it, and then with theirs. */
function keepListMarksWithWords(places: Int32Array, inserted: string, removed: string): void {
  const isKept = (place: number) => place >= 0;
  let last = -1;
  for (const { 0: line, index: start } of inserted.matchAll(/.+/g)) {
    const mark = listMark.exec(line)?.[0] ?? '';
    const words = places.subarray(start + mark.length, start + line.length);
    const kept = words.find(isKept);
    const from = kept === undefined ? -1 : lineStart(removed, kept);
    if (kept === undefined && words.length > 0) places.fill(-1, start, start + mark.length);
    if (from > last && removed.slice(from, kept).startsWith(mark))
      for (let at = 0; at < mark.length; at++) places[start + at] = from + at;
    last = words.findLast(isKept) ?? last;
  }
}

function isWordEdge(text: string, at: number): boolean {
  return /^$|[\s.,:;!?]/.test(text.charAt(at)) || /^\s?$/.test(text.charAt(at - 1)) || beginsPhrase(text, at);
}

function asWords(text: string): Typing {
  return {
    text,
    starts: Array.from(
      { length: text.length + 1 },
      (_, at) => /^\s?$/.test(text.charAt(at - 1)) || beginsPhrase(text, at),
    ),
  };
}

function regionsOf(mine: string, theirs: string): Region[] {
  const regions: Region[] = [];
  let shift = 0;
  for (const { from, to, insert } of diffLines(mine, theirs)) {
    const start = lineStart(mine, lineStart(mine, from) - 1);
    const end = lineEnd(mine, lineEnd(mine, to));
    const last = regions.at(-1);
    const grown = shift + insert.length - (to - from);
    if (last && start <= last.to) regions.pop();
    const [first, theirFirst] = last && start <= last.to ? [last.from, last.theirFrom] : [start, start + shift];
    regions.push({ from: first, to: end, theirFrom: theirFirst, theirTo: end + grown });
    shift = grown;
  }
  return regions;
}

/** The segments between two places of the foreign text, with what was deleted there. */
function cut(segments: readonly Segment[], from: number, to: number): Segment[] {
  const within: Segment[] = [];
  let at = 0;
  for (const { kind, text } of segments) {
    const end = kind === 'deleted' ? at : at + text.length;
    if (kind === 'deleted' && at >= from && at <= to) within.push({ kind, text });
    if (kind !== 'deleted' && end > from && at < to)
      within.push({ kind, text: text.slice(Math.max(0, from - at), to - at) });
    at = end;
  }
  return within;
}

/** What was ever typed between two places of the shared text. */
interface Typed extends Typing {
  /** For each letter, whether it is still there. */
  readonly stands: readonly boolean[];
  /** Whether it was deleted so long ago that who writes it now means it. */
  readonly isGone: readonly boolean[];
}

/** Where somebody may have begun or stopped, though one seed or one person wrote it all. */
function beginsPhrase(text: string, at: number): boolean {
  if (text.charAt(at) === '\n') return true;
  const before = text.charAt(text.charAt(at - 1) === ' ' ? at - 2 : at - 1);
  if (!phraseEnd.test(before) || /[\s.,:;!?)\]}]/.test(text.charAt(at))) return false;
  const start = lineStart(text, at);
  return at === start || listMark.exec(text.slice(start, at))?.[0].length !== at - start;
}

function typedBetween(text: Y.Text, from: number, to: number, isFreshlyDeleted: (letter: Y.ID) => boolean): Typed {
  let typed = '';
  const starts: boolean[] = [];
  const stands: boolean[] = [];
  const isGone: boolean[] = [];
  let at = 0;
  let next: Y.ID | null = null;
  for (let item = text._start; item && at <= to; item = item.right) {
    if (!(item.content instanceof Y.ContentString)) continue;
    const { str } = item.content;
    const { client, clock } = item.id;
    const isInside = item.deleted && (at > from || from === 0) && (at < to || to === text.length);
    const [first, last] = item.deleted
      ? [0, isInside ? str.length : 0]
      : [Math.max(0, from - at), Math.min(str.length, to - at)];
    if (first < last) {
      const isSamePiece = next?.client === client && next.clock === clock + first && stands.at(-1) === !item.deleted;
      let isLost = false;
      for (let letter = first; letter < last; letter++) {
        const isPhrase = beginsPhrase(str, letter);
        if (letter === first || isPhrase)
          isLost = item.deleted && !isFreshlyDeleted(Y.createID(client, clock + letter));
        starts.push((letter === first && !isSamePiece) || isPhrase);
        stands.push(!item.deleted);
        isGone.push(isLost);
      }
      typed += str.slice(first, last);
      next = Y.createID(client, clock + last);
    }
    if (!item.deleted) at += str.length;
  }
  return { text: typed, starts: [...starts, true], stands, isGone };
}

/**
 * A deleted piece of which the foreign text has only some letters is another word that looks alike, and one that was deleted
 * long ago has been written anew.
 */
function forgetRewritten(places: Int32Array, { starts, stands, isGone }: Typed, isSure: (at: number) => boolean): void {
  for (let start = 0; start < places.length; ) {
    const place = places[start] ?? -1;
    let end = start + 1;
    if (place >= 0 && !stands[place] && !isSure(start)) {
      while (places[end] === place + end - start && !starts[place + end - start] && !isSure(end)) end++;
      if (isGone[place] || !starts[place] || !starts[place + end - start]) places.fill(-1, start, end);
    }
    start = end;
  }
}

/** Who has deleted "[11]" doesn't mean the letters that "[12]" has in common with it. */
function spareTornWords(places: Int32Array, { text, starts }: Typed, isDeleted: (at: number) => boolean): void {
  const isTorn = (place: number) => !starts[place] && isInsideToken(text, place);
  for (let start = 0; start < places.length; ) {
    const place = places[start] ?? -1;
    let end = start + 1;
    while (place >= 0 && places[end] === place + end - start) end++;
    if (place >= 0 && (isTorn(place) || isTorn(place + end - start))) {
      for (let letter = start; letter < end; letter++) if (isDeleted(letter)) places[letter] = -1;
    }
    start = end;
  }
}

/** A text doesn't tell whether its new words stood before or behind those that it lacks. */
function deletedLast(segments: readonly Segment[]): Segment[] {
  const swapped: Segment[] = [];
  for (const segment of segments) {
    const last = swapped.at(-1);
    if (segment.kind === 'inserted' && last?.kind === 'deleted') swapped.splice(-1, 1, segment, last);
    else swapped.push(segment);
  }
  return swapped;
}

function countInserted(changes: readonly TextChange[]): number {
  return changes.reduce((sum, { insert }) => sum + insert.length, 0);
}

/** With what stands around its new letters in the foreign text. */
interface PlacedChange extends TextChange {
  readonly lead: string;
  readonly trail: string;
}

/** Where something was typed between a deleted word and the gap that went with it, the gap on the word's other side goes. */
function withGaps(mine: string, changes: readonly PlacedChange[]): PlacedChange[] {
  const joined = changes.map(({ from, to, insert, lead, trail }) => {
    const gap = insert === '' ? mine.slice(from, to) : '';
    const isMeant = /\S$/.test(lead) && /^\S/.test(trail);
    return /^\s+$/.test(gap) && !isMeant && /\S\S/.test(mine.charAt(from - 1) + mine.charAt(to)) ? gap : '';
  });
  return changes.flatMap((change, index) => {
    const { from, to, insert } = change;
    const [before = '', own, after = ''] = [joined[index - 1], joined[index], joined[index + 1]];
    if (own) return [];
    if (insert !== '') return change;
    if (after && mine.startsWith(after, to) && /^\s?$/.test(mine.charAt(from - 1)))
      return { ...change, to: to + after.length };
    if (before && mine.slice(0, from).endsWith(before) && /^\s?$/.test(mine.charAt(to)))
      return { ...change, from: from - before.length };
    return change;
  });
}

/** What stood apart in the foreign text still does, also where something else was typed or deleted meanwhile. */
function spaced(mine: string, { from, to, insert, lead, trail }: PlacedChange): TextChange {
  if (insert === '') return { from, to, insert };
  const isNewJoint = isInsideWord(mine.charAt(from - 1) + insert, 1) && !isInsideWord(lead + insert, lead.length);
  const before = gapBetween(mine.charAt(from - 1), insert, isNewJoint && /\S$/.test(lead) ? ' ' : lead, /\r?\n$|\s$/);
  const after = gapBetween(insert, mine.charAt(to), trail, /^\r?\n|^\s/);
  return { from, to, insert: before + insert + after };
}

function gapBetween(left: string, right: string, around: string, gap: RegExp): string {
  if (!/\S$/.test(left) || !/^\S/.test(right)) return '';
  return gap.exec(around)?.[0] ?? '';
}

/**
 * Whether a new word stands before or behind one that the room has deleted is chance there. Where it would count as new for
 * that alone, the deleted one is left out.
 */
function alignWithRoom(found: Typing, typed: Typed, isSure: (letter: number) => boolean): Int32Array {
  const gainOf = (letter: number) => (isSure(letter) ? 5 : 1) * letterGain;
  const places = alignTyping(found, typed, gainOf);
  const countNew = (of: Int32Array) => of.reduce((sum, place, letter) => sum + Number(place < 0 && !isSure(letter)), 0);
  const gone = countNew(places) > 0 ? deletedWords(places, found.text, typed, isSure) : new Map<number, number>();
  if (gone.size === 0) return places;
  const gonePlaces = new Set(gone.values());
  const [letters, rest] = part(found, (letter) => !gone.has(letter));
  const [restPlaces, typedRest] = part(typed, (place) => !gonePlaces.has(place));
  const others = new Int32Array(places.length).fill(-1);
  alignTyping(rest, typedRest, (at) => gainOf(letters[at] ?? 0)).forEach((place, at) => {
    others[letters[at] ?? 0] = restPlaces[place] ?? -1;
  });
  return countNew(others) < countNew(places) ? others : places;
}

/** The letters of whole words that the foreign text has from its base, and the room has deleted, with their places there. */
function deletedWords(
  places: Int32Array,
  text: string,
  { starts, stands }: Typed,
  isSure: (letter: number) => boolean,
): Map<number, number> {
  const words = new Map<number, number>();
  const isGone = (letter: number) => isSure(letter) && stands[places[letter] ?? -1] === false;
  for (let start = 0; start < places.length; ) {
    const place = places[start] ?? -1;
    let end = start + 1;
    if (isGone(start)) {
      while (places[end] === place + end - start && isGone(end)) end++;
      const isWhole =
        starts[place] && starts[place + end - start] && ![start, end].some((at) => isInsideToken(text, at));
      for (let letter = start; isWhole && letter < end; letter++) words.set(letter, place + letter - start);
    }
    start = end;
  }
  return words;
}

/** The letters of a text that are to stay, by their places, and the text that they make. */
function part({ text, starts }: Typing, stays: (at: number) => boolean): [places: number[], part: Typing] {
  const places = Array.from({ length: text.length }, (_, at) => at).filter(stays);
  const partStarts = places.map((at, index) => starts[at] === true || places[index - 1] !== at - 1);
  return [places, { text: places.map((at) => text[at]).join(''), starts: [...partStarts, true] }];
}

function mergeRegion(
  typed: Typed,
  from: number,
  segments: readonly Segment[],
  isKnown: boolean,
): PlacedChange[] | null {
  const found = segments.map((segment) => segment.text).join('');
  const kinds = segments.flatMap(({ kind, text: letters }) => Array<Segment['kind']>(letters.length).fill(kind));
  const isSure = (letter: number) => isKnown && kinds[letter] !== 'inserted';
  const words = asWords(found);
  // "cat" and the "cow" in its place are not one word.
  const isJoint = (at: number) => at > 0 && kinds[at - 1] !== kinds[at];
  const starts = words.starts.map((isStart, at) => isStart || isJoint(at));
  const places = alignWithRoom({ text: found, starts }, typed, isSure);
  forgetRewritten(places, typed, isSure);
  spareTornWords(places, typed, (letter) => kinds[letter] === 'deleted');
  // New letters stand behind those of the room that the foreign text doesn't know.
  const nextPlaces = [...places, typed.text.length];
  for (let letter = found.length - 1; letter >= 0; letter--) {
    if (places[letter] === -1) nextPlaces[letter] = nextPlaces[letter + 1] ?? 0;
  }
  // Unless only they go on with a word.
  for (let letter = 1; letter < found.length; letter++) {
    if (places[letter] !== -1 || kinds[letter - 1] === 'deleted' || !isInsideWord(found, letter)) continue;
    const place = (nextPlaces[letter - 1] ?? 0) + Number(places[letter - 1] !== -1);
    if (!isInsideWord(typed.text, place)) nextPlaces[letter] = place;
  }
  const changes: PlacedChange[] = [];
  let lead = '';
  const add = (from: number, to: number, insert: string) => {
    const last = changes.at(-1);
    if (last?.to === from) changes[changes.length - 1] = { ...last, to, insert: last.insert + insert, trail: '' };
    else changes.push({ from, to, insert, lead, trail: '' });
  };
  let gap = emptyGap;
  let at = from;
  let passed = 0;
  for (let letter = 0; letter < found.length; letter++) {
    const isNew = places[letter] === -1;
    const place = nextPlaces[letter] ?? 0;
    const stands = !isNew && typed.stands[place] === true;
    const before = at;
    for (; passed < place; passed++) at += Number(typed.stands[passed]);
    if (at > before) gap = { ...gap, hasMine: true, isMineBehindDeleted: gap.hasDeleted };
    if (kinds[letter] === 'deleted') {
      const isMineInside = gap.isMineInside || gap.isMineBehindDeleted;
      const isMineInWord = gap.isMineInWord || (gap.isMineBehindDeleted && isInsideWord(typed.text, place));
      gap = { ...gap, hasDeleted: true, isMineInside, isMineInWord, isDeletedByBoth: gap.isDeletedByBoth || !stands };
      if (stands) add(at, at + 1, '');
    } else if (stands) {
      // Where both have grown from the same new words, they had the deletion in common, too.
      const isShared = kinds[letter] === 'inserted';
      if (isOverlap({ ...gap, isDeletedByBoth: gap.isDeletedByBoth && !isShared })) return null;
      gap = emptyGap;
    } else if (isNew && !isSure(letter)) {
      gap = { ...gap, hasTheirs: true };
      add(at, at, found.charAt(letter));
    }
    if (stands) {
      passed++;
      at++;
    }
    if (kinds[letter] === 'deleted') continue;
    lead = `${lead.slice(-1)}${found.charAt(letter)}`;
    const last = changes.at(-1);
    if (last && last.trail.length < 2 && (stands || !isNew))
      changes[changes.length - 1] = { ...last, trail: last.trail + found.charAt(letter) };
  }
  const hasMine = gap.hasMine || typed.stands.includes(true, passed);
  return isOverlap({ ...gap, hasMine }) ? null : changes;
}

/** What both sides did between two letters that both have kept. */
const emptyGap = {
  hasTheirs: false,
  hasMine: false,
  hasDeleted: false,
  isDeletedByBoth: false,
  isMineBehindDeleted: false,
  isMineInside: false,
  isMineInWord: false,
};

/** Whether both have put something else in the place of the same letters, or one has where the other was typing. */
function isOverlap({ hasTheirs, hasMine, isDeletedByBoth, isMineInside, isMineInWord }: typeof emptyGap): boolean {
  return isMineInWord || (hasTheirs && ((hasMine && isDeletedByBoth) || isMineInside));
}
