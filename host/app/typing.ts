import { signal } from '@preact/signals';
import { shortcutPlatform } from '../../src/shared/shortcuts/shortcutKeys';

/** Whether the focus is in a text of the page. What is pressed then stays where it is until it was clicked. */
export const isTyping = signal(false);

let openPage: Document | null = null;

export function watchTyping(page: Document): void {
  openPage = page;
  let isPressed = false;
  // The click comes with the release, and the focus of a tap changes just before it.
  const lookAfterClick = () =>
    void setTimeout(() => {
      if (!isPressed) isTyping.value = isText(page.activeElement);
    });
  page.addEventListener('pointerdown', () => {
    isPressed = true;
  });
  for (const type of ['pointerup', 'pointercancel']) {
    page.addEventListener(type, () => {
      isPressed = false;
      lookAfterClick();
    });
  }
  page.addEventListener('focusin', ({ target }) => {
    if (isText(target)) isTyping.value = true;
  });
  page.addEventListener('focusout', lookAfterClick);
}

const textbox = '[contenteditable="true"]';

/** Puts the caret into the open text, if there is one. */
export function startTyping(): void {
  openPage?.querySelector<HTMLElement>(textbox)?.focus();
}

/** Where keys do something: the list, grid or board of a screen that is no text. */
const keyedPart =
  '[data-surface]:not([data-surface="markdown"], [data-surface="folder"], [data-surface="code"]) [tabindex]';

/** Has what was just opened hear the keyboard, unless something in the page does. */
export async function handOverKeys(): Promise<void> {
  await elementInPage('[data-surface] > *');
  if (!openPage?.hasFocus()) {
    openPage?.defaultView?.focus();
    // A caret would scroll a text to itself that was left further down.
    if (!openPage?.querySelector('.orvu-note-scroll')?.scrollTop) startTyping();
  }
  const isFree = openPage?.activeElement?.matches('body, #surface');
  if (isFree) openPage?.querySelector<HTMLElement>(keyedPart)?.focus({ preventScroll: true });
}

/** Sends the open screen a shortcut, as a keyboard would. */
export function pressPageKey({ key, shiftKey = false }: { readonly key: string; readonly shiftKey?: boolean }): void {
  const surface = openPage?.getElementById('surface');
  const focused = openPage?.activeElement ?? null;
  const target = surface?.contains(focused) ? focused : surface?.querySelector('[tabindex="0"]');
  const mod = shortcutPlatform() === 'meta' ? { metaKey: true } : { ctrlKey: true };
  pressKey(target, { key, shiftKey, ...mod });
}

/** Asks the calendar that is open, or just being opened, for a new event, as its key does. */
export async function startEvent(): Promise<void> {
  pressKey(await elementInPage('[data-surface="calendar"] [tabindex]'), { key: 'n' });
}

/** Goes on writing below the caret's line. */
export function startNextLine(): void {
  pressKey(openPage?.activeElement, { key: 'Enter' });
}

function pressKey(target: Element | null | undefined, key: KeyboardEventInit): void {
  target?.dispatchEvent(new KeyboardEvent('keydown', { ...key, bubbles: true, cancelable: true }));
}

/** The text of a note that is being opened, once it can be written in. Null when that doesn't happen within seconds. */
export function openText(path: string): Promise<HTMLElement | null> {
  return elementInPage(`[data-orvu-path="${CSS.escape(path)}"] ${textbox}`);
}

async function elementInPage(selector: string): Promise<HTMLElement | null> {
  for (const end = Date.now() + 5000; Date.now() < end; ) {
    const element = openPage?.querySelector<HTMLElement>(selector);
    if (element) return element;
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
  return null;
}

/** Elements of the frame have classes of their own: `instanceof` doesn't know them. */
function isText(target: EventTarget | null): boolean {
  return target !== null && 'isContentEditable' in target && target.isContentEditable === true;
}
