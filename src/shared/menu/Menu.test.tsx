/*
 * Drives the real menu in a browser with keys, taps and a mouse. One `MenuHost` is rendered for
 * the whole run, and tests open menus in it through `openMenu`, then read the result from the DOM
 * or from `ran`, the log of what was triggered. The style sheets are loaded because many checks
 * compare positions in pixels. Tests that change the viewport set it back to 390 by 844 at their
 * end, since later ones count on that size.
 */
import '../../design/tokens.css';
import '../../design/sheets/layout.css';
import '../../design/sheets/components.css';
import { signal } from '@preact/signals';
import { render } from 'preact';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { tapMiddle } from '../../../tests/support/tapAt';
import { MenuHost } from './MenuHost';
import { phoneMenuEntries } from './menuEntries';
import { closeMenu, type MenuEntry, menuOpen, openMenu } from './menuState';

const ran: string[] = [];
const item = (label: string, more = {}) => ({ label, run: () => ran.push(label), ...more });
/**
 * Unlike `ran`, this isn't reset between tests. The toggle test expects to find it false, so a
 * test that pins earlier would have to undo that.
 */
const isPinned = signal(false);

/**
 * A function rather than a list, so that calling it again reads `isPinned` anew. The disabled
 * first item and the separator are there for the keys to skip.
 */
const noteMenu = (): readonly MenuEntry[] => [
  { heading: 'Soil notes' },
  item('Off', { disabled: true }),
  item('Open'),
  item('Pin', { checked: isPinned.value, keepOpen: true, run: () => (isPinned.value = !isPinned.value) }),
  'sep',
  item('Look', { items: [item('Wide'), item('Narrow')] }),
  item('Delete', { danger: true }),
];

const hosts = document.createElement('div');
const button = document.createElement('button');
const link = document.createElement('a');
const slider = document.createElement('input');
document.body.append(button, link, slider, hosts);
button.textContent = 'Menu';
link.textContent = 'Under';
link.onclick = () => ran.push('Under');
// Logged apart from the click, so a test can tell whether even the start of a touch reached the
// page under the menu.
link.onpointerdown = () => ran.push('Pressed');
link.style.cssText = 'position: fixed; left: 20px; bottom: 20px; padding: 20px';
slider.type = 'range';
slider.value = '0';
slider.style.cssText = 'position: fixed; left: 20px; bottom: 120px';
button.onclick = () => openMenu(button, noteMenu);
render(<MenuHost />, hosts);

// Closing comes first, so a menu left open by the test before can't take part in the next one.
beforeEach(() => {
  closeMenu();
  ran.length = 0;
  document.documentElement.dataset.orvuPlatform = 'phone';
  button.style.cssText = 'position: fixed; left: 40px; top: 40px';
});

/**
 * Looks only inside the focused element, so it tells both which item is marked and that its level
 * has the focus. It is undefined until a level has taken the focus, which is why tests poll it
 * after opening.
 */
const cursor = () => document.activeElement?.querySelector('.is-cursor')?.textContent;
/**
 * A submenu is drawn after its parent, so index 0 is the menu itself and index 1 its open submenu.
 */
const menus = () => [...hosts.querySelectorAll('.orvu-menu')];
const press = (...keys: readonly string[]) => userEvent.keyboard(keys.map((key) => `{${key}}`).join(''));

test('keys go round the enabled items, into submenus and back, and the focus returns before an item runs', async () => {
  button.focus();
  await press('Enter');
  await expect.poll(cursor).toBe('Open');
  await press('ArrowUp');
  expect(cursor()).toBe('Delete');
  // From Delete, ArrowDown wraps to Open, as Off is disabled. End goes to Delete, ArrowUp to Look,
  // and ArrowRight opens its submenu.
  await press('ArrowDown', 'End', 'ArrowUp', 'ArrowRight');
  await expect.poll(cursor).toBe('Wide');
  await press('Escape');
  await expect.poll(cursor).toBe('Look');
  expect(menus()).toHaveLength(1);

  openMenu(button, [item('Where', { run: () => ran.push(document.activeElement?.textContent ?? '') })]);
  await expect.poll(cursor).toBe('Where');
  await press('Enter');
  // The item logs the text of the focused element as it runs. "Menu" is the button's text, so the
  // focus was already back there.
  expect(ran).toEqual(['Menu']);
  expect(menuOpen.value).toBe(false);
});

test('a toggle leaves the menu open and shows its new state', async () => {
  await page.getByText('Menu').click();
  const pin = page.getByRole('menuitemcheckbox');
  await expect.element(pin).not.toBeChecked();
  // The click must both flip the signal and have the entries read again, or the box would stay
  // unchecked.
  await pin.click();
  await expect.element(pin).toBeChecked();
});

test('keys mean nothing to a menu without anything to choose', async () => {
  openMenu(button, [item('Off', { disabled: true })]);
  await expect.poll(() => document.activeElement?.role).toBe('menu');
  const unhandled: string[] = [];
  const listen = (event: KeyboardEvent) => unhandled.push(event.key);
  // Listens on the window, which a key reaches only if the menu didn't stop it on its way up.
  addEventListener('keydown', listen);
  await press('ArrowDown', 'Enter');
  removeEventListener('keydown', listen);
  expect(unhandled).toEqual(['ArrowDown', 'Enter']);
  expect(ran).toEqual([]);
});

