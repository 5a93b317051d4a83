import { linkClickIntent, openFile } from '../../state/navigate';
import { openTaskDetail } from '../detail/openTaskDetail';
import { selectTask } from '../view/selection';

/** A click on a task's bar in the timeline, or on its title anywhere else: with a modifier key it opens the note, else the detail. */
export function openTaskFromBar(path: string, click: MouseEvent): void {
  if (click.metaKey || click.ctrlKey || click.altKey || click.shiftKey) openFile(path, linkClickIntent(click));
  else openTaskDetail(path);
}

/** To be spread on a row: a press beside its controls selects the task. A finger does when it lifts: it may scroll. */
export function selectOnPress(path: string) {
  const select = ({ button, target, metaKey, ctrlKey, shiftKey }: PointerEvent) => {
    if (button !== 0 || (target instanceof Element && target.closest('button, input, a'))) return;
    selectTask(path, { extend: metaKey || ctrlKey, range: shiftKey });
  };
  return {
    onPointerDown: (event: PointerEvent) => event.pointerType !== 'touch' && select(event),
    onPointerUp: (event: PointerEvent) => event.pointerType === 'touch' && select(event),
  };
}
