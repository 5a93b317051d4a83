/*
 * Searches a few notes in memory through a connected page, as the app would. The notes and the
 * host are set up once and shared by the tests, and the last test overwrites food.md, so tests
 * that expect its first text must run before it.
 */
import { expect, test, vi } from 'vitest';
import { createHost } from '../createHost';
import { memoryFiles } from '../memoryFiles';
import type { FoundNotes } from './searchNotes';

const files = memoryFiles();
const write = (path: string, text: string) => files.write(path, new TextEncoder().encode(text));
write('os/deadlock.md', '# Deadlock\n\nCoffman’s four conditions\n#os/locks');
write('os/threads.md', 'Threads wait.\r\nA dead thread can’t lock.\r\nNo Dé\u0301adlock here');
write('food.md', '---\ntags: [kitchen]\n---\nFour eggs');
write('meeting.md', '---\nmoments:\n  - {t: 6, title: "A year of plums"}\n  - {t: 9, title: "Jam"}\n---\nWe made jam.');
write('latin.md', '');
write('long.md', `- ${'It **rains** on the shed. '.repeat(20)}The ==old hóse== leaks, says [Ida](mailto:ida@home)`);
// The byte 0xfc can't occur in UTF-8, so the searches run with a file present that is not valid
// text.
files.write('latin.md', new Uint8Array([0x66, 0xfc, 0x72]));
const page = createHost(files).connect(null, vi.fn());
const find = (query: string, most = 60) => page.call('app.searchNotes', [query, most]) as FoundNotes;
const search = (query: string) => find(query).notes;

// "jam" stands in a title and in the body of meeting.md, and the body wins. "#o" finds nothing
// because tags match by whole parts: "os/locks/" starts with "os/", not with "o/".
test.each([
  ['four conditions', [['os/deadlock.md', 'Coffman’s four conditions']]],
  ['conditions four', [['os/deadlock.md', 'Coffman’s four conditions']]],
  [
    'FOUR',
    [
      ['food.md', 'Four eggs'],
      ['os/deadlock.md', 'Coffman’s four conditions'],
    ],
  ],
  ['no deadlock', [['os/threads.md', 'No Dé\u0301adlock here']]],
  ['“four conditions” coffman', [['os/deadlock.md', 'Coffman’s four conditions']]],
  ['"conditions four"', []],
  ['#os', [['os/deadlock.md', '#os/locks']]],
  ['tag:kitchen', [['food.md', '']]],
  ['#o', []],
  ['year of plums', [['meeting.md', 'A year of plums']]],
  ['jam', [['meeting.md', 'We made jam.']]],
  ['old hose leaks', [['long.md', '…shed. The old hóse leaks, says Ida']]],
  // The list of files names it already.
  ['deadlock', [['os/threads.md', 'No Dé\u0301adlock here']]],
  [' ', []],
])('%j is found in its lines', (query, expected) => {
  expect(search(query).map(({ path, line }) => [path, line])).toEqual(expected);
});

test('of many notes the first are answered, and how many there are', () => {
  expect(find('four', 1)).toMatchObject({ notes: [{ path: 'food.md' }], total: 2 });
});

test('a line is found where it stands, and a changed note by its new words', () => {
  // The first line takes 13 characters and its "\r\n" two more, so the position is 15. The default
  // of 0 would fail the comparison below.
  const [{ position = 0 } = {}] = search('dead thread');
  expect('Threads wait.\r\nA dead'.slice(position)).toBe('A dead');
  // Written through the page, so the search must drop the words it kept for the old text.
  page.call('write', ['food.md', 'Six pears']);
  expect([search('eggs'), search('pears')]).toMatchObject([[], [{ path: 'food.md' }]]);
});
