import { usePointerDrag } from '../../shared/usePointerDrag';

export interface WidthGripProps {
  readonly label: string;
  readonly width: number;
  readonly min: number;
  readonly max: number;
  /** While it is dragged. */
  readonly onMove: (width: number) => void;
  /** When it is let go, in whole pixels. */
  readonly onWidth: (width: number) => void;
}

/** The left edge of a column at the right: dragging it to the left widens the column. */
export function WidthGrip({ label, width, min, max, onMove, onWidth }: WidthGripProps) {
  const drag = usePointerDrag(() => {
    let dragged = width;
    return {
      move(dx) {
        dragged = Math.min(max, Math.max(min, width - dx));
        onMove(dragged);
      },
      end: () => onWidth(Math.round(dragged)),
    };
  });
  return (
    <hr
      class="orvu-width-grip"
      aria-orientation="vertical"
      aria-label={label}
      aria-valuenow={Math.round(width)}
      aria-valuemin={min}
      aria-valuemax={max}
      {...drag}
    />
  );
}
