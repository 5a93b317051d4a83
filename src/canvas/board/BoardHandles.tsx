/*
 * Draws what lies over the cards of a board while they are selected, dragged, connected or
 * resized. The components read the session's signals and place plain elements in the coordinates
 * of the board. Handles carry their role and the id of their record in `data-canvas-*` attributes
 * and have no listeners of their own here. Which handles appear depends on the selection, the
 * hovered card and the running gesture together.
 */
import { computed } from '@preact/signals';
import { useMemo } from 'preact/hooks';
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { placedNode } from '../document/readCanvas';
import { drawnEdgeGeometry } from '../edges/drawnEdges';
import { canvasSides, sidePoint } from '../edges/edgeGeometry';
import { boundsOf, type Point, type Rect } from '../geometry/rects';
import { displayRect } from '../scene/boardScene';
import type { BoardSession, SnapGuide } from '../session';
import { boxStyle, pointStyle } from './boxStyle';

interface SessionProps {
  readonly session: BoardSession;
}

/** Screen pixels: a smaller card can only be moved. */
export const leastConnectableSize = 24;
const resizeEdges = ['n', 'e', 's', 'w'] as const;

/** The corners of a box, clockwise from the top left. */
export const resizeCorners = ['nw', 'ne', 'se', 'sw'] as const;

/** Where the handle of a corner stands. */
export function resizeHandlePosition({ x, y, width, height }: Rect, corner: string) {
  // For a box at 10, 20 that is 100 wide and 50 high, "nw" gives 10, 20 and "se" gives 110, 70.
  // The letters of the name are tested one by one, so it must hold one of each pair.
  return pointStyle({ x: corner.includes('w') ? x : x + width, y: corner.includes('n') ? y : y + height });
}

/**
 * A strip starts at the top or left end of its edge and runs along it. With a box at 10, 20 of 100
 * by 50, "e" starts at 110, 20 and is 50 high, and "s" starts at 10, 70 and is 100 wide.
 */
function resizeEdgeStyle({ x, y, width, height }: Rect, edge: (typeof resizeEdges)[number]) {
  const start = pointStyle({ x: edge === 'e' ? x + width : x, y: edge === 's' ? y + height : y });
  return edge === 'n' || edge === 's' ? { ...start, width: `${width}px` } : { ...start, height: `${height}px` };
}

function ResizeHandles({ node }: { readonly node: CanvasNodeRecord }) {
  return (
    <>
      {resizeEdges.map((edge) => (
        <div
          key={edge}
          class="orvu-canvas-resize-edge"
          data-edge={edge}
          data-canvas-handle={`resize-${edge}`}
          data-canvas-id={node.id}
          style={resizeEdgeStyle(node, edge)}
        />
      ))}
      {resizeCorners.map((corner) => (
        <div
          key={corner}
          class="orvu-canvas-handle"
          data-kind="resize"
          data-corner={corner}
          data-canvas-handle={`resize-${corner}`}
          data-canvas-id={node.id}
          style={resizeHandlePosition(node, corner)}
        />
      ))}
    </>
  );
}

interface EdgeHandleProps {
  readonly kind: 'connect' | 'edge-end';
  readonly name: string;
  readonly id: string;
  readonly at: Point;
}

/** A handle from which an edge is dragged. */
function EdgeHandle({ kind, name, id, at }: EdgeHandleProps) {
  return (
    <div
      class="orvu-canvas-handle"
      data-kind={kind}
      data-canvas-handle={name}
      data-canvas-id={id}
      title={kind === 'connect' ? 'Drag to connect' : 'Drag to reconnect'}
      style={pointStyle(at)}
    />
  );
}

/**
 * One handle on each side of a card, as long as its shorter side is large enough on the screen. A
 * card of 200 by 48 has them from zoom 0.5 on, where 48 becomes 24 pixels.
 */
function ConnectHandles({ session, node }: SessionProps & { readonly node: CanvasNodeRecord }) {
  const size = Math.min(node.width, node.height);
  // The comparison is a computed signal so that zooming renders the handles again just when the
  // answer flips, not at each step of the camera. It is built anew when the size changes, because
  // the size is a plain number that no signal tracks.
  const isLargeEnough = useMemo(
    () => computed(() => size * session.camera.view.value.zoom >= leastConnectableSize),
    [session, size],
  );
  if (!isLargeEnough.value) return null;
  return (
    <>
      {canvasSides.map((side) => (
        <EdgeHandle key={side} kind="connect" name={`connect-${side}`} id={node.id} at={sidePoint(node, side)} />
      ))}
    </>
  );
}

