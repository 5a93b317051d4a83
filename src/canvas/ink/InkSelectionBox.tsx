/*
 * Frames the selected ink and offers corner handles for scaling it. Selection, gesture, document
 * and read-only state are read from signals during render, so the frame follows each of them.
 */
import { resizeCorners, resizeHandlePosition } from '../board/BoardHandles';
import { boxStyle } from '../board/boxStyle';
import { placedStrokes } from '../document/readCanvas';
import { boundsOf } from '../geometry/rects';
import type { BoardSession } from '../session';
import { strokeBounds } from './strokes';

/** The box around selected ink, with the corners by which it is scaled. */
export function InkSelectionBox({ session }: { readonly session: BoardSession }) {
  const selected = session.store.selection.value.strokes;
  const gesture = session.gesture.value;
  // A stroke or lasso in progress hides the frame, though the selection itself stays.
  if (selected.size === 0 || gesture === 'draw' || gesture === 'lasso') return null;
  const strokes = placedStrokes(session.store.doc.value).filter(({ id }) => selected.has(id));
  const box = boundsOf(strokes.map(strokeBounds));
  if (!box) return null;
  // The frame remains during a move, without handles; a read-only board shows it without handles
  // as well.
  const corners = session.readOnly.value || gesture === 'move' ? [] : resizeCorners;
  return (
    <div class="orvu-canvas-ink-ui" aria-hidden="true">
      <div class="orvu-canvas-selection-box" style={boxStyle(box)} />
      {corners.map((corner) => (
        <div
          key={corner}
          class="orvu-canvas-handle"
          data-canvas-handle={`ink-${corner}`}
          data-corner={corner}
          style={resizeHandlePosition(box, corner)}
        />
      ))}
    </div>
  );
}
