import {
  acceptCompletion,
  autocompletion,
  completionStatus,
  currentCompletions,
  setSelectedCompletion,
} from '@codemirror/autocomplete';
import type { EditorView } from '@codemirror/view';
import { beforeAll, expect, test, vi } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { testEditor } from '../../../tests/support/testEditor';
import { loadVault } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { deliverWatchEvents } from '../../bridge/vaultStore';
import { vaultFilePaths } from '../../bridge/vaultTree';
import { resolveLinkTarget } from '../../state/vault/linkTargets';
import { propertySpecFor } from '../../state/vault/propertyTypes';
import { tagNames } from '../../state/vault/tagNames';
import { vaultSchema } from '../../state/vault/vaultSchema';
import { completionExtension } from './completionExtension';

const schema = `
properties:
  status: { type: select, options: [todo, done, "Part 1: soil"] }
  due: { type: date }
  checked: { type: checkbox }
  tags: { type: tags }
  area: { type: text, options: [north], scopes: [{ path: "Beds/**", options: [south] }] }
`;

const files = {
  '.orvu/properties.yaml': schema,
  'Tea.md': '# Green\n\n## Cups | pots\n\nHot. ^cup-1\n\nCold. ^cup-2\n\n#drinks/hot #drinks/cold #to-do',
  'Beds/Soil.md': '# Clay',
  'Beds/Soil.canvas': '{}',
};

beforeAll(async () => {
  for (const [path, text] of Object.entries(files)) host.files.write(path, text);
  setVaultSettings(host.initOptions());
  host.onPush('applyWatchEvents', (events) => deliverWatchEvents(JSON.stringify(events)));
  await loadVault();
});

const context = {
  path: 'Tea.md',
  resolve: resolveLinkTarget,
  allPaths: () => vaultFilePaths.value,
  allTags: tagNames,
  schemaKeys: () => Object.keys(vaultSchema().properties),
  schemaValues: (key: string) => propertySpecFor(key, 'Tea.md', vaultSchema())?.options ?? [],
  slash: () => true,
};

/** An editor in which the letter before "‸" was typed last, once it has decided what to offer. */
async function typeUpTo(text: string): Promise<EditorView> {
  const caret = text.indexOf('‸');
  const view = testEditor({
    doc: text.slice(0, caret - 1) + text.slice(caret + 1),
    extensions: [completionExtension(context), autocompletion({ activateOnTypingDelay: 0, interactionDelay: 0 })],
  });
  view.dispatch({
    changes: { from: caret - 1, insert: text.charAt(caret - 1) },
    selection: { anchor: caret },
    userEvent: 'input.type',
  });
  await vi.waitFor(() => expect(completionStatus(view.state)).not.toBe('pending'));
  return view;
}

const labels = (view: EditorView) => currentCompletions(view.state).map(({ label }) => label);

/** The text with "‸" at the caret. */
function textOf({ state }: EditorView): string {
  const { head } = state.selection.main;
  return `${state.sliceDoc(0, head)}‸${state.sliceDoc(head)}`;
}

const properties = (lines: string) => `---\n${lines}\n---\n`;

test.each([
  ['a file', 'See [[so‸]]', 'See [[Beds/Soil]]‸'],
  ['a file, with the brackets that are missing', '[[te‸] x', '[[Tea]]‸ x'],
  ['a file, with the one bracket that is missing', '[[te‸]', '[[Tea]]‸'],
  ['a file, and leaves the sentence behind it alone', 'The [[te‸ was hot', 'The [[Tea]]‸ was hot'],
  ['another file of a whole link', '[[so‸me]] x', '[[Beds/Soil]]‸ x'],
  ['another file of a link with a label', '[[te‸xt|the tea]]', '[[Tea‸|the tea]]'],
  ['another file of a link in a table', '| [[te‸xt\\|the tea]] |', '| [[Tea‸\\|the tea]] |'],
  ['a heading of this note', 'See [[#g‸]]', 'See [[#Green]]‸'],
  ['a heading that holds a sign of links', '[[tea#cup‸]]', '[[tea#Cups pots]]‸'],
  ['a block', '[[Tea#^2‸]]', '[[Tea#^cup-2]]‸'],
  ['a link in properties', properties('parent: "[[te‸]]"'), properties('parent: "[[Tea]]‸"')],
  ['a tag', 'x #hot‸ y', 'x #drinks/hot‸ y'],
  ['a tag in place of the one that stands there', '#t‸xyz y', '#to-do‸ y'],
  ['a key', properties('sta‸'), properties('status: ‸')],
  ['a key, before anybody closed the block', '---\nsta‸', '---\nstatus: ‸'],
  ['a key in place of another', properties('du‸x: 1'), properties('due‸: 1')],
  ['a value', properties('status: d‸x # why'), properties('status: done‸ # why')],
  ['a value right behind its colon', properties('checked:‸'), properties('checked: true‸')],
  ['a value that YAML would take for something else', properties('status: so‸'), properties('status: "Part 1: soil"‸')],
  ['an item of a list', properties('tags:\n  - a\n  -‸'), properties('tags:\n  - a\n  - drinks‸')],
  ['an item that stands right under its key', properties('tags:\n- a\n- h‸'), properties('tags:\n- a\n- drinks/hot‸')],
])('people complete %s, whatever the line ends', async (_, typed, expected) => {
  for (const [before, after] of [
    [typed, expected],
    [typed.replaceAll('\n', '\r\n'), expected.replaceAll('\n', '\r\n')],
  ] as const) {
    const view = await typeUpTo(before);
    expect(acceptCompletion(view)).toBe(true);
    expect(textOf(view)).toBe(after);
  }
});

