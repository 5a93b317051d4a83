import { useEffect, useRef, useState } from 'preact/hooks';
import { whenIdle } from './whenIdle';

/** As many cards as fill a phone. */
export const screenfulOfCards = 10;

/** How many cards of a board's column are in sight as the board opens. A phone shows a column and the edge of the next. */
export function columnCardsInSight(column: number): number {
  return column < 2 ? screenfulOfCards : 0;
}

/**
 * How many cards of a list to draw: at first those that are in sight, a screenful in the next idle moment, and more whenever
 * `ListEnd`, which stands after them, comes near; never fewer than `atLeast`. For items of different heights; those of one
 * height have `useRowWindow`.
 */
export function useGrowingCount(inSight = screenfulOfCards, atLeast = 0) {
  const [wanted, setCount] = useState(inSight);
  const count = Math.max(wanted, atLeast);
  useEffect(() => whenIdle(() => setCount((drawn) => Math.max(drawn, screenfulOfCards))), []);
  return { count, grow: () => setCount(count + screenfulOfCards) };
}

interface ListEndProps {
  readonly onNear: () => void;
  /** The last drawn row, in a CSS grid that has rows for all items from the start. */
  readonly row?: number;
}

/** Stands behind the drawn items while there are more. Give it their number as its key. */
export function ListEnd({ onNear, row }: ListEndProps) {
  const end = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each number of items has an end of its own
  useEffect(() => {
    const observer = new IntersectionObserver((entries) => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) onNear();
    });
    if (end.current) observer.observe(end.current);
    return () => observer.disconnect();
  }, []);
  // Reaches back over the last screenful, so that it is in sight before the end is. It takes no room itself.
  const reach = { height: '100vh', marginTop: '-100vh', visibility: 'hidden', pointerEvents: 'none' } as const;
  return <div ref={end} style={{ ...reach, gridRow: row && `${row}` }} />;
}
