/*
 * Tests popovers in a real browser, since sizes, focus and presses need actual layout and the
 * app's styles. A table checks `placePopover` alone on bare panels; the other tests open popovers
 * through the shared state and watch what the hosts draw. The hosts are rendered once for all
 * tests, so a popover left open would reach into the next one.
 */
import '../../design/tokens.css';
import '../../design/sheets/layout.css';
import '../../design/sheets/components.css';
import { signal } from '@preact/signals';
import { render } from 'preact';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { DialogHost } from '../dialog/DialogHost';
import { closeDialog, confirm } from '../dialog/dialogState';
import { Modal } from '../dialog/Modal';
import { MenuHost } from '../menu/MenuHost';
import { openMenu } from '../menu/menuState';
import { PopoverHost } from './Popover';
import { placePopover } from './placePopover';
import { closePopover, openPopover, openPopoverId, popoverOpen } from './popoverState';

/**
 * Holds what a test puts on the page. The hosts have their own container, because a new render
 * into this one replaces what the last one drew.
 */
const surface = document.body.appendChild(document.createElement('div'));
const hosts = document.body.appendChild(document.createElement('div'));
render(
  <>
    <DialogHost />
    <MenuHost />
    <PopoverHost />
  </>,
  hosts,
);

// Runs after a failed test too, which may have stopped with its popover open.
afterEach(closePopover);

/** The window is 390 x 844. */
test.each([
  ['below', 'bottom', 'start', { left: 100, top: 100 }, [200, 300], { left: 100, top: 124 }],
  ['above when it does not fit below', 'bottom', 'start', { left: 100, top: 700 }, [200, 300], { left: 100, top: 396 }],
  [
    'pushed up when it fits neither way',
    'bottom',
    'start',
    { left: 100, top: 400 },
    [200, 500],
    { left: 100, top: 336 },
  ],
  ['above when that is the wish', 'top', 'start', { left: 100, top: 400 }, [200, 300], { left: 100, top: 96 }],
  [
    'below against the wish when it fits only there',
    'top',
    'start',
    { left: 100, top: 100 },
    [200, 300],
    { left: 100, top: 124 },
  ],
  ['ending where its control ends', 'bottom', 'end', { left: 300, top: 100 }, [200, 300], { left: 140, top: 124 }],
  ['inside the window on the right', 'bottom', 'start', { left: 300, top: 100 }, [200, 300], { left: 182, top: 124 }],
  [
    'from the left margin when it is too wide',
    'bottom',
    'end',
    { left: 300, top: 100 },
    [600, 300],
    { left: 8, top: 124 },
  ],
] as const)('a popover lies %s', (_, side, align, { left, top }, [width, height], expected) => {
  const panel = surface.appendChild(document.createElement('div'));
  panel.style.cssText = `position: fixed; width: ${width}px; height: ${height}px`;
  // The control is 40 x 20, and the gap to it is 4. Below a top of 100 the panel starts at 100 +
  // 20 + 4 = 124; above a top of 700 it starts at 700 - 4 - 300 = 396. The margin to the window is
  // 8, so a width of 200 starts at 390 - 8 - 200 = 182 at the most.
  const anchor = { left, top, right: left + 40, bottom: top + 20 };
  expect(placePopover(panel, anchor, side, align)).toMatchObject(expected);
  panel.remove();
});

test('a popover follows what it shows, stays inside the window and gives the focus back', async () => {
  // The popover's content reads this signal while it is drawn, so a new value redraws the open
  // panel.
  const lines = signal(1);
  render(
    <button type="button" style="position: fixed; left: 20px; bottom: 200px">
      Sort
    </button>,
    surface,
  );
  const button = page.getByText('Sort').element();
  if (!(button instanceof HTMLElement)) throw new Error('No button');
  openPopover(button, () => <div style={`height: ${lines.value * 100}px`}>Lines</div>, { id: 'sort' });
  const panel = page.getByRole('dialog');
  // The focus must have left the button, or the last check would pass without anything being given
  // back.
  await expect.element(panel).toHaveFocus();
  expect(openPopoverId.value).toBe('sort');
  // The button ends 200 px above the window's bottom. One line fits below it, five don't, so the
  // panel has to change sides.
  lines.value = 5;
  // Five lines of 100 px, and 24 px that the panel adds around them. Polled, as the redraw follows
  // the signal with a delay.
  await expect.poll(() => Math.round(panel.element().getBoundingClientRect().height)).toBe(524);
  await expect.poll(() => panel.element().getBoundingClientRect().bottom).toBeLessThan(button.offsetTop);
  await userEvent.keyboard('{Escape}');
  expect(popoverOpen.value).toBe(false);
  expect(document.activeElement).toBe(button);
});

test('presses in a menu or dialog opened from a popover leave it open, those on the page close it', async () => {
  render(<p style="position: fixed; bottom: 0">Page</p>, surface);
  openPopover(surface, () => <button type="button">Inside</button>);
  await page.getByText('Inside').click();
  // The entry has no `run`, so pressing it does nothing but close the menu.
  openMenu({ x: 20, y: 200 }, [{ label: 'Entry' }]);
  await page.getByText('Entry').click();
  // Not awaited, because the test has to go on and press inside the open dialog.
  void confirm({ title: 'Sure?', body: '', confirmLabel: 'Yes' });
  await page.getByText('Sure?').click();
  closeDialog();
  // One check covers the three presses: nothing opens the popover again in between, so it would be
  // false if one of them had closed it.
  expect(popoverOpen.value).toBe(true);
  await page.getByText('Page').click();
  expect(popoverOpen.value).toBe(false);
});

test('a popover opened out of a dialog lies over it, and a press on that dialog or beside it closes it', async () => {
  // Gets a container of its own inside `hosts`: rendering into `hosts` itself would replace the
  // three hosts.
  render(
    <Modal title="Task" onClose={() => {}}>
      <button type="button" onClick={(event) => openPopover(event.currentTarget, () => 'Dates')}>
        Due
      </button>
    </Modal>,
    hosts.appendChild(document.createElement('div')),
  );
  await page.getByText('Due').click();
  await page.getByText('Dates').click();
  expect(popoverOpen.value).toBe(true);
  await page.getByText('Task').click();
  expect(popoverOpen.value).toBe(false);

  // The press on the title closed the popover, so it is opened anew, and checked, before the press
  // beside the dialog.
  await page.getByText('Due').click();
  expect(popoverOpen.value).toBe(true);
  // Near the scrim's corner, since a click without a position goes to the middle, where the dialog
  // may lie.
  await userEvent.click(document.querySelector('.orvu-scrim') ?? surface, { position: { x: 5, y: 5 } });
  expect(popoverOpen.value).toBe(false);
});
