import { type BoardSession, boardPoint } from '../session';
import { isIdleEmbed } from './focusBoard';

/** By `deltaMode`: pixels, lines, pages. */
const pixelsPerUnit = [1, 16, 400];
const zoomPerPixel = 1.0015;

function canScroll(delta: number, offset: number, shown: number, whole: number): boolean {
  return delta > 0 ? offset + shown < whole - 1 : delta < 0 && offset > 0;
}

/** Whether a region of a card under the pointer can still scroll this way. */
function scrollsInside(target: EventTarget | null, root: Element, dx: number, dy: number): boolean {
  for (
    let region = target instanceof Element ? target : null;
    region && region !== root;
    region = region.parentElement
  ) {
    if (!region.hasAttribute('data-canvas-scroll')) continue;
    if (canScroll(dy, region.scrollTop, region.clientHeight, region.scrollHeight)) return true;
    if (canScroll(dx, region.scrollLeft, region.clientWidth, region.scrollWidth)) return true;
  }
  return false;
}

/** The wheel pans, sideways with Shift, and zooms with Ctrl or Meta. A card that can scroll goes first. */
export function onBoardWheel(session: BoardSession, root: HTMLElement, event: WheelEvent): void {
  if (isIdleEmbed(session)) return;
  const unit = pixelsPerUnit[event.deltaMode] ?? 1;
  const [dx, dy] = [event.deltaX * unit, event.deltaY * unit];
  const zooms = event.ctrlKey || event.metaKey;
  if (!zooms && scrollsInside(event.target, root, dx, dy)) return;
  event.preventDefault();
  if (zooms) session.camera.zoomAt(boardPoint(session, event), zoomPerPixel ** -dy);
  else if (event.shiftKey && dx === 0) session.camera.panBy(-dy, 0);
  else session.camera.panBy(-dx, -dy);
}
