/*
 * Runs the bridge code against a fake host that records what it is sent and answers blocking calls
 * with one settable reply. Requests stay open until a test itself calls `__orvuResolve` with the
 * id found in the record. The record is emptied before each test, while the token, once set, stays
 * for the tests that follow.
 */
import { beforeEach, expect, test, vi } from 'vitest';

// The page reads `orvuHost` while it loads, so it must stand there before the imports below run.
const wire = vi.hoisted(() => {
  const wire = { reply: '{"ok":null}', sent: [] as unknown[][] };
  globalThis.orvuHost = {
    call(...sent) {
      wire.sent.push(sent);
      return wire.reply;
    },
    request: (...sent) => void wire.sent.push(sent),
    event: (...sent) => void wire.sent.push(sent),
  };
  return wire;
});

import { callHost, callHostUntyped, sendHostEvent, sendHostEventText, setBridgeToken } from './hostCall';
import { requestHost } from './hostRequest';

beforeEach(() => {
  wire.sent.length = 0;
});

test('calls, requests and events carry the token of the start and JSON text', () => {
  // This call comes before `setBridgeToken`, so it still carries the token that the module starts
  // with.
  callHost('tree');
  setBridgeToken('secret');
  // JSON has no undefined: inside an array it is written as null, so both arguments reach the host
  // alike.
  callHostUntyped('write', ['a.md', undefined, null]);
  sendHostEvent('close', {});
  sendHostEventText('explorer', '{"v":1}');
  void requestHost('host.rescan', [false]);
  expect(wire.sent).toEqual([
    ['', 'tree', '[]'],
    ['secret', 'write', '["a.md",null,null]'],
    ['secret', 'close', '{}'],
    ['secret', 'explorer', '{"v":1}'],
    ['secret', expect.any(Number), 'host.rescan', '[false]'],
  ]);
});

/**
 * Valid JSON of 203 characters, but an array and no envelope. The error quotes only its first 120
 * characters.
 */
const long = `[${'1,'.repeat(100)}1]`;

test.each([
  ['{"ok":null}', null],
  ['{"ok":{"hash":"x"}}', { hash: 'x' }],
  ['{"ok":1,"err":"ORVU_CONFLICT: a.md"}', new Error('ORVU_CONFLICT: a.md')],
  ['{"err":42}', new Error('42')],
  ['null', new Error('ORVU_ERROR: malformed bridge envelope: null')],
  ['{"result":1}', new Error('ORVU_ERROR: malformed bridge envelope: {"result":1}')],
  [long, new Error(`ORVU_ERROR: malformed bridge envelope: ${long.slice(0, 120)}`)],
])('the reply %s', (reply, expected) => {
  wire.reply = reply;
  if (expected instanceof Error) expect(() => callHost('tree')).toThrow(expected);
  else expect(callHost('tree')).toEqual(expected);
});

/** Sends a request and answers its id with the promise. */
function send(): { readonly id: number; readonly answer: Promise<unknown> } {
  const answer = requestHost('host.rescan');
  // The id is the second value sent, after the token. `requestHost` sends before it returns, so
  // the last record belongs to this request.
  return { id: Number(wire.sent.at(-1)?.[1]), answer };
}

test('requests are settled by their id, in any order, and only once', async () => {
  const first = send();
  const second = send();
  globalThis.__orvuResolve(second.id, true, '"second"');
  globalThis.__orvuResolve(first.id, true, '"first"');
  // The first answer took the id out of the pending map, so this late one finds nothing and is
  // dropped, as is the id 9999 that was never given out.
  globalThis.__orvuResolve(first.id, false, '"late"');
  globalThis.__orvuResolve(9999, true, '1');
  await expect(Promise.all([first.answer, second.answer])).resolves.toEqual(['first', 'second']);
});

// A result that is no JSON is passed on as it stands. A failure needs a text for its `Error`, so
// an object is written back as JSON.
test.each([
  [true, 'no JSON', 'no JSON'],
  [false, '"offline: no net"', new Error('offline: no net')],
  [false, '{"code":"timeout"}', new Error('{"code":"timeout"}')],
])('a request answered with %s and %s', async (ok, result, expected) => {
  const { id, answer } = send();
  globalThis.__orvuResolve(id, ok, result);
  if (expected instanceof Error) await expect(answer).rejects.toThrow(expected);
  else await expect(answer).resolves.toBe(expected);
});