function EdgeEndHandles({ session, id }: SessionProps & { readonly id: string }) {
  const geometry = drawnEdgeGeometry(session, id);
  // An edge without a drawn geometry has no ends to take hold of.
  if (!geometry) return null;
  return (
    <>
      <EdgeHandle kind="edge-end" name="edge-from" id={id} at={geometry.from.point} />
      <EdgeHandle kind="edge-end" name="edge-to" id={id} at={geometry.to.point} />
    </>
  );
}

/**
 * The id in a set of exactly one. An empty set and a larger one both give null.
 */
function onlyOf(ids: ReadonlySet<string>): string | null {
  const [first = null] = ids;
  return ids.size === 1 ? first : null;
}

function BoardHandles({ session }: SessionProps) {
  // Returning here also keeps the signals below unread, so a read-only board doesn't render its
  // handles again as the pointer moves over cards.
  if (session.readOnly.value) return null;
  const doc = session.store.doc.value;
  const { nodes, edges, strokes } = session.store.selection.value;
  const gesture = session.gesture.value;
  const isIdle = gesture === null;
  // A card counts as single just when no edge or stroke is selected along with it.
  const singleId = edges.size + strokes.size === 0 ? onlyOf(nodes) : null;
  const single = singleId === null ? undefined : placedNode(doc, singleId);
  // The hovered card matters while nothing is going on, and while an edge is being dragged and
  // needs a card to end at. Other gestures, such as a resize, ignore it.
  const hovered = isIdle || gesture === 'connect' || gesture === 'reconnect-edge' ? session.hover.value : null;
  // The set merges a card that is both hovered and selected, which would otherwise be listed twice
  // under one key. While an edge is dragged the selected card drops out, so just the hovered one
  // has handles. The card being edited has none, and an id without a placed node is skipped.
  const connectable = [...new Set([hovered, isIdle ? singleId : null])].flatMap((id) =>
    id === null || id === session.editing.value ? [] : (placedNode(doc, id) ?? []),
  );
  const edgeId = isIdle && nodes.size === 0 ? onlyOf(edges) : null;
  const draft = session.draft.value;
  return (
    <>
      {single && (isIdle || gesture === 'resize') && <ResizeHandles node={single} />}
      {connectable.map((node) => (
        <ConnectHandles key={node.id} session={session} node={node} />
      ))}
      {edgeId !== null && <EdgeEndHandles session={session} id={edgeId} />}
      {draft && (
        <svg class="orvu-canvas-draft" aria-hidden="true">
          <path d={draft} />
        </svg>
      )}
    </>
  );
}

function SelectionBox({ session }: SessionProps) {
  const { nodes } = session.store.selection.value;
  // Two cards at least: a single one has its resize handles instead.
  if (nodes.size < 2) return null;
  const doc = session.store.doc.value;
  // Ids that have no placed node are left out of the bounds, so the selection may name more cards
  // than the box surrounds.
  const bounds = boundsOf([...nodes].flatMap((id) => placedNode(doc, id) ?? []).map(displayRect));
  return bounds && <div class="orvu-canvas-selection-box" style={boxStyle(bounds)} />;
}

/**
 * A guide on the x axis is a vertical line: with `at` 40, `from` 10 and `to` 110 it starts at 40,
 * 10 and is 100 pixels high. On the y axis the same numbers give a horizontal line from 10, 40.
 */
function guideStyle({ axis, at, from, to }: SnapGuide) {
  const length = `${to - from}px`;
  return axis === 'x'
    ? { ...pointStyle({ x: at, y: from }), height: length }
    : { ...pointStyle({ x: from, y: at }), width: length };
}

/** What lies over the cards while they are worked on: the box around a selection, guides, the marquee, handles. */
export function BoardOverlay({ session }: SessionProps) {
  const marquee = session.marquee.value;
  return (
    <div class="orvu-canvas-overlay" aria-hidden="true">
      <SelectionBox session={session} />
      {session.guides.value.map((guide) => (
        <div
          key={`${guide.axis} ${guide.at} ${guide.from}`}
          class="orvu-canvas-guide"
          data-axis={guide.axis}
          style={guideStyle(guide)}
        />
      ))}
      {marquee && <div class="orvu-canvas-marquee" style={boxStyle(marquee)} />}
      <BoardHandles session={session} />
    </div>
  );
}
