import '../../src/design/tokens.css';
import '../../src/design/sheets/layout.css';
import '../../src/design/sheets/components.css';
import '../../src/design/sheets/content.css';
import { expect } from 'vitest';
import { type Locator, page, userEvent } from 'vitest/browser';
import { host } from './pageHost';
import type { Person } from '../../host/core/host';
import { orvuContent } from '../../src/shell/orvuContent';
import { tapAt } from './tapAt';

/** Starts the page for tests, as the app does after loading it. */
export function startPage(): void {
  initPage('local');
}

/** Starts the page for somebody who is signed in: see `sharedFolderFiles`. */
export function startPageAs(person: Person): void {
  initPage(host.enterScene(person));
}

function initPage(userId: string): void {
  document.body.innerHTML = '<div id="surface"></div><div id="hosts"></div>';
  Object.defineProperty(window, 'orvuContent', { value: orvuContent });
  orvuContent.init(host.initOptions({ userId }));
}

/** The open text, not the fields of its title and its properties. */
export const textbox = () => page.getByLabelText(/^Text$/).first();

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

const framesOfRest = 10;

/** Where an element is once it stands still, however often it is drawn anew: nobody taps a thing that moves. */
export async function restingPlace(find: () => Element): Promise<DOMRect> {
  find().scrollIntoView({ block: 'nearest' });
  let place = new DOMRect();
  for (let rest = 0; rest < framesOfRest; rest += 1) {
    await new Promise(requestAnimationFrame);
    const next = find().getBoundingClientRect();
    if (next.x !== place.x || next.y !== place.y) rest = 0;
    place = next;
  }
  return place;
}

/** A finger near the start of an element, once that stands still. */
export async function tap(target: Element | Locator): Promise<void> {
  const { x, y, height } = await restingPlace(() => (target instanceof Element ? target : target.element()));
  await tapAt(x + 60, y + height / 2);
}
