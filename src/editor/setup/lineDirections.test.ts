import { expect, test } from 'vitest';
import { runsFromRight } from './lineDirections';

test.each([
  ['שלום world', true],
  ['hello שלום', false],
  ['1. > - [x] **مهمة**', true],
  ['> [!tip]- نصيحة', true],
  ['> [!tip]- Note', false],
  ['[[Compost|سماد]] and more', true],
  ['[رابط](https://example.org)', true],
  ['', false],
])('%j runs from the right: %s', (line, expected) => {
  expect(runsFromRight(line)).toBe(expected);
});
