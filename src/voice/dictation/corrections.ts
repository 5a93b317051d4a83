import { Transaction } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { dictionaryLimit, hasWord } from '../person/personLimits';
import { changePerson } from '../person/savePerson';
import { type Dictation, lastDictation } from './dictation';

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

/** Whether the dictionary can learn a word that has taken the place of another. */
function isLearnable(word: string, previousText: string): boolean {
  return learnableWordPattern.test(word) && !bareWords(previousText.toLowerCase()).includes(word.toLowerCase());
}

/**
 * Adds a corrected word to the dictionary, unless that has it. A correction is typed letter by letter: what was learned
 * on the way, and has left the text again, was no word. Failures go unreported.
 */
function learnCorrection(word: string | null, { learned, text }: Dictation): void {
  changePerson(({ dictionary }) => {
    const words = bareWords(text.toLowerCase());
    const gone = [...learned].filter((fragment) => !words.includes(fragment.toLowerCase()));
    for (const fragment of gone) learned.delete(fragment);
    const kept = dictionary.filter((entry) => entry.by !== 'learned' || !gone.includes(entry.word));
    if (word !== null && !hasWord(kept, word) && kept.length < dictionaryLimit) {
      learned.add(word);
      return { dictionary: [...kept, { word, replace: null, by: 'learned' }] };
    }
    return kept.length < dictionary.length ? { dictionary: kept } : null;
  }).catch(() => {});
}

/** Brought in by others, or read from the file. */
const isFromElsewhere = (transaction: Transaction) => transaction.annotation(Transaction.addToHistory) === false;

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
  if (transactions.every(isFromElsewhere)) return;
  const change = singleWordChange(previous, last.text);
  const word = change && isLearnable(change.to, `${last.dictated} ${previous}`) ? change.to : null;
  last.isCorrected ||= word !== null;
  if (last.isCorrected) learnCorrection(word, last);
});
