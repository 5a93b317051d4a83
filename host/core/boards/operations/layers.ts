import { Graph, layout } from '@dagrejs/dagre';
import type { CanvasSide } from '../../../../src/bridge/records/boards';
import { failure } from '../../failures';
import type { Box } from '../boxes';

/** Which way the edges point: top to bottom, and so on. */
export type Flow = 'TB' | 'BT' | 'LR' | 'RL';

/** Of an edge that goes with the flow. */
export const flowSides: Readonly<Record<Flow, { readonly fromSide: CanvasSide; readonly toSide: CanvasSide }>> = {
  TB: { fromSide: 'bottom', toSide: 'top' },
  BT: { fromSide: 'top', toSide: 'bottom' },
  LR: { fromSide: 'right', toSide: 'left' },
  RL: { fromSide: 'left', toSide: 'right' },
};

export type Link<Item> = readonly [from: Item, to: Item];

/** A place for each item, in layers that follow the links. Where the whole lies is of no meaning. */
export function layInLayers<Item extends Pick<Box, 'width' | 'height'>>(
  items: readonly Item[],
  links: readonly Link<Item>[],
  flow: Flow,
): Map<Item, Box> {
  // dagre keeps names as keys of plain objects, so ids from a file are not used.
  const names = new Map(items.map((item, index) => [item, `n${index}`]));
  const graph = new Graph().setGraph({ rankdir: flow, nodesep: 40, ranksep: 100 });
  for (const [{ width, height }, name] of names) graph.setNode(name, { width, height });
  // dagre 3.1 puts the target of the last edge first in its layer.
  for (const link of links.toReversed()) {
    const [from, to] = link.map((item) => names.get(item));
    if (from && to && from !== to) graph.setEdge(from, to, {});
  }
  try {
    layout(graph);
  } catch (error) {
    // It recurses along chains of edges.
    throw error instanceof RangeError ? failure('too many cards follow each other') : error;
  }
  return new Map(
    [...names].map(([item, name]) => {
      const { x, y } = graph.node(name);
      const { width, height } = item;
      return [item, { x: x - width / 2, y: y - height / 2, width, height }];
    }),
  );
}
