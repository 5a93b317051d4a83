import { EditorState, Prec } from '@codemirror/state';
import { expect, test } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { testEditor } from '../../../tests/support/testEditor';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { openText } from '../autosave/openText';
import { addNoteExtension, noteExtensions } from './noteExtensions';

test('an added filter sees an edit as it was asked for, one of the highest precedence as it is written', () => {
  const seen: [filter: string, text: string][] = [];
  const spy = (name: string) =>
    EditorState.transactionFilter.of((tr) => {
      if (tr.docChanged) seen.push([name, tr.newDoc.toString()]);
      return tr;
    });
  addNoteExtension(() => [Prec.highest(spy('highest')), spy('added')]);
  setVaultSettings(host.initOptions());
  const path = 'filters.md';
  host.files.write(path, '---\r\na: 1\r\n---\r\nold');
  const opened = openText(path);
  const view = testEditor({ doc: opened.text, extensions: noteExtensions({ path, opened }, () => null) });

  view.dispatch({ changes: { from: 0, to: view.state.doc.length, insert: 'x\ny' }, userEvent: 'input.paste' });

  expect(seen).toEqual([
    ['added', 'x\ny'],
    ['highest', '---\r\na: 1\r\n---\r\nx\r\ny'],
  ]);
});
