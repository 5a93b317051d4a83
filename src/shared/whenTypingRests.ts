import { batch } from '@preact/signals';

/** Longer than between two letters, and than a look at the next word. */
const restMs = 1000;

let typedAt = Number.NEGATIVE_INFINITY;
let timer: ReturnType<typeof setTimeout> | undefined;

/** What waits, by what it is about. */
const waiting = new Map<string, () => void>();

/** Told by text editors: somebody has typed. */
export function noticeTyping(): void {
  typedAt = performance.now();
}

/**
 * Runs something at once, or as soon as nobody has typed for a moment: for what asks the host, which holds up the next
 * letter. Of several things about the same, the last one is run.
 */
export function whenTypingRests(subject: string, run: () => void): void {
  if (performance.now() - typedAt >= restMs) {
    run();
    return;
  }
  waiting.set(subject, run);
  timer ??= setTimeout(lookAgain, restMs);
}

function lookAgain(): void {
  timer = undefined;
  const rested = performance.now() - typedAt;
  if (rested >= restMs) endTyping();
  else timer = setTimeout(lookAgain, restMs - rested);
}

/** Told by text editors that are left: nothing has to wait any longer. */
export function endTyping(): void {
  typedAt = Number.NEGATIVE_INFINITY;
  clearTimeout(timer);
  timer = undefined;
  const runs = [...waiting.values()];
  waiting.clear();
  batch(() => {
    for (const run of runs) run();
  });
}
