import type { Quadrant } from './quadrants';

export const allQuadrants: readonly Quadrant[] = [1, 2, 3, 4];

const arrowSteps: Readonly<Record<string, readonly [dx: number, dy: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

/** The quadrant one step away, if the matrix reaches there. */
function matrixNeighbour(q: Quadrant, dx: number, dy: number): Quadrant | undefined {
  const [column, row] = [((q - 1) % 2) + dx, Math.floor((q - 1) / 2) + dy];
  return column === 0 || column === 1 ? allQuadrants[row * 2 + column] : undefined;
}

/** The item that an arrow key leads to from the one at `index` of a quadrant. */
export function itemByArrow<Item>(
  key: string,
  q: Quadrant,
  index: number,
  itemsOf: (q: Quadrant) => readonly Item[],
): Item | undefined {
  const step = arrowSteps[key];
  if (!step) return undefined;
  const [dx, dy] = step;
  const neighbour = matrixNeighbour(q, dx, dy);
  const beside = neighbour === undefined ? [] : itemsOf(neighbour);
  if (dy === 0) return beside[Math.min(index, beside.length - 1)];
  return itemsOf(q)[index + dy] ?? beside.at(dy > 0 ? 0 : -1);
}