test.each([
  ['the label of a link', '[[Tea|t‸]]'],
  ['a link to a file that is missing', '[[Milk#g‸]]'],
  ['code in a line', 'a `[[t‸` b'],
  ['a block of code', '```\n[[t‸\n```'],
  ['the beginning of a heading', '#‸'],
  ['a number', 'x #1‸'],
  ['a word with a "#"', 'C#d‸'],
  ['an address', 'https:/‸'],
  ['"and/or"', 'and/o‸'],
  ['a record in properties', properties('who:\n  name: x\n  - t‸')],
  ['a comment in properties', properties('status: done # t‸')],
  ['a comment in place of a value', properties('status: #‸ x')],
  ['a property that is declared as nothing', properties('colour: ‸')],
  ['properties, where "/" means nothing', properties('/‸')],
])('nothing is offered in %s', async (_, typed) => {
  expect(labels(await typeUpTo(typed))).toEqual([]);
});

test('lists are offered in a useful order', async () => {
  const offered = async (typed: string) => labels(await typeUpTo(typed));
  expect(await offered('[[‸]]')).toEqual(['Beds/Soil.canvas', 'Beds/Soil', 'Tea']);
  expect(await offered('See #‸')).toEqual(['drinks', 'drinks/cold', 'drinks/hot', 'to-do']);
  expect(await offered(properties('status: done\ndue: x\n‸'))).toEqual(['checked', 'tags', 'area']);
  expect(await offered(properties('status: done\ne‸'))).toEqual(['due', 'area', 'checked']);
  expect((await offered('/quote‸')).slice(0, 2)).toEqual(['Quote', 'Quote callout']);
});

test.each([
  ['a heading in place of what is typed', '/h2‸', '## ‸'],
  ['a block on lines of its own', 'Tea /code‸ hot', 'Tea \n```‸\n\n```\n hot'],
  ['a mark', 'Tea /bold‸', 'Tea **‸**'],
  ['a footnote', 'Tea[^3] /footn‸ hot', 'Tea[^3] [^4] hot\n\n[^4]: ‸'],
])('"/" inserts %s', async (_, typed, expected) => {
  const view = await typeUpTo(typed);
  acceptCompletion(view);
  expect(textOf(view)).toBe(expected);
});

test('what was inserted last comes first', async () => {
  for (const typed of ['/chart‸', '/quote‸']) acceptCompletion(await typeUpTo(typed));
  expect(labels(await typeUpTo('/‸')).slice(0, 2)).toEqual(['Quote', 'Chart']);
});

test('a link leads to the file that was chosen, whatever its name', async () => {
  const linkable = ['C#/Async.md', 'LICENSE', 'LICENSE.md', 'Plan .md', 'a^b.md', 'x.md', 'x.md.md', 'שלום.md'];
  const unlinkable = ['C#/Tea.md', 'C# notes.md', 'a [b].md', 'a|b.md'];
  for (const path of [...linkable, ...unlinkable]) host.files.write(path, '');
  await expect.poll(() => vaultFilePaths.value).toContain('שלום.md');

  const led: (string | null)[] = [];
  const count = labels(await typeUpTo('[[‸')).length;
  for (let index = 0; index < count; index += 1) {
    const view = await typeUpTo('[[‸');
    view.dispatch({ effects: setSelectedCompletion(index) });
    acceptCompletion(view);
    led.push(resolveLinkTarget(view.state.sliceDoc()));
  }
  expect(led.toSorted()).toEqual(['Beds/Soil.canvas', 'Beds/Soil.md', 'Tea.md', ...linkable].toSorted());
});
