import { useState } from 'preact/hooks';

/** The type of the drag data under which a card carries the path of its task. */
export const taskDragMime = 'application/orvu-task';

/** A place that cards are dropped on: whether one is over it, and the handlers to spread on it. */
export function useTaskDrop(accepts: boolean, onDrop: (path: string) => void) {
  const [isOver, setOver] = useState(false);
  const handlers = {
    onDragOver(event: DragEvent): void {
      if (!event.dataTransfer?.types.includes(taskDragMime)) return;
      event.dataTransfer.dropEffect = accepts ? 'move' : 'none';
      if (accepts) event.preventDefault();
      setOver(accepts);
    },
    onDragLeave({ currentTarget, relatedTarget }: DragEvent): void {
      const isInside =
        currentTarget instanceof Node && relatedTarget instanceof Node && currentTarget.contains(relatedTarget);
      if (!isInside) setOver(false);
    },
    onDrop(event: DragEvent): void {
      event.preventDefault();
      setOver(false);
      const path = event.dataTransfer?.getData(taskDragMime);
      if (path) onDrop(path);
    },
  };
  return { isOver, handlers };
}
