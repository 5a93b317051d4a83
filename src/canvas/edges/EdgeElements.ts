import type { CanvasEdgeRecord } from '../../bridge/records/boards';
import { whenIdle } from '../../shared/whenIdle';
import { colorAttrs } from '../boardColours';
import { styleAttr } from '../document/readCanvas';
import type { ArrowHead } from './arrowHeads';
import type { EdgeGeometry } from './edgeGeometry';

export interface DrawnEdge {
  readonly edge: CanvasEdgeRecord;
  readonly geometry: EdgeGeometry;
  readonly state: 'selected' | 'related' | undefined;
}

interface KnownEdge extends DrawnEdge {
  readonly element: Element;
}

function arrowMarkup(head: ArrowHead | null): string {
  return head ? `<path class="orvu-canvas-edge-arrow" data-fill="${head.fill}" d="${head.d}"/>` : '';
}

/** What is seen of an edge, which says nothing of its file but numbers: its line and its heads. */
function pathMarkup({ d, fromArrow, toArrow }: EdgeGeometry): string {
  return `<path class="orvu-canvas-edge-line" d="${d}"/>${arrowMarkup(fromArrow)}${arrowMarkup(toArrow)}`;
}

/** Puts a wide copy of an edge's line under it, which is not seen but takes presses. */
function addHitPath(edge: Element): void {
  const line = edge.firstElementChild;
  const hit = line?.cloneNode() as Element | undefined;
  hit?.setAttribute('class', 'orvu-canvas-edge-hit');
  if (hit) line?.before(hit);
}

function setAttribute(element: Element, name: string, value: string | undefined): void {
  if (value !== undefined) element.setAttribute(name, value);
  else if (element.hasAttribute(name)) element.removeAttribute(name);
}

function describe(element: Element, { edge, state }: DrawnEdge): void {
  const { style, ...colour } = colorAttrs(edge.color);
  const [property] = Object.entries(style);
  setAttribute(element, 'data-canvas-edge', edge.id);
  setAttribute(element, 'data-state', state);
  setAttribute(element, 'data-path', styleAttr(edge, 'path'));
  setAttribute(element, 'data-color', colour['data-color']);
  setAttribute(element, 'data-orvu-accent', colour['data-orvu-accent']);
  setAttribute(element, 'style', property?.join(': '));
}

/** So many edges take presses at once. Those of a larger board do so in the idle moments after it has been painted. */
const mostHitPathsAtOnce = 500;

/**
 * The elements of a board's edges, four for each. Chromium reads them from one text in a third of the time that a component
 * takes to make them, which counts on a board of thousands. While a card is dragged, only its own edges are touched.
 */
export class EdgeElements {
  private known: ReadonlyMap<string, KnownEdge> = new Map();
  private readonly withoutHitPath = new Set<Element>();
  private cancelHitPaths = () => {};

  constructor(private readonly layer: SVGSVGElement) {}

  /** Shows these edges and no others, in this order. An edge keeps its element: somebody may be pressing it. */
  show(edges: readonly DrawnEdge[]): void {
    const before = this.known;
    const added = this.make(edges.filter(({ edge }) => !before.has(edge.id)));
    const now = new Map(edges.map((drawn) => [drawn.edge.id, this.update(drawn, before.get(drawn.edge.id), added)]));
    for (const [id, { element }] of before) if (!now.has(id)) element.remove();
    let next = this.layer.firstElementChild;
    for (const { element } of now.values()) {
      if (element === next) next = next.nextElementSibling;
      else this.layer.insertBefore(element, next);
    }
    this.known = now;
    let count = 0;
    this.addHitPaths(() => count++ < mostHitPathsAtOnce);
  }

  private addHitPaths(hasTime: () => boolean): void {
    this.cancelHitPaths();
    for (const edge of this.withoutHitPath) {
      if (!hasTime()) {
        this.cancelHitPaths = whenIdle((deadline) => this.addHitPaths(() => deadline.timeRemaining() > 1));
        return;
      }
      this.withoutHitPath.delete(edge);
      addHitPath(edge);
    }
  }

  /** At the end of the layer, where on a fresh board they stay. */
  private make(edges: readonly DrawnEdge[]): Iterator<Element> {
    const markup = edges.map(({ geometry }) => `<g class="orvu-canvas-edge">${pathMarkup(geometry)}</g>`);
    const present = this.layer.childElementCount;
    if (markup.length > 0) this.layer.insertAdjacentHTML('beforeend', markup.join(''));
    return [...this.layer.children].slice(present).values();
  }

  private update(drawn: DrawnEdge, before: KnownEdge | undefined, added: Iterator<Element>): KnownEdge {
    const { edge, geometry, state } = drawn;
    if (before?.edge === edge && before.geometry === geometry && before.state === state) return before;
    const element: Element = before?.element ?? added.next().value;
    if (before && before.geometry !== geometry) element.innerHTML = pathMarkup(geometry);
    if (before?.geometry !== geometry) this.withoutHitPath.add(element);
    describe(element, drawn);
    return { ...drawn, element };
  }
}
