const textField = 'input, select, textarea, [contenteditable]:not([contenteditable="false"]), .cm-editor';

/** Whether a key pressed there, or the clipboard, belongs to a field or an editor. */
export function isTypingTarget(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest(textField) !== null;
}
