import { useLayoutEffect } from 'preact/hooks';

const steps: (() => void)[] = [];

/**
 * What "back" does before it leaves the screen, while there is such a step: it closes what covers a part of it, or returns
 * to the view before. Of several the latest comes first.
 */
export function useInnerBack(step: (() => void) | null | undefined): void {
  useLayoutEffect(() => {
    if (!step) return;
    steps.push(step);
    return () => void steps.splice(steps.lastIndexOf(step), 1);
  }, [step]);
}

/** Goes a step back within the screen. False when it has no such step. */
export function takeInnerBack(): boolean {
  const step = steps.at(-1);
  step?.();
  return step !== undefined;
}
