/** Calls back whenever the page may not come back: it is hidden, left or closed. Answers the function that ends it. */
export function onPageLeaving(save: () => void): () => void {
  const ended = new AbortController();
  const { signal } = ended;
  addEventListener('beforeunload', save, { signal });
  addEventListener('pagehide', save, { signal });
  const saveHidden = () => {
    if (document.visibilityState === 'hidden') save();
  };
  document.addEventListener('visibilitychange', saveHidden, { signal });
  return () => ended.abort();
}
