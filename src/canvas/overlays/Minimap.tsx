import { useComputed } from '@preact/signals';
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { memoize } from '../../shared/memoize';
import { usePointerDrag } from '../../shared/usePointerDrag';
import { colorAttrs } from '../boardColours';
import { canvasSettings, patchCanvasSettings } from '../boardSettings';
import { zoomByFactor } from '../commands/zoom';
import { placedNodes } from '../document/readCanvas';
import { centreOf, inflateRect, type Rect, unionRect } from '../geometry/rects';
import { contentBounds, displayRect } from '../scene/boardScene';
import type { BoardSession } from '../session';

const minimapSize = { width: 200, height: 140 };

export function toggleMinimap(): void {
  patchCanvasSettings({ minimap: !canvasSettings.peek().minimap });
}

/** Preact skips an element that it has drawn before, so a drag costs only the cards that move. */
const cardRect = memoize(
  (node: CanvasNodeRecord) => (
    <rect key={node.id} data-kind={node.type} {...displayRect(node)} {...colorAttrs(node.color)} />
  ),
  new WeakMap(),
);

function MinimapCards({ session: { store, scene } }: { readonly session: BoardSession }) {
  const hidden = scene.collapse.value.nodes;
  return (
    <g>
      {placedNodes(store.doc.value)
        .filter(({ id }) => !hidden.has(id))
        .map(cardRect)}
    </g>
  );
}

/** The part of the world that the map shows, in the map's proportions. */
function mappedArea(content: Rect | null, visible: Rect): Rect {
  const box = inflateRect(unionRect(content, visible), 0.05 * Math.max(visible.width, visible.height));
  const unitsPerPixel = Math.max(box.width / minimapSize.width, box.height / minimapSize.height);
  const [width, height] = [minimapSize.width * unitsPerPixel, minimapSize.height * unitsPerPixel];
  const centre = centreOf(box);
  return { x: centre.x - width / 2, y: centre.y - height / 2, width, height };
}

/** The whole board in small. A press or a drag on it moves the camera. */
export function Minimap({ session }: { readonly session: BoardSession }) {
  const { camera, store } = session;
  const content = useComputed(() => contentBounds(store.doc.value));
  const visible = camera.viewport();
  const area = mappedArea(content.value, visible);

  // The area is that of the press: one that grew with the camera would drive it ever further.
  const drag = usePointerDrag(({ currentTarget, clientX, clientY }) => {
    if (!(currentTarget instanceof Element)) return null;
    const { left, top, width } = currentTarget.getBoundingClientRect();
    const scale = area.width / width;
    const move = (dx: number, dy: number) =>
      camera.centreOn({ x: area.x + (clientX + dx - left) * scale, y: area.y + (clientY + dy - top) * scale });
    camera.stop();
    move(0, 0);
    return { move };
  });
  const onWheel = (event: WheelEvent) => {
    event.preventDefault();
    event.stopPropagation();
    zoomByFactor(session, 1.0015 ** -event.deltaY);
  };

  return (
    <div class="orvu-canvas-minimap" role="img" aria-label="Minimap" data-canvas-chrome="" onWheel={onWheel} {...drag}>
      <svg {...minimapSize} viewBox={`${area.x} ${area.y} ${area.width} ${area.height}`} aria-hidden="true">
        <MinimapCards session={session} />
        <rect class="orvu-canvas-minimap-view" {...visible} />
      </svg>
    </div>
  );
}
