import { render } from 'preact';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { closePopover, openPopoverId } from '../popover/popoverState';
import { TrustBadge } from './TrustBadge';

test.each([
  ['on a page opens a popover', '', 'trust-e2ee', false],
  ['in a popover unfolds there and leaves the popover open', 'orvu-popover', null, true],
])('a trust badge %s', async (_, container, popover, unfolds) => {
  closePopover();
  const place = document.createElement('div');
  place.className = container;
  document.body.replaceChildren(place);
  render(<TrustBadge kind="e2ee" />, place);
  await page.getByRole('button').click();
  expect(openPopoverId.value).toBe(popover);
  expect(place.querySelector('.orvu-trust-details') !== null).toBe(unfolds);
});
