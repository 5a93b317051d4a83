/*
 * Shows the format panel in a sheet whose height follows a drag on its handle. A press records the
 * starting height, moves write a CSS variable straight to the element, and the release decides
 * whether to close. A flag shared with the click handler tells a tap from a drag.
 */
import { useRef } from 'preact/hooks';
import { clampNumber } from '../../shared/recordRules';
import { usePointerDrag } from '../../shared/usePointerDrag';
import { CanvasFormatPanel } from './CanvasFormatPanel';

const formatSheetCloseHeight = 96;
const largestShare = 0.6;
/** Pixels that a finger may slip in a tap. */
const tapSlop = 6;

/** The format panel, from the board's foot. Its handle sizes it, and closes it by a tap or a pull downwards. */
export function CanvasSheet({ onClose }: { readonly onClose: () => void }) {
  const sheet = useRef<HTMLDivElement>(null);
  // Outlives the drag, because the click that can follow a release still has to read it.
  const wasDragged = useRef(false);
  const drag = usePointerDrag(() => {
    const element = sheet.current;
    if (!element) return null;
    const start = element.offsetHeight;
    const largest = largestShare * (element.parentElement?.clientHeight ?? window.innerHeight);
    let height = start;
    wasDragged.current = false;
    return {
      move(_, dy) {
        // Once past the slop it stays a drag, even if the finger returns to where it began.
        wasDragged.current ||= Math.abs(dy) > tapSlop;
        if (!wasDragged.current) return;
        // Pulling down shrinks the sheet: from 400, a pull of 320 leaves 80, which is under 96 and
        // closes it on release.
        height = clampNumber(start - dy, 0, largest);
        element.style.setProperty('--sheet-height', `${height}px`);
      },
      end() {
        if (height < formatSheetCloseHeight) onClose();
      },
    };
  });
  const onKeyDown = (event: KeyboardEvent) => {
    if (!['Enter', ' ', 'Escape'].includes(event.key)) return;
    // Keeps Enter from also firing the button's click, which would close a second time.
    event.preventDefault();
    onClose();
  };
  return (
    <div ref={sheet} class="orvu-canvas-sheet" role="dialog" aria-label="Format" data-canvas-chrome="">
      <button
        type="button"
        class="orvu-sheet-handle"
        aria-label="Close format"
        {...drag}
        onKeyDown={onKeyDown}
        onClick={() => wasDragged.current || onClose()}
      />
      <div class="orvu-canvas-sheet-body" onWheel={(event) => event.stopPropagation()}>
        <CanvasFormatPanel />
      </div>
    </div>
  );
}
