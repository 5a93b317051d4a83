import type { TranscriptTiming } from '../../bridge/records/voice';
import { vaultStore } from '../../bridge/vaultStore';
import { isFiniteNumber, isPlainObject, isText, readEntries, readItems } from '../../shared/recordRules';
import { withFallback } from '../../shared/withFallback';

export type TimedWord = TranscriptTiming['words'][number];

function readWord(word: unknown): TimedWord | null {
  if (!isPlainObject(word) || !isText(word.w) || !isFiniteNumber(word.s) || !isFiniteNumber(word.e)) return null;
  return { w: word.w, s: word.s, e: word.e, spk: isFiniteNumber(word.spk) ? word.spk : null };
}

/** Keeps what can be used of a timing file's JSON; null for another version. */
export function readTimingFile(stored: unknown): TranscriptTiming | null {
  if (!isPlainObject(stored) || stored.version !== 1 || !Array.isArray(stored.words)) return null;
  return {
    version: 1,
    speakers: Object.fromEntries(readEntries(stored.speakers, (name) => (isText(name) ? name : null))),
    words: readItems(stored.words, readWord),
    ...(Array.isArray(stored.peaks) && { peaks: stored.peaks.filter(isFiniteNumber) }),
  };
}

let lastRead: { readonly text: string; readonly timing: TranscriptTiming | null } | undefined;

/** The timing file at a path, null on any failure. Read again unchanged, it is the same object. */
export function readMeetingTiming(path: string | null | undefined): TranscriptTiming | null {
  if (!path) return null;
  return withFallback(() => {
    const text = vaultStore().readText(path);
    if (lastRead?.text !== text) lastRead = { text, timing: readTimingFile(JSON.parse(text)) };
    return lastRead.timing;
  }, null);
}
