/** What `ask` answers, or `fallback` when it fails, as when the host refuses: for what its caller can do without. */
export function withFallback<T>(ask: () => T, fallback: T): T {
  try {
    return ask();
  } catch {
    return fallback;
  }
}
