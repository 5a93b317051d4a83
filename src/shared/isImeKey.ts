/**
 * Whether a key belongs to an input method that is composing text. WebKit tells of the one that confirms a text only
 * after the composition, and marks it by its code alone.
 */
export function isImeKey(event: KeyboardEvent): boolean {
  return event.isComposing || event.keyCode === 229;
}
