import { signal } from '@preact/signals';

/** Whether the focus is in a text of the page. */
export const isTyping = signal(false);

let openPage: Document | null = null;

export function watchTyping(page: Document): void {
  openPage = page;
  page.addEventListener('focusin', ({ target }) => {
    isTyping.value = isText(target);
  });
  page.addEventListener('focusout', () => {
    isTyping.value = false;
  });
}

/** Puts the caret into the open text, if there is one. */
export function startTyping(): void {
  openPage?.querySelector<HTMLElement>('[contenteditable="true"]')?.focus();
}

/** Elements of the frame have classes of their own: `instanceof` doesn't know them. */
function isText(target: EventTarget | null): boolean {
  return target !== null && 'isContentEditable' in target && target.isContentEditable === true;
}
