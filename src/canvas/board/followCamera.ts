import { effect, type Signal } from '@preact/signals';
import type { BoardSession } from '../session';

/** Milliseconds without a change of the view after which the camera is at rest. */
const restDelay = 120;
/** More cards and edges than this can't be styled anew within a frame. */
const liveItemLimit = 40;

/**
 * Keeps the world layer where the camera says, and tells `isMoving` whether that is on its way. Answers what ends it.
 *
 * `--z` is the zoom, by which handles and lines are divided to keep their size on the screen. Cards, edges and ink take it
 * from `--z-items`, which on a crowded board waits for the camera to rest: a pinch then only scales what is painted.
 */
export function followCamera(session: BoardSession, world: HTMLElement, isMoving: Signal<boolean>): () => void {
  const { camera, scene } = session;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isFirst = true;

  const restyleItems = () => world.style.setProperty('--z-items', String(camera.view.peek().zoom));
  const setMoving = (moving: boolean) => {
    isMoving.value = moving;
    world.classList.toggle('is-moving', moving);
  };
  const rest = () => {
    const gesture = session.gesture.peek();
    if (gesture === 'pan' || gesture === 'pinch') timer = setTimeout(rest, restDelay);
    else {
      restyleItems();
      setMoving(false);
    }
  };

  const stop = effect(() => {
    const { x, y, zoom } = camera.view.value;
    world.style.transform = `translate(${-x * zoom}px, ${-y * zoom}px) scale(${zoom})`;
    world.style.setProperty('--z', String(zoom));
    if (isFirst || scene.nodes.peek().length + scene.edges.peek().length <= liveItemLimit) restyleItems();
    if (!isFirst) {
      setMoving(true);
      clearTimeout(timer);
      timer = setTimeout(rest, restDelay);
    }
    isFirst = false;
  });
  return () => {
    stop();
    clearTimeout(timer);
  };
}
