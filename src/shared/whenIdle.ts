/** Where idle time can't be asked for: how long to wait, and how much time is given then (an idle period's most). */
const fallbackDelayMs = 50;
const fallbackBudgetMs = 50;

/** How often a frame is asked for meanwhile. */
const frameEveryMs = 250;

/**
 * Runs something once, when the page has nothing else to do, or after `timeout` milliseconds at the latest. Answers a
 * function that cancels it. Nothing else calls `requestIdleCallback`.
 */
export function whenIdle(run: (deadline: IdleDeadline) => void, options: IdleRequestOptions = {}): () => void {
  if (typeof requestIdleCallback === 'function') {
    // Once a press has changed the page, Chromium (seen in 156) may learn only from the next frame that it is idle.
    // Remove the frames once the test of such a press passes without them.
    const frames = setInterval(() => document.hidden || requestAnimationFrame(() => {}), frameEveryMs);
    const request = requestIdleCallback((deadline) => {
      clearInterval(frames);
      run(deadline);
    }, options);
    return () => {
      clearInterval(frames);
      cancelIdleCallback(request);
    };
  }
  // WebKit (seen in WebKitGTK 2.50) has no `requestIdleCallback`; remove this once Safari ships it.
  const timer = setTimeout(
    () => {
      const end = performance.now() + fallbackBudgetMs;
      run({ didTimeout: false, timeRemaining: () => Math.max(0, end - performance.now()) });
    },
    Math.min(fallbackDelayMs, options.timeout ?? fallbackDelayMs),
  );
  return () => clearTimeout(timer);
}
