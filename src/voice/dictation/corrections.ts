import { EditorView } from '@codemirror/view';
import { dictionaryLimit, hasWord } from '../person/personLimits';
import { changePerson } from '../person/savePerson';
import { lastDictation } from './dictation';

const correctionWindowMs = 60_000;

const learnableWordPattern = /^[\p{L}\p{N}'-]{2,60}$/u;

/** The runs between whitespace. */
export function splitWords(text: string): string[] {
  return text.match(/\S+/g) ?? [];
}

const bareWords = (text: string) => splitWords(text).map((word) => word.replace(/[.,!?;:]+$/, ''));

/** The one word that differs, without the punctuation behind it; null for any other kind of change. */
function singleWordChange(before: string, after: string): { from: string; to: string } | null {
  const old = bareWords(before);
  const now = bareWords(after);
  if (old.length !== now.length) return null;
  const pairs = old.map((from, index) => ({ from, to: now[index] ?? '' }));
  const [change = null, another] = pairs.filter(({ from, to }) => from !== to);
  return another ? null : change;
}

/** Adds a word to the dictionary, and to `learned`, unless it or `previousText` has it. Failures go unreported. */
function learnCorrection(word: string, previousText: string, learned?: Set<string>): void {
  if (!learnableWordPattern.test(word) || bareWords(previousText.toLowerCase()).includes(word.toLowerCase())) return;
  changePerson(({ dictionary }) => {
    if (hasWord(dictionary, word) || dictionary.length >= dictionaryLimit) return null;
    learned?.add(word);
    return { dictionary: [...dictionary, { word, replace: null, by: 'learned' }] };
  }).catch(() => {});
}

/** A correction is typed letter by letter: what was learned on the way, and has left the text again, was no word. */
function unlearnFragments(learned: Set<string>, text: string): void {
  changePerson(({ dictionary }) => {
    const words = bareWords(text.toLowerCase());
    const gone = [...learned].filter((word) => !words.includes(word.toLowerCase()));
    for (const word of gone) learned.delete(word);
    const kept = dictionary.filter(({ word, by }) => by !== 'learned' || !gone.includes(word));
    return kept.length < dictionary.length ? { dictionary: kept } : null;
  }).catch(() => {});
}

/** Follows the last dictation through edits for a minute, and learns a word that is corrected in it. */
export const correctionListener = EditorView.updateListener.of(({ view, docChanged, transactions, changes, state }) => {
  const last = lastDictation.current;
  if (last?.view !== view || !docChanged) return;
  if (Date.now() - last.at > correctionWindowMs) {
    lastDictation.current = null;
    return;
  }
  if (transactions.some((transaction) => transaction.isUserEvent('input.dictation'))) return;

  let isInside = false;
  changes.iterChangedRanges((from, to) => {
    isInside ||= from >= last.from && to <= last.to;
  });
  last.from = changes.mapPos(last.from, -1);
  last.to = changes.mapPos(last.to, 1);
  if (!isInside) return;

  const previous = last.text;
  last.text = state.sliceDoc(last.from, last.to);
  const change = singleWordChange(previous, last.text);
  unlearnFragments(last.learned, last.text);
  if (change) learnCorrection(change.to, `${last.dictated} ${previous}`, last.learned);
});
