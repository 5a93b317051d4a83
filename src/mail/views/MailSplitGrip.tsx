import { useRef } from 'preact/hooks';
import { mailListWidthBounds } from '../../state/stateLimits';
import { patchWorkspaceState } from '../../state/workspaceState';
import { clampMailListWidth } from '../../state/workspaceStateFormat';

interface MailSplitGripProps {
  readonly width: number;
  readonly onWidth: (width: number) => void;
}

/** The edge between list and reader. The width is stored when it is let go, and not when the drag is cancelled. */
export function MailSplitGrip({ width, onWidth }: MailSplitGripProps) {
  /** Where the pointer would be at a width of 0; null between drags. */
  const origin = useRef<number | null>(null);
  const follow = ({ clientX }: PointerEvent): number | null => {
    if (origin.current === null) return null;
    const next = clampMailListWidth(Math.round(clientX - origin.current));
    onWidth(next);
    return next;
  };
  return (
    <hr
      class="orvu-mail-grip"
      aria-orientation="vertical"
      aria-label="Resize the email list"
      aria-valuemin={mailListWidthBounds.min}
      aria-valuemax={mailListWidthBounds.max}
      aria-valuenow={width}
      onPointerDown={(event) => {
        event.preventDefault();
        event.currentTarget.setPointerCapture(event.pointerId);
        origin.current = event.clientX - width;
      }}
      onPointerMove={follow}
      onPointerUp={(event) => {
        const mailListWidth = follow(event);
        origin.current = null;
        if (mailListWidth !== null) patchWorkspaceState({ mailListWidth });
      }}
      onPointerCancel={() => {
        origin.current = null;
      }}
    />
  );
}
