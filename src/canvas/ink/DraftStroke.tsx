/*
 * Shows ink input that is still under way: the stroke being drawn, the shape it would snap to, and
 * the lasso loop. It reads the session's preview signals and leaves the document alone.
 */
import { presentIf } from '../board/boxStyle';
import { colorAttrs } from '../boardColours';
import { centreOf } from '../geometry/rects';
import type { BoardSession, InkPreview } from '../session';
import { diamondCorners, type RecognisedShape } from './recogniseShape';
import { type InkStyle, outlineOfPoints } from './strokes';

/**
 * A line gets no outline of its own, because `shownPoints` already straightens the draft itself.
 */
function snapOutline(snap: RecognisedShape | null) {
  if (!snap || snap.kind === 'line') return null;
  const { kind, rect } = snap;
  const { x, y } = centreOf(rect);
  if (kind === 'rect') return <rect class="orvu-canvas-ink-snap" {...rect} />;
  if (kind === 'diamond') return <polygon class="orvu-canvas-ink-snap" points={diamondCorners(rect).join(' ')} />;
  return <ellipse class="orvu-canvas-ink-snap" cx={x} cy={y} rx={rect.width / 2} ry={rect.height / 2} />;
}

/**
 * A line snap keeps just the first and last real point and ignores the predicted ones; otherwise
 * the predicted points extend the real ones.
 */
function shownPoints({ points, predicted, snap }: InkPreview) {
  return snap?.kind === 'line' ? [...points.slice(0, 1), ...points.slice(-1)] : [...points, ...predicted];
}

/** The stroke that is being drawn, if it belongs to this layer. It alone is rendered again while the pen moves. */
export function DraftStroke({ session, layer }: { readonly session: BoardSession; readonly layer: InkStyle['tool'] }) {
  const preview = session.inkPreview.value;
  // Without a preview the tool is undefined, which matches no layer, so this covers the idle case
  // too.
  if (preview?.style.tool !== layer) return null;
  const outline = snapOutline(preview.snap);
  return (
    <>
      <path
        class="orvu-canvas-stroke"
        data-tool={layer}
        data-draft=""
        data-snapping={presentIf(outline !== null)}
        {...colorAttrs(preview.style.color)}
        d={outlineOfPoints(shownPoints(preview), preview.style, { last: false }).d}
      />
      {outline}
    </>
  );
}

/** The loop that is being drawn around things. */
export function Lasso({ session }: { readonly session: BoardSession }) {
  const loop = session.lasso.value;
  // One point makes no loop. Three points 0,0 then 10,0 then 10,10 give `M0,0 L10,0 L10,10 Z`,
  // where Z closes the loop back to its start.
  if (!loop || loop.length < 2) return null;
  return <path class="orvu-canvas-ink-lasso" d={`M${loop.map(({ x, y }) => `${x},${y}`).join(' L')} Z`} />;
}
