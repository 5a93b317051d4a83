import { expect, onTestFinished, test } from 'vitest';
import { createEditor } from './createEditor';
import { isRightToLeft } from './lineDirections';

test.each([
  ['שלום world', true],
  ['hello שלום', false],
  ['1. > - [x] **مهمة**', true],
  ['> [!tip]- نصيحة', true],
  ['> [!tip]- Note', false],
  ['[[Compost|سماد]] and more', true],
  ['[رابط](https://example.org)', true],
  ['> - [ ] ', null],
])('%j runs from the right: %s', (line, expected) => {
  expect(isRightToLeft(line)).toBe(expected);
});

test('a line without words runs like the text above it', () => {
  const doc = 'שלום\n>\n\nhello\n';
  const { view, destroy } = createEditor({ doc, editable: true, parent: document.body });
  onTestFinished(destroy);
  expect(Array.from(view.contentDOM.children, (line) => line.getAttribute('dir'))).toEqual([
    'rtl',
    'rtl',
    'rtl',
    null,
    null,
  ]);
});
