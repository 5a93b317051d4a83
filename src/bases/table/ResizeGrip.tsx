import { usePointerDrag } from '../../shared/usePointerDrag';

interface ResizeGripProps {
  readonly name: string;
  readonly width: number | null;
  /** The width under the pointer; null when the drag is over. */
  readonly onDrag: (width: number | null) => void;
  /** The width to keep; null for none. */
  readonly onSize: (width: number | null) => void;
}

const leastWidth = 48;
const unknownWidth = 120;

/** The trailing edge of a column's head, by which the column is made wider or narrower. */
export function ResizeGrip({ name, width, onDrag, onSize }: ResizeGripProps) {
  const drag = usePointerDrag((press) => {
    const head = press.target instanceof Element ? press.target.closest('th') : null;
    const start = width ?? (head?.offsetWidth || unknownWidth);
    const direction = head && getComputedStyle(head).direction === 'rtl' ? -1 : 1;
    let last: number | null = null;
    // Or the head would start a drag of its own.
    press.preventDefault();
    return {
      move(dx) {
        last = Math.max(leastWidth, start + dx * direction);
        onDrag(last);
      },
      end() {
        if (last !== null) onSize(last);
        onDrag(null);
      },
    };
  });
  return (
    <button
      type="button"
      tabIndex={-1}
      class="orvu-base-grip"
      aria-label={`Resize ${name}`}
      {...drag}
      onDblClick={() => onSize(null)}
    />
  );
}
