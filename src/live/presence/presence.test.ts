import { expect, test } from 'vitest';
import '../../../tests/support/pageHost';
import { reduceFollow } from './follow';
import { pathInSpace, roomFor, vaultPathFromSpace } from './liveRooms';
import { encodePresenceFrame, type PresenceRecord, parsePresenceFrame } from './presenceFrames';
import { type PresenceMap, prunePresence, withPresenceRecord } from './presenceStore';
import { peersFromPresence, presenceStatusText } from './presentPeople';

const vault = { room: 'v', prefix: '', file: false };
const projects = { room: 'p', prefix: 'Projects', file: false };
const plan = { room: 'f', prefix: 'Notes/plan.md', file: true };
const record: PresenceRecord = {
  account_id: 'a',
  name: '',
  path: null,
  openedAt: 0,
  mode: 'viewing',
  idle: false,
  ts: 0,
};
const frame = (text: string) => Uint8Array.of(1, ...new TextEncoder().encode(text));

test.each([
  ['Projects/a.md', projects, 'a.md'],
  ['Projects2/a.md', vault, 'Projects2/a.md'],
  ['Notes/plan.md', plan, 'plan.md'],
])('%s has its room, and a path in it that leads back', (path, room, inside) => {
  expect(roomFor(path, [vault, projects, plan])).toBe(room);
  expect([pathInSpace(path, room), vaultPathFromSpace(inside, room)]).toEqual([inside, path]);
});

test('a frame is read with suspicion', () => {
  expect(parsePresenceFrame(encodePresenceFrame({ ...record, name: 'Inês' }))).toEqual({ ...record, name: 'Inês' });
  const odd = { account_id: 'a', name: 'n'.repeat(200), path: 'x/../y', openedAt: '1', mode: 'EDITING', idle: 1 };
  expect(parsePresenceFrame(frame(JSON.stringify(odd)))).toEqual({ ...record, name: 'n'.repeat(128) });
  for (const text of ['', '{', '[]', '{"account_id":""}']) expect(parsePresenceFrame(frame(text))).toBeNull();
});

test('of one person’s devices the latest with something open counts, until it is silent for 45 s', () => {
  const devices = [
    ['a', 'old.md'],
    ['a', 'new.md'],
    ['a', null],
    ['me', 'own.md'],
  ] as const;
  const map = devices.reduce<PresenceMap>(
    (known, [account_id, path], at) => withPresenceRecord(known, 'p', `c${at}`, { ...record, account_id, path }, at),
    new Map(),
  );
  const places = (now: number) =>
    peersFromPresence(prunePresence(map, now), [projects], 'me').map(({ local }) => local);
  expect([places(44_999), places(45_001), places(45_002)]).toEqual([['Projects/new.md'], [null], []]);
});

test.each([
  ['a.md', 'a.md'],
  ['Projects', 'Projects'],
  ['All.table', 'All.table'],
  ['a.html', null],
])('who follows somebody to %s opens %s', (local, opened) => {
  const { state } = reduceFollow(null, { kind: 'start', account_id: 'a', name: '' });
  expect(reduceFollow(state, { kind: 'peer', local }).open).toBe(opened);
});

test.each([
  [-5, 'Viewing · now'],
  [59, 'Viewing · 59m'],
  [60, 'Viewing · 1h'],
])('%i minutes read as %s', (minutes, text) => {
  expect(presenceStatusText(record, minutes * 60_000)).toBe(text);
});
