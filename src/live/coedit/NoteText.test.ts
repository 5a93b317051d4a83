import { expect, test } from 'vitest';
import * as Y from 'yjs';
import { NoteText } from './NoteText';

test.each([
  [1, 2, '\n'],
  [2, 1, '\n'],
  [1, 2, '\r\n'],
])(
  'a new line begins behind what another still writes in the one before it (ids %i and %i, %j)',
  (ownId, othersId, lineEnd) => {
    const [own, others] = [new Y.Doc(), new Y.Doc()];
    [own.clientID, others.clientID] = [ownId, othersId];
    const [text, othersText] = [own.get('md', NoteText), others.get('md', NoteText)];
    text.insert(0, `the fir${lineEnd}end`);
    Y.applyUpdate(others, Y.encodeStateAsUpdate(own));
    text.insert('the fir'.length, `${lineEnd}We`);
    othersText.insert('the fir'.length, 'st');
    Y.applyUpdate(own, Y.encodeStateAsUpdate(others));
    expect(text.toString()).toBe(['the first', 'We', 'end'].join(lineEnd));
  },
);
