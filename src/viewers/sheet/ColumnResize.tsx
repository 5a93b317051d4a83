import { usePointerDrag } from '../../shared/usePointerDrag';

const leastWidth = 40;

/** The strip at the end of a column's head that is dragged to change its width. */
export function ColumnResize({
  width,
  onWidth,
}: {
  readonly width: number;
  readonly onWidth: (width: number) => void;
}) {
  const drag = usePointerDrag((press) => {
    press.preventDefault();
    press.stopPropagation();
    return { move: (dx) => onWidth(Math.round(Math.max(leastWidth, width + dx))) };
  });
  return <div class="orvu-sheet-resize" {...drag} />;
}
