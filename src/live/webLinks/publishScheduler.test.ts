/*
 * Checks the debounce with fake timers, and the merging of calls with a job that ends only when
 * the test rejects it.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { publishScheduler } from './publishScheduler';

afterEach(() => vi.useRealTimers());

test('a burst of changes is published once, and publishing now takes the place of that', async () => {
  vi.useFakeTimers();
  let runs = 0;
  const { schedule, now } = publishScheduler(15_000, async () => void runs++);
  for (let change = 0; change < 5; change++) {
    await vi.advanceTimersByTimeAsync(2000);
    schedule();
  }
  // Each change restarted the delay, so the 15 seconds count from the fifth one.
  await vi.advanceTimersByTimeAsync(14_999);
  expect(runs).toBe(0);
  await vi.advanceTimersByTimeAsync(1);
  expect(runs).toBe(1);
  schedule();
  // Cancels the timer just set, so the total is 2 and not 3.
  await now();
  await vi.runAllTimersAsync();
  expect(runs).toBe(2);
});

test('all that is asked during a run gives one more, also after a failure', async () => {
  const failures: (() => void)[] = [];
  const { now } = publishScheduler(0, () => new Promise((_, reject) => failures.push(reject)));
  void now();
  // The three calls get the same promise, hence a set of size 1.
  const waiting = new Set([now(), now(), now()]);
  expect([waiting.size, failures.length]).toEqual([1, 1]);
  failures[0]?.();
  await expect.poll(() => failures.length).toBe(2);
  failures[1]?.();
  await Promise.all(waiting);
  expect(failures).toHaveLength(2);
});
