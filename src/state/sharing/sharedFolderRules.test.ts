/*
 * Checks the path rules for shared folders and the choice of members who still need a key.
 */
import { expect, test } from 'vitest';
import { cleanFolderPath, membersAwaitingKeys, prefixesOverlap, spaceCovering } from './sharedFolderRules';

test.each([
  ['', 'a', true],
  ['a/b', 'a', true],
  ['a/b', 'a/b/c', true],
  ['a/b', 'a/bc', false],
])('"%s" and "%s" overlap: %s', (a, b, overlap) => {
  // Overlap has no direction, so both orders must agree. "a/b" and "a/bc" share letters but no
  // whole folder name.
  expect([prefixesOverlap(a, b), prefixesOverlap(b, a)]).toEqual([overlap, overlap]);
});

// The order of the list decides, not the depth: "Trips" would cover the boats too, but
// "Trips/Lake" comes first.
test('the first shared folder that a path touches covers it', () => {
  const spaces = ['Trips/Lake', 'Trips', 'Home'].map((prefix) => ({ prefix, name: prefix }));
  expect(cleanFolderPath('Trips\\Lake\\')).toBe('Trips/Lake');
  expect(spaceCovering(spaces, '/Trips/Lake/Boats/')?.name).toBe('Trips/Lake');
  expect(spaceCovering(spaces, 'Garden')).toBeNull();
});

test('only owners of a sealed key give it on', () => {
  const members = [{ has_key: true }, { has_key: false }];
  const mine = { role: 'owner', wrapped: 'key', members } as const;
  // The first fails by its role, the second by its missing key, which leaves the third.
  const spaces = [{ ...mine, role: 'editor' as const }, { ...mine, wrapped: null }, mine];
  expect(membersAwaitingKeys(spaces)).toEqual([{ space: mine, member: members[1] }]);
});
