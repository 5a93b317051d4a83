import '../design/tokens.css';
import '../design/sheets/layout.css';
import '../design/sheets/components.css';
import '../design/sheets/content.css';
import { expect } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../../host/testing/pageHost';
import { orvuContent } from './orvuContent';

/** Starts the page for tests, as the app does after loading it. */
export function startPage(): void {
  document.body.innerHTML = '<div id="surface"></div><div id="hosts"></div>';
  Object.defineProperty(window, 'orvuContent', { value: orvuContent });
  orvuContent.init(host.initOptions());
}

export const textbox = () => page.getByRole('textbox').first();

/** Shows a text, and waits until it can be read. */
export async function openText(path: string, surface = 'markdown', view?: string): Promise<void> {
  orvuContent.mount({ path, surface, editable: true, view: view ?? null });
  await expect.element(textbox()).toBeInTheDocument();
}

/** Types with the keyboard, before the first letter of the open text. */
export async function typeAtStart(keys: string): Promise<void> {
  await userEvent.click(textbox());
  await userEvent.keyboard(`{Control>}{Home}{/Control}${keys}`);
}
