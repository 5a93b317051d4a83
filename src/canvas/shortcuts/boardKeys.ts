/*
 * Turns key events on a board into commands from the shortcut table, and tracks whether the space
 * bar is held. Key presses in the board's own text fields are left alone.
 */
import { isImeKey } from '../../shared/keyboard';
import { matchesShortcut, shortcutPlatform } from '../../shared/shortcuts/shortcutKeys';
import type { BoardSession } from '../session';
import { type BoardChord, boardShortcuts } from './boardShortcuts';

function matchesChord(chord: BoardChord, event: KeyboardEvent): boolean {
  if (chord.key === undefined && chord.code !== event.code) return false;
  // A chord with just a `code` borrows the event's own key, so that the modifiers decide.
  return matchesShortcut({ ...chord, key: chord.key ?? event.key }, event, shortcutPlatform());
}

/** Runs the first shortcut that takes the key. `editing`: a card's editor is open. */
export function dispatchBoardKey(session: BoardSession, event: KeyboardEvent, editing: boolean): boolean {
  // An entry that fails a condition is passed over, so a later one with the same chord can still
  // match.
  const entry = boardShortcuts.find(
    (entry) =>
      matchesChord(entry, event) &&
      entry.when !== (editing ? 'idle' : 'editing') &&
      !(entry.edits && session.readOnly.peek()) &&
      (entry.enabled?.(session) ?? true),
  );
  // A native entry ends the search but leaves the event untouched for the platform.
  if (!entry || entry.native) return false;
  event.preventDefault();
  event.stopPropagation();
  entry.run(session);
  return true;
}

/** A field of the board's own. The editor of a note around an embedded board is none. */
function isInTextField({ root }: BoardSession, target: EventTarget | null): boolean {
  if (!(target instanceof Element) || target.closest('.orvu-canvas-card-editor')) return false;
  const field = target.closest('input, textarea, [contenteditable="true"]');
  return field !== null && !field.contains(root);
}

export function onBoardKeyDown(session: BoardSession, event: KeyboardEvent): void {
  if (event.defaultPrevented || isImeKey(event) || isInTextField(session, event.target)) return;
  const editing = session.editing.peek() !== null;
  // During a presentation Space is taken as "Next slide" and never counts as held.
  if (dispatchBoardKey(session, event, editing) || editing || event.key !== ' ') return;
  session.held.space = true;
  event.preventDefault();
}

export function onBoardKeyUp(session: BoardSession, event: KeyboardEvent): void {
  // Clears without checking the target, so the bar cannot stay held after focus moves into a
  // field.
  if (event.key === ' ') session.held.space = false;
}
