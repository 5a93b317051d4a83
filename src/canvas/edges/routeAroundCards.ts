import type { CanvasEdgeRecord, CanvasNodeRecord } from '../../bridge/records/boards';
import { BoundedCache } from '../../shared/boundedCache';
import { inflateRect, isFiniteRect, type Point, type Rect, rectsOverlap, unionRect } from '../geometry/rects';
import { MinQueue } from './MinQueue';
import { cleanPolyline } from './polylines';

/** Where a route begins or ends: a little way out of a card's side, whose outward normal is given. */
export interface RouteEnd {
  readonly rect: Rect;
  readonly stub: Point;
  readonly normal: Point;
}

const cellSize = 20;
const obstacleMargin = 10;
const searchMargin = 300;
const turnPenalty = 40;
const maxIterations = 40_000;
/** Keeps the arrays of a search to a few megabytes, however far apart two cards are. */
const maxCells = 100_000;

/** Each is followed by the one at a right angle to it. */
const directions: readonly Point[] = [
  { x: 1, y: 0 },
  { x: 0, y: 1 },
  { x: -1, y: 0 },
  { x: 0, y: -1 },
];

const routes = new BoundedCache<string, { readonly key: string; readonly points: readonly Point[] }>(2000);

/** The corners of a way between the other cards; null when there is none. Cached while nothing near it moves. */
export function routeAroundCards(
  edge: CanvasEdgeRecord,
  from: RouteEnd,
  to: RouteEnd,
  cards: readonly CanvasNodeRecord[],
): readonly Point[] | null {
  const spot = ({ stub }: RouteEnd) => ({ ...stub, width: 0, height: 0 });
  const region = inflateRect(unionRect(spot(from), spot(to)), searchMargin);
  const obstacles = cards
    .filter((card) => card && card.type !== 'group' && card.id !== edge.fromNode && card.id !== edge.toNode)
    .filter(isFiniteRect)
    .map((card) => inflateRect(card, obstacleMargin))
    .filter((rect) => rectsOverlap(rect, region));
  // Other sides can span the same region, so the stubs belong to the key.
  const key = [from.rect, to.rect, spot(from), spot(to), ...obstacles]
    .map(({ x, y, width, height }) => `${x},${y},${width},${height}`)
    .join('|');
  const cached = routes.get(edge.id);
  if (cached?.key === key) return cached.points;
  const route = routeOrthogonal(from.stub, from.normal, to.stub, to.normal, obstacles, region);
  const points = route && cleanPolyline(route);
  if (points) routes.set(edge.id, { key, points });
  else routes.delete(edge.id);
  return points;
}

/** The points of a grid over a region, numbered row by row. */
class Grid {
  readonly columns: number;
  readonly rows: number;
  readonly #left: number;
  readonly #top: number;

  constructor(region: Rect) {
    this.#left = Math.floor(region.x / cellSize);
    this.#top = Math.floor(region.y / cellSize);
    this.columns = Math.ceil(region.width / cellSize) + 2;
    this.rows = Math.ceil(region.height / cellSize) + 2;
  }

  /** Null outside the grid. */
  cellAt(x: number, y: number): number | null {
    const column = Math.round(x / cellSize) - this.#left;
    const row = Math.round(y / cellSize) - this.#top;
    return column >= 0 && column < this.columns && row >= 0 && row < this.rows ? row * this.columns + column : null;
  }

  pointOf(cell: number): Point {
    const [column, row] = [cell % this.columns, Math.floor(cell / this.columns)];
    return { x: (column + this.#left) * cellSize, y: (row + this.#top) * cellSize };
  }

  /** 1 for each cell that one of the rectangles covers or comes near. */
  covered(rects: readonly Rect[]): Uint8Array {
    const { columns, rows } = this;
    const cells = new Uint8Array(columns * rows);
    for (const { x, y, width, height } of rects) {
      const first = Math.max(0, Math.floor(x / cellSize) - this.#left);
      const last = Math.min(columns - 1, Math.ceil((x + width) / cellSize) - this.#left);
      const lastRow = Math.min(rows - 1, Math.ceil((y + height) / cellSize) - this.#top);
      for (let row = Math.max(0, Math.floor(y / cellSize) - this.#top); row <= lastRow && first <= last; row++) {
        cells.fill(1, row * columns + first, row * columns + last + 1);
      }
    }
    return cells;
  }
}

/** A* over the grid, with a price on each turn. A state is a cell times four, plus the direction it was reached in. */
export function routeOrthogonal(
  from: Point,
  fromNormal: Point,
  to: Point,
  toNormal: Point,
  obstacles: readonly Rect[],
  region: Rect,
): Point[] | null {
  const grid = new Grid(region);
  const [start, goal] = [grid.cellAt(from.x, from.y), grid.cellAt(to.x, to.y)];
  if (start === null || goal === null || grid.columns * grid.rows > maxCells) return null;
  const blocked = grid.covered(obstacles);
  blocked[start] = 0;
  blocked[goal] = 0;

  const target = grid.pointOf(goal);
  const arrival = directions.findIndex(({ x, y }) => x === -toNormal.x && y === -toNormal.y);
  const first = start * 4 + directions.findIndex(({ x, y }) => x === fromNormal.x && y === fromNormal.y);
  const costs = new Float32Array(blocked.length * 4).fill(Infinity);
  const parents = new Int32Array(blocked.length * 4).fill(-1);
  const queue = new MinQueue();
  costs[first] = 0;
  queue.push(first, 0);

  for (let iteration = 0; iteration < maxIterations; iteration++) {
    const state = queue.pop();
    if (state === undefined) break;
    if (state >> 2 === goal) return wayTo(state, parents, grid);
    const here = grid.pointOf(state >> 2);
    for (const [direction, step] of directions.entries()) {
      const [x, y] = [here.x + step.x * cellSize, here.y + step.y * cellSize];
      const cell = grid.cellAt(x, y);
      if (cell === null || blocked[cell] || direction === (state + 2) % 4) continue;
      const turns = Number(direction !== state % 4) + Number(cell === goal && direction !== arrival);
      const cost = (costs[state] ?? 0) + cellSize + turns * turnPenalty;
      const next = cell * 4 + direction;
      if (cost >= (costs[next] ?? 0)) continue;
      costs[next] = cost;
      parents[next] = state;
      queue.push(next, cost + Math.abs(target.x - x) + Math.abs(target.y - y));
    }
  }
  return null;
}

function wayTo(last: number, parents: Int32Array, grid: Grid): Point[] {
  const points: Point[] = [];
  for (let state = last; state >= 0; state = parents[state] ?? -1) points.push(grid.pointOf(state >> 2));
  return points.reverse();
}
