/*
 * Checks the pure functions that name a thread and join an update to it. Both tests begin with one
 * user item, whose image block comes before the text.
 */
import { expect, test } from 'vitest';
import { type AgentThread, applyThreadUpdate, threadTitle } from './agentThreads';

const meta = { plan: [], commands: [], config: [], usage: null, title: null };
const asking = (text: string): AgentThread => ({
  ...meta,
  nextSeq: 0,
  items: [{ id: 'u', seq: 1, kind: 'user', blocks: [{ type: 'image' }, { type: 'text', text }] }],
});

// The limit of 80 includes the ellipsis: 81 letters become 79 and "…", while exactly 80 stay
// whole.
test.each([
  [' Brew tea \nthen pour', 'Brew tea'],
  ['x'.repeat(80), 'x'.repeat(80)],
  ['x'.repeat(81), `${'x'.repeat(79)}…`],
])('a thread without a title is named after its first line', (text, title) => {
  expect(threadTitle(asking(text))).toBe(title);
});

test('an update puts new items in order, and only answers and thoughts grow', () => {
  // The items arrive as 3, 2 and are sorted by `seq` behind the user's 1. The append at 4 keeps
  // "Gree" and replaces the "m"; the one for `u` is ignored, since that is a user item.
  const thread = applyThreadUpdate(asking('Tea?'), {
    items: [
      { id: 'a', seq: 3, kind: 'assistant', text: 'Greem' },
      { id: 't', seq: 2, kind: 'thought', text: 'Hm' },
    ],
    appends: [
      { id: 'a', at: 4, text: 'n tea' },
      { id: 'u', at: 0, text: 'No' },
    ],
    meta: { ...meta, title: 'Tea' },
  });
  expect(thread.items.map(({ text }) => text)).toEqual([undefined, 'Hm', 'Green tea']);
  expect(threadTitle(thread)).toBe('Tea');
});
