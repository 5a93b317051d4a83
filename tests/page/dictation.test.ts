import { undo } from '@codemirror/commands';
import { EditorSelection } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { dictationHub } from '../../src/bridge/pushHubs';
import { currentToast } from '../../src/shared/toast/toast';
import { insertDictation, lastDictation, lastFocusedEditor } from '../../src/voice/dictation/dictation';
import { setVoicePerson } from '../../src/voice/engine/voiceSettings';
import { voicePerson } from '../../src/voice/engine/voiceState';
import { changePerson } from '../../src/voice/person/savePerson';
import { testEditor } from '../support/testEditor';
import { openText, startPage, textbox } from '../support/testPage';

beforeAll(startPage);
afterEach(() => {
  vi.restoreAllMocks();
  host.reset();
});

let notes = 0;

async function writeIn(text: string): Promise<{ view: EditorView; path: string }> {
  const path = `note ${++notes}.md`;
  host.files.write(path, text);
  await openText(path);
  await expect.element(textbox()).toHaveTextContent(text);
  await userEvent.click(textbox());
  const view = lastFocusedEditor();
  if (!view) throw new Error('no editor has had the focus');
  view.dispatch({ selection: { anchor: text.length } });
  return { view, path };
}

const dictate = (text: string) => host.push('voiceEvent', { t: 'final', what: 'dictation', target: 'orvu', text });
const controls = () => host.calls.filter(({ method }) => method === 'host.voiceControl').map(({ args }) => args[0]);

test('a dictation is saved and undone in one step; partial text is only shown', async () => {
  const { view, path } = await writeIn('Say');
  await userEvent.keyboard(':');
  dictationHub.deliver({ kind: 'partial', text: '', committed: 'hello', tentative: 'wor' });
  expect(document.querySelector('.orvu-voice-partial')?.textContent).toBe('hello wor');
  expect(view.state.sliceDoc()).toBe('Say:');

  await dictate('hello world');
  expect(document.querySelector('.orvu-voice-partial')).toBeNull();
  await userEvent.keyboard('!');
  await expect.poll(() => host.files.read(path)).toBe('Say:hello world!');
  undo(view);
  expect(view.state.sliceDoc()).toBe('Say:hello world');
  undo(view);
  expect(view.state.sliceDoc()).toBe('Say:');
});

test('the engine is told the selection, and replaces it also after the focus has left', async () => {
  const { view } = await writeIn('one two three');
  await host.push('voiceEvent', { t: 'selection-request', req: 'a' });
  view.dispatch({ selection: EditorSelection.create([EditorSelection.range(0, 3), EditorSelection.range(4, 7)], 1) });
  view.contentDOM.blur();
  await host.push('voiceEvent', { t: 'selection-request', req: 'b' });
  await dictate('2');
  expect(view.state.sliceDoc()).toBe('one 2 three');
  expect(lastDictation.current).toMatchObject({ from: 4, to: 5 });
  await expect.poll(controls).toEqual(
    expect.arrayContaining([
      { t: 'focus-hint', orvu_editor: true },
      { t: 'orvu-selection', req: 'a', text: null },
      { t: 'focus-hint', orvu_editor: false },
      { t: 'orvu-selection', req: 'b', text: 'two' },
    ]),
  );
});

test('a text that is being read gets nothing', () => {
  const view = testEditor({ doc: 'kept', editable: false });
  insertDictation(view, 'lost');
  expect(view.state.sliceDoc()).toBe('kept');
});

test('what arrives once the note has been left can be copied', async () => {
  const { path } = await writeIn('left');
  host.files.write('elsewhere.txt', '');
  await openText('elsewhere.txt');
  await dictate('too late');
  expect(currentToast.value).toMatchObject({ tone: 'error', action: { label: 'Copy' } });
  expect([path, 'elsewhere.txt'].map(host.files.read)).toEqual(['left', '']);
});

test.each([
  ['one word', ['a great idea.'], 0, ['great']],
  ['one word, letter by letter', ['a grat idea.', 'a gr idea.', 'a gre idea.', 'a great idea.'], 0, ['great']],
  ['too late', ['a great idea.'], 61_000, []],
  ['only the case', ['a rate idea.', 'a Grate idea.'], 0, []],
  ['two words', ['a great plan.'], 0, []],
  ['a word more', ['a very great idea.'], 0, []],
  ['no word', ['a gr.eat idea.'], 0, []],
  ['a known word', ['a KNOWN idea.'], 0, []],
])('correcting %s', async (_, steps, laterMs, learned) => {
  const known = { word: 'known', replace: null, by: 'learned' } as const;
  await setVoicePerson({ dictionary: [known] });
  const { view } = await writeIn(`${notes}:`);
  const from = view.state.doc.length + 1;
  await dictate('a grate idea.');
  view.dispatch({ changes: { from: 0, insert: '>' } });
  if (laterMs) vi.spyOn(Date, 'now').mockReturnValue(Date.now() + laterMs);
  for (const insert of steps) view.dispatch({ changes: { from, to: view.state.doc.length, insert } });
  await changePerson(() => null);
  expect(voicePerson.value?.dictionary).toEqual([known, ...learned.map((word) => ({ ...known, word }))]);
});
