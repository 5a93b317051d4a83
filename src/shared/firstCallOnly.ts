/** A function that does its work at the first call, and nothing at later ones. */
export function firstCallOnly(work: () => void): () => void {
  let isDone = false;
  return () => {
    if (isDone) return;
    isDone = true;
    work();
  };
}
