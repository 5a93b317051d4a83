import { expect, test } from 'vitest';
import * as Y from 'yjs';
import { SharedNote } from './SharedNote';
import { applyTextChanges, coeditRemoteOrigin } from './sharedText';

test('ticks that arrive together, and with a word, leave nothing behind of tasks that are gone', () => {
  const [own, others] = [new SharedNote(), new SharedNote()];
  own.write('# Food\n- [ ] eggs\n- [ ] milk\n- [ ] tea\n');
  Y.applyUpdate(others.doc, Y.encodeStateAsUpdate(own.doc));
  applyTextChanges(others.text, [
    { from: 6, to: 6, insert: ' today' },
    { from: 10, to: 11, insert: 'x' },
    { from: 21, to: 22, insert: 'x' },
  ]);
  applyTextChanges(own.text, [{ from: 6, to: 28, insert: '' }]);
  Y.applyUpdate(own.doc, Y.encodeStateAsUpdate(others.doc), coeditRemoteOrigin);
  expect(own.text.toString()).toBe('# Food today\n- [ ] tea\n');
  for (const note of [own, others]) note.destroy();
});
