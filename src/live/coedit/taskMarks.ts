import type * as Y from 'yjs';
import { applyTextChanges, coeditRemoteOrigin } from './sharedText';

/** A task whose box has the same mark twice, up to the second one. */
const doubledMark = /^[ \t>]*(?:[-*+]|\d+[.)]) \[([ xX])\1$/;

/**
 * Two people who tick one box within the same moment both put an "x" into it. Everybody who sees that takes the second one
 * away: it is the same one for all, so one stays.
 */
export function keepTaskMarksSingle(text: Y.Text): void {
  const suspects: number[] = [];
  text.observe(({ delta }, { origin }) => {
    if (origin !== coeditRemoteOrigin) return;
    let at = 0;
    for (const { retain = 0, insert = '' } of delta) {
      at += retain;
      if (typeof insert !== 'string') continue;
      if (/^[ xX]$/.test(insert)) suspects.push(at);
      at += insert.length;
    }
  });
  // While Yjs still tidies up after a change, it can tell nobody of a next one's deletion: editors would keep what is gone.
  text.doc?.on('afterAllTransactions', () => {
    if (suspects.length === 0) return;
    const now = text.toString();
    const isDoubled = (mark: number) =>
      now[mark + 1] === ']' && doubledMark.test(now.slice(now.lastIndexOf('\n', mark - 1) + 1, mark + 1));
    // The new mark may be the first or the second of the two.
    const from = suspects.splice(0).flatMap((at) => [at, at + 1].filter(isDoubled));
    applyTextChanges(
      text,
      [...new Set(from)].map((mark) => ({ from: mark, to: mark + 1, insert: '' })),
    );
  });
}
