import { effect } from '@preact/signals';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { canvasSettings } from '../boardSettings';
import type { Camera } from '../camera';

/** World units from dot to dot. */
const dotStep = 20;
/** The dots fade in between this zoom and twice as much. */
const fadeZoom = 0.3;

function placeDots({ style }: HTMLElement, camera: Camera): void {
  const { x, y, zoom } = camera.view.value;
  const opacity = canvasSettings.value.grid === 'dots' ? Math.min(1, Math.max(0, (zoom - fadeZoom) / fadeZoom)) : 0;
  style.opacity = String(opacity);
  if (opacity === 0) return;
  const spacing = dotStep * zoom;
  // The pattern repeats, so the element is shifted by less than one step. Unlike a background position, that paints nothing.
  const shift = (origin: number) => `${(((-origin * zoom - spacing / 2) % spacing) - spacing) % spacing}px`;
  style.backgroundSize = `${spacing}px ${spacing}px`;
  style.transform = `translate(${shift(x)}, ${shift(y)})`;
}

/** The dots behind a board. They follow the camera without being rendered again. */
export function BoardGrid({ camera }: { readonly camera: Camera }) {
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => effect(() => void (element.current && placeDots(element.current, camera))), [camera]);
  return <div ref={element} class="orvu-canvas-grid" aria-hidden="true" />;
}
