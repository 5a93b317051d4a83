import { expect, onTestFinished, test, vi } from 'vitest';
import { whenStill } from './whenStill';

test('what would jerk waits until nothing scrolls, but not for ever', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const done: string[] = [];
  const scrollFor = (ms: number) => {
    for (let time = 0; time < ms; time += 100) {
      document.body.dispatchEvent(new Event('scroll'));
      vi.advanceTimersByTime(100);
    }
  };
  whenStill('a', () => done.push('at once'));
  expect(done).toEqual(['at once']);
  document.body.dispatchEvent(new Event('scroll'));
  whenStill('a', () => done.push('after scrolling'));
  scrollFor(2000);
  expect(done).toEqual(['at once']);
  vi.advanceTimersByTime(400);
  expect(done).toEqual(['at once', 'after scrolling']);
  document.body.dispatchEvent(new Event('scroll'));
  whenStill('a', () => done.push('while it scrolls on'));
  scrollFor(6000);
  expect(done.at(-1)).toBe('while it scrolls on');
});
