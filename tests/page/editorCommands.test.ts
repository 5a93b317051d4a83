import { beforeAll, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { currentEditorView } from '../../src/editor/currentEditor';
import { orvuContent } from '../../src/shell/orvuContent';
import { patchPreferences } from '../../src/state/settings/preferences';
import { openText, startPage, textbox } from '../support/testPage';

beforeAll(startPage);

let notes = 0;

/** Opens a note with the caret at "|". */
async function open(marked: string): Promise<void> {
  const path = `Note ${++notes}.md`;
  host.files.write(path, marked.replace('|', ''));
  await openText(path);
  if (marked.includes('|')) currentEditorView()?.dispatch({ selection: { anchor: marked.indexOf('|') } });
}

const shown = () => [...document.querySelectorAll('.cm-line')].map((line) => line.textContent).join('\n');

function text(): string | undefined {
  const state = currentEditorView()?.state;
  const caret = state?.selection.main.head ?? 0;
  return state && `${state.sliceDoc(0, caret)}|${state.sliceDoc(caret)}`;
}

test('nothing is done without a text, and an unknown command fails with one', async () => {
  expect(orvuContent.command('bold')).toBe(false);
  expect(orvuContent.command('nonsense')).toBe(false);
  await open('a');
  expect(() => orvuContent.command('nonsense')).toThrow('orvuContent.command: no nonsense command');
});

test.each([
  ['bold', 'a |b', 'a **|**b'],
  ['task', 'a|', '- [ ] a|'],
  ['quote', 'a|', '> a|'],
  ['indent', '- a|', '  - a|'],
  ['bold', '---\nkey: 1\n---\n\ntext|', '---\nkey: 1\n---\n\ntext**|**'],
])('%s makes %j into %j', async (name, before, after) => {
  await open(before);
  expect(orvuContent.command(name)).toBe(true);
  expect(text()).toBe(after);
});

test('properties are never formatted: hidden ones send the caret to the text, and in shown ones nothing happens', async () => {
  await open('---\nkey: 1\n---\ntext');
  expect(orvuContent.command('h2')).toBe(true);
  expect(text()).toBe('---\nkey: 1\n---\n## |text');
  for (const properties of ['---\nkey|: 1\n---\ntext', '---\nkey: 1\n---|']) {
    await open(properties);
    expect(orvuContent.command('bold')).toBe(false);
    expect(text()).toBe(properties);
  }
});

test('a note that is only read is not formatted, and can be folded', async () => {
  await open('## A\none\n\n## B\ntwo');
  orvuContent.setEditable(false);
  await expect.element(textbox()).toHaveAttribute('contenteditable', 'false');
  expect(orvuContent.command('bold')).toBe(false);
  expect(orvuContent.command('foldHeadings')).toBe(true);
  expect(shown()).not.toMatch(/one|two/);
  expect(orvuContent.command('unfoldAll')).toBe(true);
  expect(shown()).toMatch(/one.*two/s);
  expect(text()?.replace('|', '')).toBe('## A\none\n\n## B\ntwo');
});

test('folding the headings of a note leaves its title open', async () => {
  await open('# Title\nintro\n\n## A\none\n\n### B\ntwo');
  orvuContent.command('foldHeadings');
  expect(shown()).toMatch(/Title.*intro.*A/s);
  expect(shown()).not.toMatch(/one|two/);
});

test('code has nothing to fold', async () => {
  host.files.write('a.json', '{}');
  await openText('a.json', 'code');
  expect(orvuContent.command('foldHeadings')).toBe(false);
});

test('a link is begun at the caret, with the notes that it could lead to', async () => {
  host.files.write('Tea ceremony.md', '');
  await open('see |');
  await userEvent.click(textbox());
  expect(orvuContent.command('link')).toBe(true);
  await userEvent.click(page.getByRole('option', { name: /Tea ceremony/ }));
  await expect.poll(text).toBe('see [[Tea ceremony]]|');
});

test('the keyboard formats, too', async () => {
  await open('a |');
  await userEvent.click(textbox());
  await userEvent.keyboard('{Control>}{End}{/Control}{Control>}i{/Control}b');
  expect(text()).toBe('a *b|*');
});

test('while somebody writes on an embedded note, commands are for that one', async () => {
  host.files.write('Tea.md', 'green');
  patchPreferences({ embedEditing: true });
  onTestFinished(() => patchPreferences({ embedEditing: false }));
  await open('|a\n\n![[Tea]]\n\nb');
  await userEvent.click(page.getByText('green'));
  expect(orvuContent.command('task')).toBe(true);
  await expect.poll(() => host.files.read('Tea.md')).toBe('- [ ] green');
  expect(text()).toBe('|a\n\n![[Tea]]\n\nb');
});
