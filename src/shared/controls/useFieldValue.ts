import type { RefObject } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';

/**
 * The reference for a field that hands over its text only when it is left. Unlike a `value` prop, this leaves what is
 * being typed alone when the field is rendered again, and what couldn't be stored while it is `held`; at any other time
 * the field shows `value`.
 */
export function useFieldValue<Field extends HTMLInputElement | HTMLTextAreaElement = HTMLInputElement>(
  value: string,
  held = false,
): RefObject<Field | null> {
  const field = useRef<Field>(null);
  const shown = useRef(value);
  useLayoutEffect(() => {
    const input = field.current;
    if (!input) return;
    const isTypedIn = input === document.activeElement && input.value !== shown.current;
    if (!isTypedIn && !held && input.value !== value) input.value = value;
    shown.current = value;
  });
  return field;
}
