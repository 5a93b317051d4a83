/*
 * Tests the account and live-room requests through a host over files in memory. `openVault` makes
 * one host and returns a function that connects pages to it, so pages can meet in a room only if
 * they come from the same `openVault` call. Each page collects its live events in `events`, which
 * the last test compares in full.
 */
import { expect, test, vi } from 'vitest';
import { sharedFolderFiles } from '../../../tests/support/sharedFolderFiles';
import { toBase64 } from '../base64';
import { createHost } from '../createHost';
import type { Person } from '../host';
import { memoryFiles } from '../memoryFiles';

function openVault(content = sharedFolderFiles) {
  const files = memoryFiles();
  for (const [path, text] of content) files.write(path, new TextEncoder().encode(text));
  const host = createHost(files);
  return (person: Person) => {
    const events: unknown[] = [];
    return { ...host.connect(person, (member, event) => member === 'liveEvent' && events.push(event)), events };
  };
}

test.each([
  ['nobody is signed in', openVault()(null)],
  ['the vault has no accounts', openVault([])('first')],
])('there is no account and no room when %s', async (_, page) => {
  expect(await page.request('host.accountMe', [])).toBeNull();
  expect(await page.request('host.liveStatus', [])).toEqual({ state: 'off', rooms: [] });
  expect(await page.request('host.liveDocJoin', ['shared/a.md'])).toBeNull();
});

test('a shared folder lists both people with their roles', async () => {
  expect(await openVault()('second').request('host.spacesRemote', [])).toMatchObject([
    { id: 'team', role: 'editor', members: [{ display_name: 'Ines', role: 'owner' }, { display_name: 'Tomas' }] },
  ]);
});

test('a room relays between its pages only, and tells who comes and goes', async () => {
  const connect = openVault();
  const [first, second, outsider] = [connect('first'), connect('second'), connect(null)];
  const room = 'team:a.md';
  expect(await first.request('host.liveDocJoin', ['shared/a.md'])).toBe(room);
  // "shared2" begins with "shared" but is another folder, so comparing bare beginnings would
  // wrongly give a room.
  expect(await first.request('host.liveDocJoin', ['shared2/a.md'])).toBeNull();
  await second.request('host.liveDocJoin', ['shared/a.md']);
  // This page joined no room, so 'AQ==' must not turn up in the events below.
  outsider.call('host.liveSend', [room, 'AQ==']);
  second.call('host.liveSend', [room, 'Ag==']);
  // One byte over the limit, which counts decoded bytes. The throw comes before the relay, so the
  // first page gets nothing of it.
  expect(() => second.call('host.liveSend', [room, toBase64(new Uint8Array(8193))])).toThrow('8192');
  second.close();
  // Waits for the fourth event, the news that the second page left.
  await vi.waitFor(() => expect(first.events).toHaveLength(4), 20_000);
  expect(first.events).toEqual([
    { type: 'joined', room, conn: 'c1', self: true, peers: 1 },
    { type: 'joined', room, conn: 'c2' },
    { type: 'eph', room, from: 'c2', data: 'Ag==' },
    { type: 'left', room, conn: 'c2' },
  ]);
  // A page gets no echo of what it sends and no news of its own leaving.
  expect(second.events).toEqual([{ type: 'joined', room, conn: 'c2', self: true, peers: 2 }]);
});
