import { expect, test } from 'vitest';
import { haveSameParts } from './textParts';

test.each([
  ['words at one place in another order', 'A:[1][2]', 'A:[2][1]', true],
  ['such words of a script without blanks', '山に庭と海', '山に海と庭', true],
  ['other blanks', 'one\n\ntwo', 'one two', true],
  ['a word in another paragraph', 'one Ines\n\nfive', 'one five\n\nInes', false],
  ['a word that stands twice', 'one two', 'one two two', false],
  ['a word that was torn', 'one two', 'otwo ne', false],
  ['a time that nobody wrote', 'at 11:00, not 10:30', 'at 11:30, not 10:00', false],
])('two texts with %s: %s', (_, text, other, areSame) => {
  expect(haveSameParts(text, other)).toBe(areSame);
});
