/*
 * Compares block widgets that were kept up to date through random edits with those of a note
 * opened afresh. `open` builds an editor state without a view, `readToEnd` lets the parser finish,
 * and `drawn` lists the widgets as text that can be compared. The test joins `pieces` into notes
 * and edits, and expects both ways to give the same list.
 */
import '../../../tests/support/pageHost';
import { ensureSyntaxTree } from '@codemirror/language';
import { EditorState } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { expect, test } from 'vitest';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { baseExtensions } from '../setup/baseExtensions';
import { markdownLanguage } from '../setup/markdownLanguage';
import { BlockWidgetHost } from './BlockWidgetHost';
import { blockWidgets } from './blockWidgets';
import { widgetReader } from './scanWidgets';

/**
 * Only the reading of constructs is under test, so a call to any of these callbacks fails it.
 */
const nothing = () => {
  throw new Error('nothing is drawn here');
};

function open(doc: string): EditorState {
  const read = widgetReader({
    path: 'a.md',
    resolve: nothing,
    onNavigate: nothing,
    renderNote: nothing,
    mountEmbed: nothing,
  });
  return EditorState.create({
    doc,
    selection: { anchor: doc.length },
    extensions: [baseExtensions(), markdownLanguage, blockWidgets(read)],
  });
}

/** Has the parser finish, as it does when there is time. */
function readToEnd(state: EditorState): EditorState {
  ensureSyntaxTree(state, state.doc.length, 10_000);
  // The finished tree reaches `syntaxTree` and the widgets' field only through a transaction, so
  // an empty one is made.
  return state.update({}).state;
}

/** The source of everything that is drawn, by its place. */
function drawn(state: EditorState): string[] {
  const found: string[] = [];
  for (const set of state.facet(EditorView.decorations)) {
    // Decorations given as functions need a view, and there is none.
    if (typeof set === 'function') continue;
    set.between(0, state.doc.length, (from, to, { spec }) => {
      if (!(spec.widget instanceof BlockWidgetHost)) return;
      const { source, block } = spec.widget.spec;
      // A widget whose place was mapped wrongly through an edit fails here, before the lists are
      // compared.
      expect(source).toBe(state.sliceDoc(from, to));
      found.push(`${from}${block ? '' : ' in text'}: ${source}`);
    });
  }
  return found;
}

/**
 * Many pieces are unfinished on purpose: a lone fence or `$$` can open or close a block and so
 * change how the text far below it is read.
 */
const pieces = [
  '| a | b |\n| - | - |\n| c | d |\n',
  '![[a.png]]\n',
  '![](b.png)  \n',
  '```mermaid\na\n```\n',
  '```js\nb\n```\n',
  '```',
  '~~~ chart\n',
  '$$\nx\n$$\n',
  '$$',
  '> | a |\n> | - |\n',
  '- ![[c.png]]\n\n  ![[d.png]]\n  text\n',
  '1. one\n',
  '   ```chart\n   a\n   ```\n',
  '<orvu-card a="b">\n</orvu-card>\n',
  '\n',
  '\n\n',
  '---\n',
  'text',
  'text\n',
  '    ',
  '> ',
  '- ',
  '|',
  '# heading\n',
  '\r\n',
  '\uFEFF',
] as const;

test('after any edits, the same is drawn as when the note is opened anew', () => {
  const random = new SeededRandom(1);
  for (let note = 0; note < 24; note++) {
    const text = () => Array.from({ length: random.below(5) }, () => random.pick(pieces)).join('');
    const isLong = note % 4 === 0;
    let state = readToEnd(open(`${isLong ? Array.from({ length: 300 }, text).join('\n') : text()}\n\nend`));
    for (let edit = 0; edit < 25; edit++) {
      // The last five characters, `\n\nend`, are left alone, so no edit reaches the caret.
      const room = state.doc.length - 5;
      const changes = Array.from({ length: 1 + random.below(2) }, () => {
        const from = random.below(room + 1);
        return { from, to: Math.min(room, from + random.pick([0, 0, 1, 5, 40])), insert: text() };
      }).sort((a, b) => a.from - b.from);
      // Keeps a change only if it starts behind the end of the one before: after 3 to 8, one at 8
      // is dropped and one at 9 stays. The -1 lets the first start at 0.
      const apart = changes.filter(({ from }, index) => from > (changes[index - 1]?.to ?? -1));
      const before = state;
      state = state.update({ changes: apart }).state;
      // Some edits go on without a finished parse or a comparison, so that the next one starts
      // from a tree that may be incomplete.
      if (random.below(3) > 0) state = readToEnd(state);
      else continue;
      // On failure the message holds the text before the edit and its changes, enough to repeat
      // that step.
      expect(drawn(state), JSON.stringify([before.doc.toString(), apart])).toEqual(
        drawn(readToEnd(open(state.doc.toString()))),
      );
    }
  }
});
