/**
 * Lists of all kinds, in which items go in and out, begin and end at random. No item may become text or code, no number may
 * be wrong, no word may go, and one step back is the exact text. More runs, or others:
 *
 *     VITE_RUNS=20000 VITE_SEED=1234 npm test -- itemsStayItems
 */
import { undo } from '@codemirror/commands';
import { forceParsing } from '@codemirror/language';
import { type EditorView, runScopeHandlers } from '@codemirror/view';
import { expect, test } from 'vitest';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { testEditor } from '../../../tests/support/testEditor';
import { noteParser } from '../dialect/noteParser';

const runs = Number(import.meta.env.VITE_RUNS ?? 60);
const seed = Number(import.meta.env.VITE_SEED ?? 1);
const keysOfOneRun = 8;

/** A list of single words, of which the first hold nothing. Its lists inside are as far in as its words, or further. */
function listLines(random: SeededRandom, least: number, plain: number, depth = 0): string[] {
  const kind = random.pick(['-', '- [ ]', '.']);
  return Array.from({ length: plain + 1 + random.below(4) }, (_, index) => {
    const mark = kind === '.' ? `${index + 1}.` : kind;
    const indent = ' '.repeat(Math.max(least, kind === '.' ? mark.length + 1 : 2));
    const isOpen = index >= plain && depth < 3 && random.below(3) === 0;
    const inside = isOpen ? listLines(random, least, 0, depth + 1) : [];
    return [`${mark} word`, ...inside.map((line) => indent + line)];
  }).flat();
}

/** The words that begin an item, and the numbers of each list. */
function listsOf(text: string) {
  const items: string[] = [];
  const numbers: string[] = [];
  noteParser.parse(text).iterate({
    enter({ name, from, node }) {
      if (name === 'ListItem') items.push(/\w+$/m.exec(text.slice(from))?.[0] ?? '');
      if (name !== 'OrderedList') return;
      const list = node.getChildren('ListItem').map((item) => Number.parseInt(text.slice(item.from), 10));
      if (list.some((number, index) => number !== (list[0] ?? 0) + index)) numbers.push(list.join());
    },
  });
  return { items, wrongNumbers: numbers };
}

/** Presses a key, and begins what Enter made room for. The caret may be off the screen, where nobody has read the text yet. */
function act(view: EditorView, key: string): void {
  forceParsing(view, view.state.doc.length, 10_000);
  const shiftKey = key === 'Shift+Tab';
  runScopeHandlers(view, new KeyboardEvent('keydown', { key: shiftKey ? 'Tab' : key, shiftKey }), 'editor');
  if (key === 'Enter') view.dispatch(view.state.replaceSelection('new'));
}

test('items stay items', () => {
  for (let run = 0; run < runs; run++) {
    const random = new SeededRandom(seed + run);
    let words = 0;
    const quote = random.pick(['', '', '> ']);
    const lines = listLines(random, random.pick([2, 3, 4]), random.pick([0, 0, 7, 97]));
    const doc = lines
      .map((line) => quote + line.replace('word', () => `w${words++}`))
      .join(random.pick(['\n', '\r\n']));
    const view = testEditor({ doc });
    for (let step = 0; step < keysOfOneRun; step++) {
      const before = view.state.doc.toString();
      const { from, text } = view.state.doc.line(1 + random.below(view.state.doc.lines));
      const [word = ''] = /w\d+/.exec(text) ?? [];
      const key = random.pick(['Tab', 'Shift+Tab', 'Enter', 'Backspace']);
      const { items } = listsOf(before);
      if (!items.includes(word)) continue;
      view.dispatch({ selection: { anchor: from + text.indexOf(word) + (key === 'Backspace' ? 0 : word.length) } });
      act(view, key);
      const after = view.state.doc.toString();
      const what = `${key} at ${word}, run ${seed + run}:\n${before}\n\n${after}\n`;
      expect(after.match(/w\d+/g), what).toEqual(before.match(/w\d+/g));
      const expected = key === 'Backspace' ? items.filter((item) => item !== word) : items;
      expect(listsOf(after), what).toEqual({ items: expect.arrayContaining(expected), wrongNumbers: [] });
      if (after !== before) undo(view);
      // The word is a step of its own on a busy machine.
      if (key === 'Enter' && view.state.doc.toString() !== before) undo(view);
      expect(view.state.doc.toString(), what).toBe(before);
      act(view, key);
    }
    view.destroy();
  }
});
