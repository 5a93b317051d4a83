import { useLayoutEffect, useState } from 'preact/hooks';
import { canvasSettings } from '../boardSettings';
import { laserTrailMs } from '../gestures/laser';
import { strokeBounds } from '../ink/strokes';
import { focusScope } from '../scene/focusScope';
import type { BoardSession } from '../session';
import { SearchFlash } from './BoardSearchBar';
import { DiagramImportDialog } from './DiagramImportDialog';
import { Minimap } from './Minimap';
import { screenPlace } from './screenPlace';

interface OverlayProps {
  readonly session: BoardSession;
}

const dimmedAttributes = ['canvas-node', 'canvas-group', 'canvas-edge', 'canvas-stroke', 'portal-edge'];

let lastFocusScope = 0;

export function toggleFocusMode({ focusMode }: BoardSession): void {
  focusMode.value = !focusMode.peek();
}

/** Dims what has nothing to do with the selection. It is one style rule, so that no card is drawn again for it. */
export function FocusDim({ session: { store, focusMode } }: OverlayProps) {
  const [number] = useState(() => ++lastFocusScope);
  const scope = focusMode.value ? focusScope(store.doc.value, store.selection.value, strokeBounds) : null;
  if (!scope) return null;
  const ids = [...scope].map((id) => CSS.escape(id));
  const dimmed = dimmedAttributes.map(
    (name) => `[data-${name}]:not(${ids.map((id) => `[data-${name}="${id}"]`).join()})`,
  );
  const world = `.orvu-canvas:has(> [data-focus-scope="${number}"]) > .orvu-canvas-world`;
  return <style data-focus-scope={number}>{`${world} :is(${dimmed.join()}) { opacity: 0.2; }`}</style>;
}

/** The laser's dot, and the trail that fades behind it. */
export function LaserTrail({ session: { laser, tool, pointer, camera } }: OverlayProps) {
  const points = laser.value;
  const hasTrail = points.length > 0;
  useLayoutEffect(() => {
    if (!hasTrail) return;
    let frame = requestAnimationFrame(function fade() {
      laser.value = laser.peek().filter(({ t }) => performance.now() - t <= laserTrailMs);
      frame = requestAnimationFrame(fade);
    });
    return () => cancelAnimationFrame(frame);
  }, [laser, hasTrail]);

  const isPointing = tool.value === 'laser';
  if (!isPointing && !hasTrail) return null;
  const dot = isPointing && pointer.value ? screenPlace(camera, pointer.value) : null;
  const now = performance.now();
  const lines = points.slice(1).map((point, index) => {
    const [from, to] = [screenPlace(camera, points[index] ?? point), screenPlace(camera, point)];
    const opacity = Math.max(0, 1 - (now - point.t) / laserTrailMs);
    return (
      <line
        key={`${point.t} ${point.x} ${point.y}`}
        x1={from.x}
        y1={from.y}
        x2={to.x}
        y2={to.y}
        opacity={opacity}
        stroke-width={2 + 4 * opacity}
      />
    );
  });
  return (
    <svg class="orvu-canvas-laser" data-orvu-accent="" aria-hidden="true">
      {lines}
      {dot && <circle cx={dot.x} cy={dot.y} r={5} />}
    </svg>
  );
}

/** The overlays that stay during a presentation and in an embedded board. */
export function BoardOverlayLayer({ session }: OverlayProps) {
  const mode = session.mode.value;
  const hasMinimap = canvasSettings.value.minimap && mode !== 'embed' && !session.presentation.value;
  const diagramAt = mode === 'edit' ? session.mermaid.value : null;
  return (
    <>
      <FocusDim session={session} />
      <SearchFlash session={session} />
      {hasMinimap && <Minimap session={session} />}
      <LaserTrail session={session} />
      {diagramAt && <DiagramImportDialog session={session} at={diagramAt} />}
    </>
  );
}
