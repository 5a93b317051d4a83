import { expect, test } from 'vitest';
import { withSharedChanges } from './withSharedChanges';

test.each([
  ['a word that both have', 'one\n', 'one two\n', 'one two three\n', 'one two\n'],
  ['not what only one has written', 'one\n', 'one two\n', 'one\nthree\n', 'one\n'],
  [
    'a new item below one that the other has emptied',
    '- one\n- two\n',
    '- one\n- tea\n',
    '- \n- tea\n',
    '- one\n- tea\n',
  ],
  [
    'a new item between one that the other has emptied and an empty one',
    '- one\n- \n- end\n',
    '- one\n- tea\n- \n- end\n',
    '- \n- tea\n- \n- end more\n',
    '- one\n- tea\n- \n- end\n',
  ],
  ['one break before a line that one has emptied', 'one\n\nend', '\n\nend', 'one two\n\nend', 'one\n\nend'],
  ['not what only one has deleted', 'one two three', 'one three', 'one two three four', 'one two three'],
  ['no word that both have deleted', 'one two three', 'one three', 'one three four', 'one three'],
  ['an old word for which each has another', 'one two three', 'one 2 three', 'one TWO three', 'one two three'],
  ['not the blank of a cell in which both have begun to write', '|  |', '| kel |', '| k |', '||'],
])('the text from which two have grown has %s', (_, old, one, other, shared) => {
  expect(withSharedChanges(old, one, other)).toBe(shared);
});
