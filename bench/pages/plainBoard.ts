/*
 * Draws a board as plain HTML, with a paragraph for each node and an SVG path for each edge. The
 * text is parsed, made into markup and set as the body in one go, and after that fingers change
 * nothing but one transform. The global `painted` has to be in the page before the first call.
 */
import type { CanvasFile } from '../../src/bridge/records/boards';

declare global {
  /** Shows a board at a card, or all of it. Gives the milliseconds until it is painted. */
  var showPlainBoard: (text: string, anchor: string | null) => Promise<number>;
}

function boardHtml({ nodes, edges }: CanvasFile, withText: boolean): string {
  // A node at 100, 50 that is 200 wide and 80 high gives "200 90", ready to stand in a path.
  const centres = new Map(nodes.map(({ id, x, y, width, height }) => [id, `${x + width / 2} ${y + height / 2}`]));
  const lines = edges.map(({ fromNode, toNode }) => `<path d="M${centres.get(fromNode)}L${centres.get(toNode)}"/>`);
  const boxes = nodes.map(
    ({ x, y, width, height, text }) =>
      `<p style="left:${x}px;top:${y}px;width:${width}px;height:${height}px">${withText ? text : ''}</p>`,
  );
  return `<style>
    .orvu-canvas { position: fixed; inset: 0; overflow: clip }
    .orvu-canvas * { position: absolute; margin: 0; transform-origin: 0 0 }
    p { background: white; border: 1px solid gray }
    svg { overflow: visible; stroke: gray }
  </style><div class="orvu-canvas"><main><svg>${lines.join('')}</svg>${boxes.join('')}</main></div>`;
}

/** One finger pans and two zoom, by nothing but the transform. */
function followFingers(board: HTMLElement, world: HTMLElement, view: { x: number; y: number; zoom: number }): void {
  const fingers = new Map<number, number>();
  // Only heights count: fingers at 300 and 500 give 200.
  const spread = () => Math.max(...fingers.values()) - Math.min(...fingers.values());
  const place = () => {
    // Read from the right: the viewed point goes to the origin, is scaled there and lands at 195,
    // 422, so zooming leaves it in place.
    world.style.transform = `translate(195px, 422px) scale(${view.zoom}) translate(${-view.x}px, ${-view.y}px)`;
  };
  board.onpointerdown = ({ pointerId, clientY }) => fingers.set(pointerId, clientY);
  board.onpointerup = ({ pointerId }) => fingers.delete(pointerId);
  board.onpointermove = ({ pointerId, clientY }) => {
    // The old spread must be read before the new position is stored, or the zoom would compare the
    // new spread with itself.
    const [lastY = clientY, lastSpread] = [fingers.get(pointerId), spread()];
    fingers.set(pointerId, clientY);
    // At zoom 0.1, a finger that moves 10 pixels shifts the view by 100 board units, which keeps
    // the board under it.
    if (fingers.size === 1) view.y -= (clientY - lastY) / view.zoom;
    else view.zoom *= spread() / lastSpread;
    place();
  };
  place();
}

globalThis.showPlainBoard = async (text, anchor) => {
  // The old board is gone and that frame painted before the clock starts, so its removal is not
  // counted.
  document.body.replaceChildren();
  await painted();
  const start = performance.now();
  const doc: CanvasFile = JSON.parse(text);
  document.body.innerHTML = boardHtml(doc, anchor !== null);
  const board = document.querySelector('div');
  const world = document.querySelector('main');
  const card = doc.nodes.find(({ id }) => id === anchor);
  const { x = 0, y = 0 } = card ?? doc.nodes.at(-1) ?? {};
  if (board && world) followFingers(board, world, card ? { x, y, zoom: 1 } : { x: x / 2, y: y / 2, zoom: 0.1 });
  await painted();
  return performance.now() - start;
};
