import { expect, test } from 'vitest';
import { taskLinkTarget } from './taskLine';

test.each([
  ['- [ ] [[Tasks/Plan|the plan]]\r', 'Tasks/Plan|the plan'],
  ['> 1. [x]  [[Plan]] ', 'Plan'],
  ['- [ ] [[Plan]] soon', null],
  ['- [ ] [[Anna]] calls [[Bob]]', null],
  ['- [ ] [[]]', null],
  ['- [[Plan]]', null],
])('%j is the task %j', (line, target) => {
  expect(taskLinkTarget(line)).toBe(target);
});
