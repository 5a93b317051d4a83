import { openSearchPanel, SearchQuery, setSearchQuery } from '@codemirror/search';
import { EditorState } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { editableCompartment } from '../setup/compartments';
import { createEditor, editableExtensions } from '../setup/createEditor';
import { findMatchLabel } from './findMatches';

test.each([
  ['nothing asked', 'aa', { search: '' }, null, ''],
  ['a pattern that does not compile', 'aa', { search: '(', regexp: true }, null, 'Invalid pattern'],
  ['no match', 'aa', { search: 'b' }, null, 'No results'],
  ['one', 'ab', { search: 'b' }, null, '1 result'],
  ['the selected one of them', 'xa xb xc', { search: 'x' }, [3, 4], '2 of 3'],
  ['a selection that is longer than a match', 'xa xb xc', { search: 'x' }, [3, 5], '3 results'],
  ['as many as are counted', 'E\u0301te\u0301. '.repeat(1000), { search: 'été' }, null, '1000 results'],
  ['more than are counted', 'été\n'.repeat(1001), { search: 'ÉTÉ' }, null, '1000+ results'],
  ['a selected one among more', 'été\n'.repeat(1001), { search: 'ÉTÉ' }, [4, 7], '2 of 1000+'],
  ['matches over two lines', 'a\nb\n'.repeat(3003), { search: 'b\\na\\nb\\na\\nb' }, null, '1000+ results'],
  ['signs that mean something in patterns', 'a.(b) a-(b)', { search: '.(B)' }, null, '1 result'],
  ['whole words', 'cat concat Cat', { search: 'cat', wholeWord: true }, null, '2 results'],
] as const)('the count tells %s', (_, doc, query, selected, label) => {
  const selection = selected ? { anchor: selected[0], head: selected[1] } : undefined;
  const state = EditorState.create({ doc, selection });
  expect(findMatchLabel(state, new SearchQuery(query))).toBe(label);
});

function search(doc: string): EditorView {
  const { view, destroy } = createEditor({ doc, editable: true, parent: document.body });
  onTestFinished(destroy);
  openSearchPanel(view);
  return view;
}

const selected = ({ state }: EditorView) => [state.selection.main.from, state.selection.main.to];
const count = () => document.querySelector('.orvu-find-count')?.textContent;
const find = page.getByLabelText('Find', { exact: true });
const replace = page.getByRole('textbox', { name: 'Replace' });

test('a person finds and replaces without leaving the fields', async () => {
  const view = search('One one ONE');
  await userEvent.keyboard('one');
  expect(count()).toBe('3 results');
  await userEvent.keyboard('{Enter}{Enter}');
  expect([count(), ...selected(view)]).toEqual(['2 of 3', 4, 7]);
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}');
  expect(selected(view)).toEqual([0, 3]);

  await page.getByTitle('Match case').click();
  expect(count()).toBe('1 result');
  await expect.element(find).toHaveFocus();

  await replace.fill('two');
  await userEvent.keyboard('{Enter}{Enter}');
  expect(view.state.doc.toString()).toBe('One two ONE');
  expect(count()).toBe('No results');

  await userEvent.keyboard('{Escape}');
  expect(document.querySelector('.orvu-find')).toBeNull();
  expect(view.hasFocus).toBe(true);
});

test('the panel follows what others ask and whether the text can be changed', async () => {
  const view = search('a.c abc');
  await find.fill('a.c');
  (find.element() as HTMLInputElement).setSelectionRange(1, 1);
  view.dispatch({ effects: setSearchQuery.of(new SearchQuery({ search: 'a.c', replace: 'x', regexp: true })) });
  expect(count()).toBe('2 results');
  await expect.element(page.getByTitle('Regular expression')).toHaveAttribute('aria-pressed', 'true');
  await expect.element(replace).toHaveValue('x');
  expect((find.element() as HTMLInputElement).selectionStart).toBe(1);

  view.dispatch({ effects: editableCompartment.reconfigure(editableExtensions(false)) });
  await expect.element(replace).not.toBeInTheDocument();
  view.dispatch({ effects: editableCompartment.reconfigure(editableExtensions(true)) });
  await expect.element(replace).toBeVisible();
});

test('a backslash is found, and written, as it stands', async () => {
  const view = search('$theta$ \\text');
  await find.fill('theta');
  await replace.fill('\\theta');
  await userEvent.keyboard('{Enter}{Enter}');
  expect(view.state.doc.toString()).toBe('$\\theta$ \\text');
  await find.fill('\\text');
  expect(count()).toBe('1 result');
});

test('selected lines are found and replaced', async () => {
  const view = search('a\nb\nab');
  view.dispatch({ selection: { anchor: 0, head: 3 } });
  view.focus();
  openSearchPanel(view);
  expect(count()).toBe('1 of 1');
  await replace.fill('c');
  await userEvent.keyboard('{Enter}');
  expect(view.state.doc.toString()).toBe('c\nab');
});
