/*
 * Starts the page with no vault and mounts each surface of the table in turn, to show that a
 * missing vault leads to a message and not to a failure.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { host } from '../support/pageHost';
import { orvuContent } from '../../src/shell/orvuContent';
import { surfaceTable } from '../../src/shell/surfaces';

test('without a vault the page starts, says so, and every surface mounts', async () => {
  const errors = vi.spyOn(console, 'error');
  onTestFinished(() => errors.mockRestore());
  document.body.innerHTML = '<div id="surface"></div><div id="hosts"></div>';
  // Asked for before init, so the snapshot is caught whenever it comes. The exact list below holds
  // no explorer event, so it has to arrive after init has returned.
  const snapshot = host.events.next('explorer');
  orvuContent.init(host.initOptions({ vaultRoot: null }));

  const told = host.events.all.map(({ name, payload }) => [name, payload]);
  expect(told).toEqual([
    ['error', { message: 'no vault in this window' }],
    ['presence', { people: [] }],
    ['overlay', { open: false }],
  ]);
  expect(await snapshot).toMatchObject({ files: 0, root: [] });

  for (const [surface, row] of Object.entries(surfaceTable)) {
    if ('load' in row) await row.load();
    orvuContent.mount({ path: 'Tea', surface, editable: true });
    await expect.poll(() => document.querySelector('.orvu-embed-leaf > *'), { message: surface }).not.toBeNull();
  }
  expect(errors).not.toHaveBeenCalled();
});
