/*
 * Draws the edges of a board in two ways. Those between its own cards are worked out on each
 * render and handed to `EdgeElements`, which changes the SVG by hand, while Preact draws only
 * their labels. Those that lead into portal cards are plain Preact elements, one group of them for
 * each portal, once its document is there.
 */
import { useLayoutEffect, useRef } from 'preact/hooks';
import type { CanvasEdgeRecord, CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { pointStyle } from '../board/boxStyle';
import { colorAttrs } from '../boardColours';
import { placedNodes } from '../document/readCanvas';
import { isPortalCard, resolvePortalEdges, usePortalDocument } from '../scene/portals';
import type { BoardSession } from '../session';
import type { CanvasSelection } from '../store/CanvasStore';
import type { ArrowHead } from './arrowHeads';
import { visibleEdgeGeometry } from './drawnEdges';
import { type DrawnEdge, EdgeElements } from './EdgeElements';
import { edgeGeometry } from './edgeGeometry';

/**
 * Selected wins over related: with card `a` selected, the edge from `a` to `b` is related, until
 * it is selected itself.
 */
function edgeState({ id, fromNode, toNode }: CanvasEdgeRecord, { nodes, edges }: CanvasSelection): DrawnEdge['state'] {
  if (edges.has(id)) return 'selected';
  return nodes.has(fromNode) || nodes.has(toNode) ? 'related' : undefined;
}

/**
 * The fill is written as text, as in the markup of `EdgeElements`, so that both kinds of arrow
 * carry the same attribute values.
 */
function arrowPath(head: ArrowHead | null) {
  return head && <path class="orvu-canvas-edge-arrow" data-fill={String(head.fill)} d={head.d} />;
}

/** The edges of the scene, and their labels above them. */
export function EdgeLayer({ session: { store, scene } }: { readonly session: BoardSession }) {
  const doc = store.doc.value;
  const selection = store.selection.value;
  const collapse = scene.collapse.value;
  // An edge without visible geometry is left out, and `show` then removes its element. An edge is
  // skipped there only if its record, geometry and state are identical to the last ones.
  const drawn = scene.edges.value.flatMap((edge): DrawnEdge[] => {
    const geometry = visibleEdgeGeometry(edge, doc, collapse);
    return geometry ? [{ edge, geometry, state: edgeState(edge, selection) }] : [];
  });
  const layer = useRef<SVGSVGElement>(null);
  // Kept across renders, because it remembers which element belongs to which edge; a second one on
  // the same layer would add every edge again.
  const elements = useRef<EdgeElements>(undefined);
  // Runs before the browser paints, so lines and labels change together. The list is new on each
  // render, so this runs each time and `show` finds the differences.
  useLayoutEffect(() => {
    if (layer.current) elements.current ??= new EdgeElements(layer.current);
    elements.current?.show(drawn);
  }, [drawn]);
  // Records come from the file unchecked, so a label may be something other than text.
  const labelled = drawn.filter(({ edge }) => typeof edge.label === 'string' && edge.label !== '');
  return (
    <>
      <svg ref={layer} class="orvu-canvas-edges" aria-hidden="true" />
      <div class="orvu-canvas-edge-labels">
        {labelled.map(({ edge, geometry, state }) => (
          <div
            key={edge.id}
            class="orvu-canvas-edge-label"
            data-canvas-edge={edge.id}
            data-state={state}
            style={pointStyle(geometry.label)}
          >
            {edge.label}
          </div>
        ))}
      </div>
    </>
  );
}

/**
 * A component for each portal, since a hook can't be called in a loop whose length changes.
 */
function PortalEdges({ doc, portal }: { readonly doc: CanvasFile; readonly portal: CanvasNodeRecord }) {
  const inner = usePortalDocument(portal.file ?? '');
  if (!inner) return null;
  return (
    <>
      {resolvePortalEdges(doc, portal, inner).map(({ edge, from, to }) => {
        const geometry = edgeGeometry(edge, from, to);
        return (
          <g key={edge.id} class="orvu-canvas-edge" data-portal-edge={portal.id} {...colorAttrs(edge.color)}>
            <path class="orvu-canvas-edge-line" d={geometry.d} />
            {arrowPath(geometry.fromArrow)}
            {arrowPath(geometry.toArrow)}
          </g>
        );
      })}
    </>
  );
}

function hasCrossingEdges({ interdimensionalEdges }: CanvasNodeRecord): boolean {
  return Array.isArray(interdimensionalEdges) && interdimensionalEdges.length > 0;
}

/** Edges between cards of this board and cards inside its portals. */
export function PortalEdgeLayer({ session: { store, scene, path } }: { readonly session: BoardSession }) {
  const doc = store.doc.value;
  const hidden = scene.collapse.value.nodes;
  // Left out are portals that show this very board and those hidden by a collapsed group, so their
  // documents are not asked for here.
  const portals = placedNodes(doc).filter(
    (node) => hasCrossingEdges(node) && isPortalCard(node) && node.file !== path && !hidden.has(node.id),
  );
  if (portals.length === 0) return null;
  return (
    <svg class="orvu-canvas-edges" aria-hidden="true">
      {portals.map((portal) => (
        <PortalEdges key={portal.id} doc={doc} portal={portal} />
      ))}
    </svg>
  );
}
