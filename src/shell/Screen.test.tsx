/*
 * Checks that the first component fetched for a loader is kept: `load` makes a new function each
 * time, and drawing the second would replace the input.
 */
import { render } from 'preact';
import { expect, test } from 'vitest';
import { fetchScreen, Screen, type ScreenProps } from './Screen';

test('an open screen stays the same when its script is fetched once more', async () => {
  const load = async () => (_: ScreenProps) => <input />;
  const draw = (target: string) =>
    render(<Screen load={load} leafId="1" surface="code" target={target} initialView={null} />, document.body);
  await fetchScreen(load);
  draw('a');
  const field = document.querySelector('input');
  await fetchScreen(load);
  draw('b');
  expect(field).not.toBeNull();
  expect(document.querySelector('input')).toBe(field);
});
