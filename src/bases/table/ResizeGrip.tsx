import { holdScrolling, trackPointerDrag } from '../../shared/pointerDrag';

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
  const startDrag = (press: PointerEvent) => {
    if (press.button !== 0) return;
    const head = press.target instanceof Element ? press.target.closest('th') : null;
    const start = width ?? (head?.offsetWidth || unknownWidth);
    const direction = head && getComputedStyle(head).direction === 'rtl' ? -1 : 1;
    const widthAt = ({ clientX }: PointerEvent) => Math.max(leastWidth, start + (clientX - press.clientX) * direction);
    // Or the head would start a drag of its own.
    press.preventDefault();
    trackPointerDrag(
      press,
      (pointer) => onDrag(widthAt(pointer)),
      (release, moved) => {
        if (release && moved) onSize(widthAt(release));
        onDrag(null);
      },
    );
  };
  return (
    <button
      type="button"
      tabIndex={-1}
      class="orvu-base-grip"
      aria-label={`Resize ${name}`}
      onPointerDown={startDrag}
      onTouchMove={holdScrolling}
      onDblClick={() => onSize(null)}
    />
  );
}
