/*
 * Turns flowchart text into cards and edges on a draft. Nodes first get ids and estimated sizes,
 * since the layers are laid out from those sizes. The laid-out chart is then shifted as a whole to
 * its place on the board. Edges are added last, with the ids that their cards got at the start.
 */
import { clampNumber } from '../../../../src/shared/recordRules';
import { boxAround, endOf, middleOf } from '../boxes';
import { cardGap, type Operation } from './arrange';
import type { BoardDraft } from './BoardDraft';
import { flowSides, layInLayers } from './layers';
import { type ChartNode, readFlowchart } from './readFlowchart';

const letterWidth = 9;
const lineHeight = 24;
const padding = 40;

/** Room for the text, by counting letters. The corners of a diamond or a circle hold none. */
function sizeFor({ text, shape }: ChartNode): { readonly width: number; readonly height: number } {
  const lengths = text.split('\n').map((line) => line.length * letterWidth);
  // Thirty letters would take 270, which is cut to 240 and so gives two lines: 280 wide and 2 * 24
  // + 40 = 88 high, or 420 by 132 for a diamond. An empty line still counts as one.
  const textWidth = clampNumber(Math.max(...lengths), 100, 240);
  const lines = lengths.reduce((sum, length) => sum + Math.max(1, Math.ceil(length / textWidth)), 0);
  const scale = shape === 'diamond' || shape === 'circle' ? 1.5 : 1;
  return { width: (textWidth + padding) * scale, height: (lines * lineHeight + padding) * scale };
}

/** Cards and edges for a flowchart: around the point, or without one below what the board has. */
export function addFlowchart(draft: BoardDraft, { source, x, y }: Operation<'from_mermaid'>): void {
  const chart = readFlowchart(source);
  const cards = new Map(
    [...chart.nodes].map(([name, node]) => [name, { id: draft.freshId(), ...node, ...sizeFor(node) }]),
  );
  const links = chart.links.flatMap((link) => {
    const [from, to] = [cards.get(link.from), cards.get(link.to)];
    return from && to ? [{ ...link, ends: [from, to] as const }] : [];
  });
  const places = layInLayers(
    [...cards.values()],
    links.map(({ ends }) => ends),
    chart.flow,
  );
  const [laid, content] = [boxAround([...places.values()]), boxAround(draft.cards)];
  // Each axis is settled by itself, so a point may give only x or only y. On an empty board
  // `content` is an empty box at the origin, and the chart starts at 0, 40.
  const dx = x === undefined ? content.x - laid.x : x - middleOf(laid, 'x');
  const dy = y === undefined ? endOf(content, 'y') + cardGap - laid.y : y - middleOf(laid, 'y');

  for (const [{ id, text, shape }, place] of places) {
    const style = shape && { styleAttributes: { shape } };
    draft.addCard({ id, type: 'text', text, ...place, x: place.x + dx, y: place.y + dy, ...style });
  }
  for (const { ends, label, line, headAtStart, headAtEnd } of links) {
    // An arrow at the target alone is left unwritten; only what departs from it gets a key.
    draft.addEdge({
      fromNode: ends[0].id,
      toNode: ends[1].id,
      ...flowSides[chart.flow],
      ...(headAtStart && { fromEnd: 'arrow' }),
      ...(!headAtEnd && { toEnd: 'none' }),
      ...(label && { label }),
      ...(line && { styleAttributes: { path: line } }),
    });
  }
  draft.skipped += chart.skipped;
}
