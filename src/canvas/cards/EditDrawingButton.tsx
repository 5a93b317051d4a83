import { Icon } from '../../shared/icons/Icon';
import { isDrawingFile } from '../ink/drawingFile';
import { editDrawing } from '../ink/inkCommands';
import type { BoardSession } from '../session';

interface EditDrawingButtonProps {
  readonly session: BoardSession;
  /** Of the card. */
  readonly id: string;
  readonly path: string;
}

/** The button on a picture's card that turns the drawing back into ink. */
export function EditDrawingButton({ session, id, path }: EditDrawingButtonProps) {
  if (session.readOnly.value || !isDrawingFile(path)) return null;
  return (
    <button type="button" class="orvu-canvas-edit-drawing" onClick={() => editDrawing(session, id)}>
      <Icon name="pen-line" />
      Edit drawing
    </button>
  );
}
