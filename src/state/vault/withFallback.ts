/** What `ask` answers, or `fallback` when the host refuses or there is no vault: for what a screen can do without. */
export function withFallback<T>(ask: () => T, fallback: T): T {
  try {
    return ask();
  } catch {
    return fallback;
  }
}
