import { focusBoard } from '../input/focusBoard';
import type { BoardSession, BoardTool } from '../session';
import { addMediaFromVault, addNoteFromVault, promptWebLink } from './addCards';

/** Choosing one of these does something and leaves the tool as it was. */
const oneShotTools: { readonly [Tool in BoardTool]?: (session: BoardSession) => unknown } = {
  note: addNoteFromVault,
  media: addMediaFromVault,
  link: promptWebLink,
};

export function setBoardTool(session: BoardSession, tool: BoardTool): void {
  const action = oneShotTools[tool];
  if (action) {
    if (!session.readOnly.peek()) action(session);
    return;
  }
  finishCardEditing(session);
  session.tool.value = tool;
  focusBoard(session);
}

/** Closes the editor of a text card, if one is open. What was typed is one undo step. */
export function finishCardEditing(session: BoardSession): void {
  if (session.editing.peek() === null) return;
  session.editing.value = null;
  session.store.endCoalesce();
  focusBoard(session);
}

export function toggleCheatsheet({ cheatsheet }: BoardSession): void {
  cheatsheet.value = !cheatsheet.peek();
}

export function toggleFocusMode({ focusMode }: BoardSession): void {
  focusMode.value = !focusMode.peek();
}
