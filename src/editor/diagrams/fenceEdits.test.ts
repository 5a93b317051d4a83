/*
 * Opens a real editor on a short note, takes the chart widget it draws, and hands both to the
 * fence functions as a press on the widget would. The results are compared as whole document
 * texts, so marks of quotes and lists, blank lines and line ends all count. The module variable
 * holds the editor opened last, which is what the clean-up after a test reaches.
 */
import { undo } from '@codemirror/commands';
import type { EditorView } from '@codemirror/view';
import { afterEach, expect, test, vi } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { createEditor, type EditorHandle } from '../setup/createEditor';
import { livePreviewWidgets } from '../widgets/livePreviewWidgets';
import { deleteFence, duplicateFence, editFence } from './fenceEdits';

setVaultSettings(host.initOptions());

const unused = () => null;
let editor: EditorHandle;
afterEach(() => editor.destroy());

/** An editor with the caret at the end of the text, and the chart that it draws. */
async function open(doc: string): Promise<readonly [EditorView, HTMLElement]> {
  editor = createEditor({
    doc,
    editable: true,
    parent: document.body,
    extensions: livePreviewWidgets({
      path: 'a.md',
      resolve: unused,
      onNavigate: unused,
      renderNote: () => expect.fail('no note is embedded'),
      mountEmbed: unused,
    }),
  });
  editor.view.dispatch({ selection: { anchor: doc.length } });
  // The widget may appear only after the dispatch has returned, so the element is polled for.
  const chart = await vi.waitUntil(() => editor.view.dom.querySelector<HTMLElement>('.orvu-w-chart'));
  return [editor.view, chart];
}

// Each row gives the text, then what duplicating and deleting make of it. In the list, "1. " turns
// into three blanks before the copy, which keeps it in the item without starting a new one.
test.each([
  ['stands alone', 'a\n\n```chart\nx\n```\n\nb', 'a\n\n```chart\nx\n```\n\n```chart\nx\n```\n\nb', 'a\n\n\n\nb'],
  [
    'holds the marks of another',
    '~~~ chart\n```\n~~~\nb\n```js\n```\nc',
    '~~~ chart\n```\n~~~\n\n~~~ chart\n```\n~~~\nb\n```js\n```\nc',
    '\nb\n```js\n```\nc',
  ],
  [
    'is quoted',
    '> ```chart\n> x\n> ```\n> b\n\n```js\n```\nc',
    '> ```chart\n> x\n> ```\n>\n> ```chart\n> x\n> ```\n> b\n\n```js\n```\nc',
    '> \n> b\n\n```js\n```\nc',
  ],
  [
    'is an item of a list',
    '1. ```chart\n   x\n   ```\n2. b',
    '1. ```chart\n   x\n   ```\n\n   ```chart\n   x\n   ```\n2. b',
    '1. \n2. b',
  ],
  ['was never closed, with the caret in it', 'a\n\n```chart\nx', 'a\n\n```chart\nx\n```\n\n```chart\nx', 'a\n\n'],
  [
    'has Windows line ends',
    '```chart\r\nx\r\n```\r\nb',
    '```chart\r\nx\r\n```\r\n\r\n```chart\r\nx\r\n```\r\nb',
    '\r\nb',
  ],
])('a block that %s is written twice or deleted as one step', async (_, doc, twice, without) => {
  for (const [edit, after] of [
    [duplicateFence, twice],
    [deleteFence, without],
  ] as const) {
    const [view, chart] = await open(doc);
    edit(view, chart);
    expect(view.state.sliceDoc()).toBe(after);
    // A single undo must bring back the whole text.
    undo(view);
    expect(view.state.sliceDoc()).toBe(doc);
    // The next pass overwrites the variable, so this editor would otherwise stay in the page.
    editor.destroy();
  }
});

// The bar shows where the caret landed. Without code it goes to the line after the opening one,
// capped at the text's end: in the last row 12 becomes 11.
test.each([
  ['> ```chart\n> x\n> ```\n\nb', '> ```chart\n> |x\n> ```\n\nb'],
  ['```chart\n```\nb', '```chart\n|```\nb'],
  ['b\n\n```chart', 'b\n\n```chart|'],
])('the caret goes into the source of %j', async (doc, after) => {
  const [view, chart] = await open(doc);
  editFence(view, chart);
  view.dispatch(view.state.replaceSelection('|'));
  expect(view.state.sliceDoc()).toBe(after);
  expect(view.hasFocus).toBe(true);
});
