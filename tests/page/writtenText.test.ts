/*
 * Types scripted steps into notes on a running page and compares the text that reaches the host's
 * files. Each case of the table goes through `write` twice, first with plain key presses, then
 * with its words sent as compositions, and both runs must give the same Markdown. A run writes a
 * starting note, opens it, plays the steps from the note's end and reads the file back. The cases
 * share one page and one counter, so each run has a note of its own.
 */
import { beforeAll, expect, test } from 'vitest';
import { cdp, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { orvuContent } from '../../src/shell/orvuContent';
import { openText, startPage, textbox } from '../support/testPage';

beforeAll(() => {
  host.files.write('Tags.md', '#garden #garden/beds #todo');
  startPage();
});

/**
 * A step is pressed as a key only if it is listed here. Any other name would be typed out as text.
 */
const keys = ['Enter', 'Home', 'End', 'ArrowDown', 'ArrowUp', 'Tab'];

/** The keyboards of phones compose each word, letter by letter. */
async function compose(word: string): Promise<void> {
  // For `milk` the composition grows through `m`, `mi`, `mil` and `milk`, with the caret behind
  // the last letter, before `insertText` commits the word.
  for (let length = 1; length <= word.length; length++) {
    const text = word.slice(0, length);
    await cdp().send('Input.imeSetComposition', { text, selectionStart: length, selectionEnd: length });
  }
  await cdp().send('Input.insertText', { text: word });
}

let notes = 0;

/** What a note holds after keys and words, typed from its end on. */
async function write(text: string, steps: string, isComposed: boolean): Promise<string> {
  notes += 1;
  const path = `Note ${notes}.md`;
  host.files.write(path, text);
  await openText(path);
  await userEvent.click(textbox());
  await userEvent.keyboard('{Control>}{End}{/Control}');
  // Spaces only part the steps, and `_` stands for a typed one: `-_ a Enter` types `- `, then `a`,
  // then presses Enter. `[` and `{` are doubled, since `userEvent.keyboard` reads a single one as
  // the start of a key's name.
  for (const step of steps.split(/(?<=\s)|(?=\s)/)) {
    if (keys.includes(step)) {
      // The list of suggestions is there for whoever looks up before the next key.
      if (steps.includes('#') || steps.includes('/')) await new Promise((shown) => setTimeout(shown, 300));
      await userEvent.keyboard(`{${step}}`);
    } else if (isComposed && /^[a-z]+$/i.test(step)) await compose(step);
    else if (step !== ' ') await userEvent.keyboard(step.replaceAll('_', ' ').replace(/[[{]/g, '$&$&'));
  }
  // Has to come before the read, which looks at the host's file and not at the editor.
  orvuContent.flush();
  return host.files.read(path);
}

test.each([
  ['a list of one item ends with Enter', '', '-_ milk Enter Enter bread', '- milk\n\nbread'],
  ['a list of two', '', '-_ a Enter b Enter Enter c', '- a\n- b\n\nc'],
  ['a list of one task', '', '-_[_]_ milk Enter Enter Then', '- [ ] milk\n\nThen'],
  ['a numbered one', '', '1._ a Enter Enter b', '1. a\n\nb'],
  ['another kind of list follows', '', '-_ a Enter Enter 1._ b', '- a\n\n1. b'],
  ['an inner list of one item goes on with the outer one', '- a\n  - b', 'Enter Enter c', '- a\n  - b\n- c'],
  ['a tag ends a line', '', 'Today _# garden Enter next', 'Today #garden\nnext'],
  ['a new tag does, too', '', 'New _# to Enter next', 'New #to\nnext'],
  ['a longer tag is taken with an arrow', '', 'New _# to ArrowDown Enter', 'New #todo'],
  ['or with Tab', '', 'New _# to Tab', 'New #todo'],
  ['a slash is no command in a sentence', '', 'km _/ h Enter next', 'km /h\nnext'],
  ['unless it names one', '', 'km _/ quote Enter next', 'km \n> next'],
  ['and on its own line it is', '', '/ h Enter next', '# next'],
  ['a sad face has no partner', '', ':( Enter next', ':(\nnext'],
  ['nor one in a sentence', '', ':( _ so', ':( so'],
  ['a bracket that stays open', '', '( milk Enter next', '(milk\nnext'],
  ['one that is closed', '', '( milk ) Enter next', '(milk)\nnext'],
  [
    'the first thing written in a new table',
    '',
    '/ table Enter Name',
    '| Name | Column |\n| --- | --- |\n|  |  |\n|  |  |',
  ],
  ['Home leads to the text of a task', '- [ ] to do', 'Home haus', '- [ ] hausto do'],
  ['also pressed twice', '- [ ] to do', 'Home Home haus', '- [ ] hausto do'],
  ['to that of a heading', 'a\n\n## head', 'Home Home New', 'a\n\n## Newhead'],
  ['to that of a quote', '> a\n> - b', 'Home c', '> a\n> - cb'],
  ['ArrowDown leads there, too', '\n## head', 'ArrowUp Home ArrowDown New', '\n## Newhead'],
  [
    'a note of nothing but properties goes on below them',
    '---\nkind: book\n---',
    'A _ good _ book',
    '---\nkind: book\n---\nA good book',
  ],
])('%s', async (_, text, steps, expected) => {
  expect(await write(text, steps, false), 'by keys').toBe(expected);
  expect(await write(text, steps, true), 'as composed words').toBe(expected);
});
