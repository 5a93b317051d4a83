import { useRef } from 'preact/hooks';

const doubleTapMs = 500;
const samePlacePixels = 24;

/**
 * An `onClickCapture` for a list whose rows leave when they are sent. The second half of a double tap doesn't reach the
 * row that has moved up under the finger, which would send a mail that nobody chose.
 */
export function useSecondTapGuard(): (click: MouseEvent) => void {
  const last = useRef<{ readonly click: MouseEvent; readonly pressed: Node } | null>(null);
  return (click) => {
    const first = last.current;
    const isSecond =
      first !== null &&
      !first.pressed.isConnected &&
      click.timeStamp - first.click.timeStamp < doubleTapMs &&
      Math.hypot(click.clientX - first.click.clientX, click.clientY - first.click.clientY) < samePlacePixels;
    if (isSecond) click.stopPropagation();
    // A click by a key has no place.
    else last.current = click.detail > 0 && click.target instanceof Node ? { click, pressed: click.target } : null;
  };
}
