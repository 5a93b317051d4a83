/** Lets the pointer that just went down move what a scroller shows. Does nothing when all of it is in sight. */
export function dragToPan(stage: HTMLElement, start: PointerEvent): void {
  if (stage.scrollWidth <= stage.clientWidth && stage.scrollHeight <= stage.clientHeight) return;
  const { scrollLeft, scrollTop } = stage;
  const drag = new AbortController();
  const move = ({ clientX, clientY }: PointerEvent) =>
    stage.scrollTo(scrollLeft - (clientX - start.clientX), scrollTop - (clientY - start.clientY));
  const end = () => {
    stage.classList.remove('is-panning');
    drag.abort();
  };
  stage.setPointerCapture(start.pointerId);
  stage.classList.add('is-panning');
  stage.addEventListener('pointermove', move, { signal: drag.signal });
  stage.addEventListener('pointerup', end, { signal: drag.signal });
  // A finger's drag ends here early: the browser's own scrolling takes over, with its momentum.
  stage.addEventListener('pointercancel', end, { signal: drag.signal });
}
