/** The value of a design token at this moment. */
function tokenValue(name: string): string {
  return getComputedStyle(document.documentElement).getPropertyValue(name).trim();
}

/** A duration token in milliseconds; 0 for one that is missing or has no unit. */
function durationOf(name: string): number {
  const value = tokenValue(name);
  const unit = value.endsWith('ms') ? 1 : value.endsWith('s') ? 1000 : 0;
  return Number.parseFloat(value) * unit || 0;
}

function reduced(): boolean {
  return window.matchMedia?.('(prefers-reduced-motion: reduce)').matches ?? false;
}

/** Starts an animation that leaves nothing behind. Null when there is none: callers then act at once. */
export function play(
  element: Element,
  keyframes: Keyframe[],
  durationToken: string,
  easingToken: string,
): Animation | null {
  try {
    const duration = reduced() ? 0 : durationOf(durationToken);
    return duration > 0 ? element.animate(keyframes, { duration, easing: tokenValue(easingToken) || 'linear' }) : null;
  } catch {
    return null;
  }
}

/** Plays an element's opacity from 0 to 1. */
export function fadeIn(element: Element, durationToken: string, easingToken = '--orvu-ease-enter'): void {
  play(element, [{ opacity: 0 }, { opacity: 1 }], durationToken, easingToken);
}
