/**
 * Leaves the field that is being typed in, as a tap beside it would: titles, cells, properties and labels are stored
 * when they are left, and the phone's "back" leaves nothing. Texts in an editor save themselves and keep the caret.
 */
export function finishOpenField(): void {
  const field = document.activeElement;
  if (field instanceof HTMLElement && field.matches('input, textarea, [contenteditable]:not(.cm-content)'))
    field.blur();
}
