import { expect, test } from 'vitest';
import { encodeCoeditFrames, FrameAssembler } from './frames';
import { decodeHashList, encodeHashList, RecentHashes } from './hashList';

const bytes = (length: number, step = 1) => Uint8Array.from({ length }, (_, index) => index * step);
const chunk = (id: number, index: number, count: number, ...piece: number[]) =>
  Uint8Array.of(2, 3, 0, 0, 0, id, index >> 8, index, count >> 8, count, ...piece);

test('a message is cut from 8191 bytes on, and refused above 1026 chunks', () => {
  expect(encodeCoeditFrames(1, bytes(8190), 1).map((frame) => [frame.length, frame[0], frame[1]])).toEqual([
    [8192, 2, 1],
  ]);
  const [first, second] = encodeCoeditFrames(1, bytes(8191), 0x01020304);
  expect([...(first ?? [])].slice(0, 12)).toEqual([2, 3, 1, 2, 3, 4, 0, 0, 0, 2, 1, 0]);
  expect([first?.length, second?.length]).toEqual([8192, 20]);
  expect(encodeCoeditFrames(0, new Uint8Array(8394731), 1)).toHaveLength(1026);
  expect(() => encodeCoeditFrames(0, new Uint8Array(8394732), 1)).toThrow(
    'a 8394732-byte co-editing message is over the 8388608-byte limit',
  );
});

test('chunks join in any order, and those of two senders don’t mix', () => {
  const assembler = new FrameAssembler();
  const messages = [bytes(20_000), bytes(20_000, 3)];
  const arrivals = messages
    .flatMap((payload, sender) => encodeCoeditFrames(0, payload, 7).map((frame, index) => ({ sender, frame, index })))
    .sort((a, b) => b.index - a.index);
  const joined = arrivals.flatMap(({ sender, frame }) => assembler.accept(`c${sender}`, frame, 0)?.payload ?? []);
  expect(joined).toEqual(messages);
});

test.each([
  ['another marker', [Uint8Array.of(1, 0, 5)]],
  ['an unknown operation', [Uint8Array.of(2, 4, 5)]],
  ['a chunk without a piece', [chunk(1, 0, 2, 0), chunk(1, 1, 2)]],
  ['a count of one', [chunk(1, 0, 1, 0)]],
  ['an index beyond the count', [chunk(1, 0, 2, 0), chunk(1, 2, 2, 0)]],
  ['a count that changes', [chunk(1, 0, 3, 0), chunk(1, 1, 2, 0)]],
  ['a repeated chunk', [chunk(1, 0, 2, 0), chunk(1, 0, 2, 0)]],
  ['a chunk in a chunk', [chunk(1, 0, 2, 3), chunk(1, 1, 2, 0)]],
  [
    'the oldest of endless beginnings',
    [...Array.from({ length: 50 }, (_, id) => chunk(id, 0, 2, 0)), chunk(0, 1, 2, 0)],
  ],
])('%s gives no message', (_, frames) => {
  const assembler = new FrameAssembler();
  expect(frames.flatMap((frame) => assembler.accept('c', frame, 0) ?? [])).toEqual([]);
});

test('an unfinished message goes after 30 s, or with its sender', () => {
  const assembler = new FrameAssembler();
  for (const sender of ['a', 'ab', 'b']) assembler.accept(sender, chunk(1, 0, 2, 0), 0);
  assembler.forget('a');
  const ends = (sender: string, now: number) => assembler.accept(sender, chunk(1, 1, 2, 9), now) !== null;
  expect([ends('a', 1), ends('ab', 30_000), ends('b', 30_001)]).toEqual([false, true, false]);
});

test('a hash list holds the last 64 well-formed hashes', () => {
  const hashes = Array.from({ length: 70 }, (_, index) => index.toString(16).padEnd(63, 'e').padStart(64, '0'));
  expect(decodeHashList(encodeHashList([...hashes, 'A'.repeat(64), 'a'.repeat(63)]))).toEqual(hashes.slice(6));
  expect([decodeHashList(bytes(33)), decodeHashList(bytes(2080))]).toEqual([[], []]);
});

test('the ring moves a known hash to its end', () => {
  const recentHashes = new RecentHashes();
  expect(['a', 'b', 'a', 'a'].map((hash) => recentHashes.add(hash))).toEqual([true, true, true, false]);
  expect(recentHashes.list()).toEqual(['b', 'a']);
});
