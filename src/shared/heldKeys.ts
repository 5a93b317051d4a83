/** The keys that were held during a press. The middle button counts as Mod. */
export function heldKeys({ metaKey, ctrlKey, button, altKey: alt, shiftKey: shift }: MouseEvent) {
  return { mod: metaKey || ctrlKey || button === 1, alt, shift };
}
