import { expect, onTestFinished, test, vi } from 'vitest';
import { endTyping, noticeTyping, whenTypingRests } from './whenTypingRests';

test('what would hold up a letter waits for a pause in typing, and is done once', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const done: string[] = [];
  whenTypingRests('a', () => done.push('at once'));
  noticeTyping();
  whenTypingRests('a', () => done.push('first'));
  vi.advanceTimersByTime(900);
  noticeTyping();
  whenTypingRests('a', () => done.push('second'));
  vi.advanceTimersByTime(900);
  expect(done).toEqual(['at once']);
  vi.advanceTimersByTime(200);
  expect(done).toEqual(['at once', 'second']);
  noticeTyping();
  whenTypingRests('b', () => done.push('left'));
  endTyping();
  expect(done).toEqual(['at once', 'second', 'left']);
});
