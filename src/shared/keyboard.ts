const textField = 'input, select, textarea, [contenteditable]:not([contenteditable="false"]), .cm-editor';

/** Whether a key pressed there, or the clipboard, belongs to a field or an editor. */
export function isTypingTarget(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest(textField) !== null;
}

/**
 * Whether a key belongs to an input method that is composing text. WebKit tells of the one that confirms a text only
 * after the composition, and marks it by its code alone.
 */
export function isImeKey(event: KeyboardEvent): boolean {
  return event.isComposing || event.keyCode === 229;
}

/** Runs what a key of a field stands for, and keeps that key from what is around the field. Keys that compose a word are left alone. */
export function runFieldKey(event: KeyboardEvent, keys: Readonly<Record<string, () => void>>): void {
  const run = keys[event.key];
  if (!run || isImeKey(event)) return;
  event.preventDefault();
  event.stopPropagation();
  run();
}

/** Escape closes the innermost thing, and nothing around that. */
export function takeEscape(event: KeyboardEvent, close: () => void): void {
  if (event.key !== 'Escape') return;
  event.preventDefault();
  event.stopPropagation();
  close();
}

/** The keys that were held during a press. The middle button counts as Mod. */
export function heldKeys({ metaKey, ctrlKey, button, altKey: alt, shiftKey: shift }: MouseEvent) {
  return { mod: metaKey || ctrlKey || button === 1, alt, shift };
}
