/** Whether an event happened where text is typed, so that keys and the clipboard belong to that text. */
export function isTextEntryTarget(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest('input, textarea, [contenteditable="true"], .cm-editor') !== null;
}
