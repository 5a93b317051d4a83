import { whenTypingRests } from './whenTypingRests';

/** Longer than between two steps of anything that scrolls. */
const restMs = 200;
/** Something may scroll all the time, such as a text that is being written. */
const longestWaitMs = 5000;

let scrolledAt: number | null = null;

/** From the first thing that would wait, the page's scrolling is watched. */
function sinceScrolled(): number {
  if (scrolledAt === null) {
    scrolledAt = Number.NEGATIVE_INFINITY;
    const notice = () => {
      scrolledAt = performance.now();
    };
    document.addEventListener('scroll', notice, { capture: true, passive: true });
  }
  return performance.now() - scrolledAt;
}

/**
 * Runs something at once, or as soon as nobody types or scrolls: for what comes by the clock and asks the host, or loads
 * a script, which would be felt as a jerk. `subject` says what it is about: a newer run replaces one that waits for typing.
 */
export function whenStill(subject: string, run: () => void, waited = 0): void {
  whenTypingRests(subject, () => {
    if (waited >= longestWaitMs || sinceScrolled() >= restMs) run();
    else setTimeout(() => whenStill(subject, run, waited + restMs), restMs);
  });
}