test('a finger opens a submenu below its item, folds it again, and taps the menu away without hitting the page', async () => {
  await tapMiddle(button);
  const look = page.getByRole('menuitem', { name: 'Look' });
  await expect.element(look).toBeVisible();
  await tapMiddle(look.element());
  await expect.poll(menus).toHaveLength(2);
  expect(menus()[1]?.getBoundingClientRect().top).toBeGreaterThanOrEqual(look.element().getBoundingClientRect().bottom);
  await tapMiddle(look.element());
  await expect.poll(menus).toHaveLength(1);

  // This tap closes the menu and must log nothing. The next one hits the link, so the log holds a
  // single "Pressed" and "Under"; a leak from the first tap would show as extra entries.
  await tapMiddle(link);
  await expect.poll(menus).toHaveLength(0);
  await tapMiddle(link);
  await expect.poll(() => ran).toEqual(['Pressed', 'Under']);

  await tapMiddle(button);
  await expect.poll(menus).toHaveLength(1);
  // The browser learns only with a frame that touches may be refused now. No finger comes before that.
  for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
  // A tap on the middle of a range input sets it to 50. Its value of 0 shows that the touch which
  // closed the menu never got to it.
  await tapMiddle(slider);
  await expect.poll(menus).toHaveLength(0);
  expect(slider.value).toBe('0');
  await tapMiddle(slider);
  await expect.poll(() => slider.value).toBe('50');
});

test('a mouse opens submenus by pointing at their items, beside them where there is room', async () => {
  // Widened so that the submenu has room beside its item. At that place it overlaps the item by 4
  // pixels and starts 4 pixels higher.
  await page.viewport(844, 600);
  openMenu(button, noteMenu);
  const look = page.getByRole('menuitem', { name: 'Look' });
  await look.hover();
  await expect.poll(menus).toHaveLength(2);
  const { right, top } = look.element().getBoundingClientRect();
  expect(menus()[1]?.getBoundingClientRect()).toMatchObject({ left: right - 4, top: top - 4 });
  await page.getByText('Delete').hover();
  await expect.poll(menus).toHaveLength(1);
  await page.viewport(390, 844);
});

// Long and short submenus are opened from several heights, so that they get placed differently
// around the item. An empty log after the click shows that no folder lay under the pointer; the
// last folder must still be reachable.
test.each([
  [100, 40],
  [400, 40],
  [800, 40],
  [400, 3],
])("a mouse that clicks an item %i px down doesn't reach the %i entries of its submenu", async (top, count) => {
  const folders = Array.from({ length: count }, (_, index) => item(`Folder ${index}`));
  openMenu({ x: 10, y: top }, [item('Rename'), item('Move to…', { items: folders }), item('Delete')]);
  const moveTo = page.getByRole('menuitem', { name: 'Move to…' });
  await moveTo.hover();
  await expect.poll(menus).toHaveLength(2);
  await moveTo.click();
  expect(ran).toEqual([]);
  const last = page.getByText(`Folder ${count - 1}`, { exact: true });
  await last.click();
  expect(ran).toEqual([`Folder ${count - 1}`]);
});

// The first resize changes only the height, as a vanishing keyboard does, and the menu ends up at
// the 480 it was opened for. The second also changes the width, and that closes it.
test('the menu outlives the keyboard that it sends away, but not a turn of the phone', async () => {
  await page.viewport(390, 500);
  openMenu({ x: 100, y: 480 }, noteMenu);
  await expect.poll(cursor).toBe('Open');
  await page.viewport(390, 844);
  await expect.poll(() => menus()[0]?.getBoundingClientRect().top).toBe(480);
  await page.viewport(844, 390);
  await expect.poll(menus).toHaveLength(0);
  await page.viewport(390, 844);
});

// The window is 390 by 844 and the menu keeps 8 pixels from its edges. So a button 40 from the
// right gives a right edge of 350, and the lowest bottom edge is 844 - 8 = 836.
test.each([
  ['under its start', 'left: 40px; top: 40px', 'start', { left: 40 }],
  ['under its end', 'right: 40px; top: 40px', 'end', { right: 350 }],
  ['inside the window at its left edge', 'left: 0; top: 40px', 'end', { left: 8 }],
  ['inside the window at its lower edge', 'left: 40px; bottom: 0', 'start', { left: 40, bottom: 836 }],
] as const)('a menu opens at an element, %s', async (_, place, align, edges) => {
  button.style.cssText = `position: fixed; ${place}`;
  openMenu(button, noteMenu, { align });
  await expect.poll(cursor).toBe('Open');
  // `toMatchObject` compares only the edges that a row names, so the default for `bottom` doesn't
  // matter to the others.
  const { left, right, bottom = 0 } = menus()[0]?.getBoundingClientRect() ?? {};
  expect({ left, right, bottom: Math.round(bottom) }).toMatchObject(edges);
});

test('on the phone entries for the desktop go, and with them the separators around them', () => {
  const window = item('New window', { desktopOnly: true });
  const [a, b] = [item('a'), item('b')];
  // Dropping the desktop entries leaves separators at the start, at the end and two in a row. Only
  // the one between a and b may remain.
  expect(phoneMenuEntries([window, 'sep', a, 'sep', window, 'sep', b, 'sep', window])).toEqual([a, 'sep', b]);
});
