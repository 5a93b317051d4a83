import type { TranscriptTiming } from '../../bridge/records/voice';

/** The last word that has begun by a time; -1 before the first. */
export function wordIndexAt({ words }: TranscriptTiming, seconds: number): number {
  let low = 0;
  let high = words.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if ((words[middle]?.s ?? 0) <= seconds) low = middle + 1;
    else high = middle;
  }
  return low - 1;
}

/** When the word, or the turn without timed words, that a node lies in begins. */
export function timeOfNode(node: Node | null): number | null {
  const element = node instanceof Element ? node : node?.parentElement;
  const seconds = Number(element?.closest('[data-s]')?.getAttribute('data-s') ?? Number.NaN);
  return Number.isFinite(seconds) ? seconds : null;
}
