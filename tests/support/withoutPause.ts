const { setInterval: repeat, clearInterval: stop } = window;

/** Timers from this length on wait for a person: for a pause in typing, for a finger that rests. */
const shortestPauseMs = 100;

let isUnderWay = false;

/**
 * Does something as quickly as a person would, however long a busy machine takes between its steps: the timers that the
 * page sets meanwhile to wait for a pause don't run out before it is done. A test's own clock is left alone.
 */
export async function withoutPause<Result>(act: () => Promise<Result>): Promise<Result> {
  const { setTimeout: once } = window;
  if (isUnderWay || 'clock' in once) return act();
  const heldBack = (work: (...args: unknown[]) => void, ms = 0, ...args: unknown[]) => {
    if (ms < shortestPauseMs) return once(work, ms, ...args);
    // `clearTimeout` ends an interval, too.
    const timer = repeat(() => {
      if (isUnderWay) return;
      stop(timer);
      work(...args);
    }, ms);
    return timer;
  };
  isUnderWay = true;
  Reflect.set(window, 'setTimeout', heldBack);
  try {
    return await act();
  } finally {
    isUnderWay = false;
    Reflect.set(window, 'setTimeout', once);
  }
}
