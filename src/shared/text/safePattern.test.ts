import { expect, test } from 'vitest';
import { safePattern } from './safePattern';

test.each([
  [String.raw`^\d{4}-\d{2}-\d{2}$`, '2026-10-14', '14.10.2026'],
  [String.raw`^\d{4}-\d{2}-\d{2}[T ]\d{2}:\d{2}`, '2026-10-14 12:30', '2026-10-14'],
  [String.raw`^\d+([./-]\d{2}){2}$`, '26/10/14', '26/10'],
  [String.raw`^(?<day>\d{1,2})\. (?:Okt(?:ober)?|Nov) \d{4}( \d{1,2}:\d\d( Uhr)?)?$`, '14. Okt 2026 9:30 Uhr', 'Okt'],
  [String.raw`^[(+*]\)+$`, '+))', '+)('],
])('the pattern %s works', (pattern, fitting, other) => {
  expect([fitting, other].map((text) => safePattern(pattern)?.(text))).toEqual([true, false]);
});

test.each([
  '^(a+)+$',
  '^((a+)b?)*$',
  '^(a|a)*$',
  '^(a?){50}$',
  '^(?:(?:a{1,9}){9}){9}$',
  `^${'a?'.repeat(50)}$`,
  `^${'(a|a)'.repeat(50)}$`,
  '^a*a*a*a*a*a*a*$',
  '(',
])('the pattern %s is refused', (pattern) => {
  expect(safePattern(pattern)).toBeNull();
});

test('a text longer than any date is not tried', () => {
  expect([100, 101].map((length) => safePattern('^a*a*a*$')?.('a'.repeat(length)))).toEqual([true, false]);
});
