/*
 * Checks the text an agent gets about a board, and what a handwriting request does when no agent
 * can start. The request tests share one board whose text and ids hold line breaks, quotes and
 * shell characters, so that collapsing, escaping and quoting all show in the output.
 */
import { expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { board, card, edge, stroke } from '../../../tests/support/boardRecords';
import { openTestSession } from '../../../tests/support/testSession';
import { currentToast } from '../../shared/toast/toast';
import { agentRequestText } from './agentRequestText';
import { transcribeInk } from './askAgent';

const doc = board(
  [card('a', { text: `one\n"two" ${'x'.repeat(300)}` }), card('$(b)')],
  [edge('a', 'z', { label: 'so' })],
);
const nothing = { nodes: [], edges: [], strokes: [] };

test('a request names what is selected and how to change it', () => {
  // No record has the id "gone", so it drops out of the description and of `--ids` alike. In the
  // expected text, `one "two" ` takes 10 characters, which leaves 110 of the 120 for the x's.
  const target = { ...nothing, nodes: ['a', 'gone'], edges: ['az'] };
  expect(agentRequestText({ path: "It's a.canvas", hash: 'h1', doc, target, request: ' Sum up ' }).split('\n')).toEqual(
    [
      `You are working on the orvu canvas \`It's a.canvas\`. Selected: [a] text "one \\"two\\" ${'x'.repeat(110)}…", [az] edge a -> z "so".`,
      'Request: Sum up',
      "Use `orvu canvas read 'It'\\''s a.canvas' --ids a,az` and `orvu canvas apply 'It'\\''s a.canvas' --if-match h1` (run `orvu canvas schema` first if unsure). Put your answer as new text nodes connected from the selected node(s); never rewrite the file by hand.",
    ],
  );
});

// Without ids there is no `--ids`, and an empty hash gives the placeholder. An id like `$(b)` must
// stand in single quotes, or a shell would run it as a command.
test.each([
  [[], /the whole board\).*read b.canvas` .*--if-match <hash from read>.*new text nodes on the board;/s],
  [['$(b)'], /--ids '\$\(b\)'`/],
])('a request about %j', (nodes, pattern) => {
  expect(agentRequestText({ path: 'b.canvas', hash: '', doc, target: { ...nothing, nodes }, request: 'x' })).toMatch(
    pattern,
  );
});

test('on the phone a request ends in a toast, and its picture stays in the cache', async () => {
  const session = openTestSession(board([], [], [stroke('/../x')]));
  host.answer('host.shot', (_: string, output: string) => output);
  // Each of the four characters in `/../` becomes an underscore, which gives `ink-____x.png`.
  await transcribeInk(session, ['/../x']);
  expect(host.calls.find(({ method }) => method === 'host.shot')?.args[1]).toBe('.orvu/cache/ink-____x.png');
  expect(host.events.all.at(-1)?.payload).toEqual({
    target: expect.stringMatching(/^new:omp:[\da-f-]{36}$/),
    kind: 'agent',
  });
  expect(currentToast.value?.text).toBe('The agent did not start, so the request was not sent.');
});
