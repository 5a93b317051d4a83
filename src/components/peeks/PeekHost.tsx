/*
 * Turns the list of peeks into windows, whose code is imported dynamically, and lets Escape close
 * the unpinned ones.
 */
import { useLayoutEffect } from 'preact/hooks';
import { lazyDialog } from '../../shared/dialog/lazyDialog';
import { closeUnpinnedPeeks, peeks } from '../../state/peeks/peeks';

const PeekWindow = lazyDialog(async () => (await import('./PeekWindow')).PeekWindow, closeUnpinnedPeeks);

function closeOnEscape({ key }: KeyboardEvent): void {
  if (key === 'Escape') closeUnpinnedPeeks();
}

/** Draws the open peek windows. */
export function PeekHost() {
  const anyOpen = peeks.value.length > 0;
  // Depending on the boolean, not the list, keeps one listener while peeks come and go; closing
  // the last removes it.
  useLayoutEffect(() => {
    if (!anyOpen) return;
    addEventListener('keydown', closeOnEscape);
    return () => removeEventListener('keydown', closeOnEscape);
  }, [anyOpen]);
  return (
    <>
      {peeks.value.map((peek) => (
        <PeekWindow key={peek.id} peek={peek} />
      ))}
    </>
  );
}
