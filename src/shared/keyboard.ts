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

/** The keys that were held during a press. The middle button counts as Mod. */
export function heldKeys({ metaKey, ctrlKey, button, altKey: alt, shiftKey: shift }: MouseEvent) {
  return { mod: metaKey || ctrlKey || button === 1, alt, shift };
}
