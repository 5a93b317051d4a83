import { useState } from 'preact/hooks';

/**
 * Reorders a list by the browser's own drag and drop, which only a mouse starts. Spread `source` on what is dragged and
 * `target` on what it may be dropped on; drags of other lists are left alone.
 */
export function useDragReorder(onDrop: (from: number, over: number) => void) {
  const [from, setFrom] = useState<number | null>(null);
  const [over, setOver] = useState<number | null>(null);
  const end = () => {
    setFrom(null);
    setOver(null);
  };
  return {
    from,
    over,
    /** For a list that marks no place while the pointer is outside its items. */
    leave: () => setOver(null),
    /** The side of an item on which the dragged one lands, where it takes that item's place. */
    sideOf(index: number): 'before' | 'after' | undefined {
      if (from === null || over !== index || from === index) return undefined;
      return from < index ? 'after' : 'before';
    },
    source: (index: number, data: string, type = 'text/plain') => ({
      draggable: true,
      onDragStart({ dataTransfer }: DragEvent): void {
        dataTransfer?.setData(type, data);
        if (dataTransfer) dataTransfer.effectAllowed = 'move';
        setFrom(index);
      },
      onDragEnd: end,
    }),
    /** `place` may depend on where the pointer is. */
    target(place: number | ((event: DragEvent) => number)) {
      const placeOf = (event: DragEvent) => (typeof place === 'number' ? place : place(event));
      return {
        onDragOver(event: DragEvent): void {
          if (from === null) return;
          event.preventDefault();
          setOver(placeOf(event));
        },
        onDrop(event: DragEvent): void {
          if (from === null) return;
          event.preventDefault();
          end();
          onDrop(from, placeOf(event));
        },
      };
    },
  };
}
