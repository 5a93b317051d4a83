import type { RefObject } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { useFinishedFields } from './finishOpenField';

/** Keeps a text area as high as its text, for WebKit before 26.2, which has no `field-sizing`. Answers what ends it. */
function growWithText(area: HTMLTextAreaElement): () => void {
  const fit = () => {
    area.style.height = 'auto';
    area.style.height = `${area.scrollHeight + area.offsetHeight - area.clientHeight}px`;
  };
  fit();
  for (const event of ['input', 'blur']) area.addEventListener(event, fit);
  return () => {
    for (const event of ['input', 'blur']) area.removeEventListener(event, fit);
  };
}

/**
 * The reference for a field that hands over its text only when it is left, as it is before it goes away. Unlike a `value`
 * prop, this leaves what is being typed alone when the field is rendered again, and what couldn't be stored while it is
 * `held`; at any other time the field shows `value`.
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
    if (input instanceof HTMLTextAreaElement && !CSS.supports('field-sizing', 'content')) return growWithText(input);
  });
  useFinishedFields(field);
  return field;
}
