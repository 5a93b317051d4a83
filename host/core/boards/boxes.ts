import type { CanvasNodeRecord } from '../../../src/bridge/records/boards';

export type Box = Pick<CanvasNodeRecord, 'x' | 'y' | 'width' | 'height'>;
export type Axis = 'x' | 'y';

const axes = ['x', 'y'] as const;

export function lengthOf(box: Pick<Box, 'width' | 'height'>, axis: Axis): number {
  return axis === 'x' ? box.width : box.height;
}

export function endOf(box: Box, axis: Axis): number {
  return box[axis] + lengthOf(box, axis);
}

export function middleOf(box: Box, axis: Axis): number {
  return box[axis] + lengthOf(box, axis) / 2;
}

/** Around all; empty and at the origin for none. */
export function boxAround(boxes: readonly Box[]): Box {
  if (boxes.length === 0) return { x: 0, y: 0, width: 0, height: 0 };
  const start = (axis: Axis) => boxes.reduce((least, box) => Math.min(least, box[axis]), Infinity);
  const end = (axis: Axis) => boxes.reduce((most, box) => Math.max(most, endOf(box, axis)), -Infinity);
  return { x: start('x'), y: start('y'), width: end('x') - start('x'), height: end('y') - start('y') };
}

export function holds(outer: Box, inner: Box): boolean {
  return axes.every((axis) => inner[axis] >= outer[axis] && endOf(inner, axis) <= endOf(outer, axis));
}

/** Moves a box on along an axis until it covers none of the others. */
export function clearOf(box: Box, others: readonly Box[], axis: Axis, gap: number): Box {
  let place = box;
  for (const other of others.toSorted((a, b) => a[axis] - b[axis])) {
    if (axes.every((each) => place[each] < endOf(other, each) && other[each] < endOf(place, each))) {
      place = { ...place, [axis]: endOf(other, axis) + gap };
    }
  }
  return place;
}

/** In reading order. A box joins a row when it begins above the middle of the row's topmost one. */
export function rowsOf<Item extends Box>(boxes: readonly Item[]): Item[][] {
  const rows: Item[][] = [];
  let rowMiddle = -Infinity;
  for (const box of boxes.toSorted((a, b) => a.y - b.y)) {
    if (box.y >= rowMiddle) {
      rows.push([]);
      rowMiddle = middleOf(box, 'y');
    }
    rows.at(-1)?.push(box);
  }
  return rows.map((row) => row.sort((a, b) => a.x - b.x));
}

/** Each card that lies in none of the groups among them, with the cards of `all` that it holds. No card occurs twice. */
export function outermost(
  cards: readonly CanvasNodeRecord[],
  all: readonly CanvasNodeRecord[],
): Map<CanvasNodeRecord, CanvasNodeRecord[]> {
  const contents = new Map<CanvasNodeRecord, CanvasNodeRecord[]>();
  const held = new Set<CanvasNodeRecord>();
  const groups = cards.filter(({ type }) => type === 'group').sort((a, b) => b.width * b.height - a.width * a.height);
  for (const group of groups) {
    if (held.has(group)) continue;
    const inside = all.filter((card) => card !== group && !held.has(card) && !contents.has(card) && holds(group, card));
    for (const card of inside) held.add(card);
    contents.set(group, inside);
  }
  return new Map(cards.filter((card) => !held.has(card)).map((card) => [card, contents.get(card) ?? []]));
}
