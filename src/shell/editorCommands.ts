import { startCompletion } from '@codemirror/autocomplete';
import { openSearchPanel } from '@codemirror/search';
import type { EditorState } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { currentEditorView, currentNoteEditor } from '../editor/currentEditor';
import { foldAll, foldAtCursor, parseToEnd, unfoldAll } from '../editor/fold/foldCommands';
import { topHeadings } from '../editor/fold/foldTargets';
import { type BlockKind, indentLines, setBlockType } from '../editor/format/blockTypes';
import { formatEdit } from '../editor/format/commandEdit';
import { toggleInlineMark, wrapInWikilink } from '../editor/format/inlineMarks';
import { stepHistory } from '../editor/setup/sharedHistory';
import type { TextRange } from '../editor/text/lineRanges';
import { ensureBodyCaret } from '../editor/title/bodyCaret';
import { titleField } from '../editor/title/titleField';
import { writtenEditorView } from '../editor/writtenEditor';

/** Answers whether it did anything. */
type Command = (view: EditorView) => boolean;

const historyCommands: ReadonlyMap<string, Command> = new Map<string, Command>([
  ['undo', (view) => stepHistory(view, 'undo')],
  ['redo', (view) => stepHistory(view, 'redo')],
]);

/** Only a note has something to fold. */
const foldCommands: ReadonlyMap<string, Command> = new Map([
  ['foldHeadings', always(foldHeadings)],
  ['foldCallouts', always((view) => foldAll(view, 'callout'))],
  ['unfoldAll', always(unfoldAll)],
  ['toggleFold', foldAtCursor],
]);

const inlineMarkCommands = { bold: '**', italic: '*', strike: '~~', code: '`', highlight: '==' };
const blockKindCommands: readonly BlockKind[] = ['h1', 'h2', 'h3', 'paragraph', 'bullet', 'ordered', 'task', 'quote'];

/** They change the text at the caret, and never run in the properties. */
const formatCommands: ReadonlyMap<string, Command> = new Map<string, Command>([
  ...Object.entries(inlineMarkCommands).map(([name, mark]): [string, Command] => [
    name,
    (view) => toggleInlineMark(view, mark),
  ]),
  ...blockKindCommands.map((kind): [string, Command] => [kind, (view) => setBlockType(view, kind)]),
  ['indent', (view) => indentLines(view, false)],
  ['outdent', (view) => indentLines(view, true)],
  ['link', always(insertLink)],
]);

/**
 * Runs a command on the text that is written in, or on the open one. False without a text, and while another field has
 * the focus, unless the command is for the whole of the open text. An unknown name fails.
 */
export function command(name: string): boolean {
  const written = writtenEditorView();
  const view = written ?? currentEditorView();
  if (!view) return false;
  if (name === 'find') return find(view);
  const fold = foldCommands.get(name);
  if (fold) return currentNoteEditor.peek() !== null && fold(view);
  const step = historyCommands.get(name);
  if (step) return written !== null && step(written);
  const format = formatCommands.get(name);
  if (!format) throw new Error(`orvuContent.command: no ${name} command`);
  return written !== null && ensureBodyCaret(written) && format(written);
}

function always(run: (view: EditorView) => void): Command {
  return (view) => {
    run(view);
    return true;
  };
}

function find(view: EditorView): boolean {
  const isOpen = openSearchPanel(view);
  // The panel stands over the text, and the page around it may be scrolled far down.
  view.dom.querySelector('.cm-panels-top')?.scrollIntoView({ block: 'nearest' });
  return isOpen;
}

/** All but the note's title, under which everything else would disappear. */
function foldHeadings(view: EditorView): void {
  const title = view.state.field(titleField, false)?.heading ?? headingOverAll(parseToEnd(view));
  const titleLine = title && view.state.doc.lineAt(title.from).from;
  foldAll(view, 'heading', (line) => line === titleLine);
}

/** The first heading, where no other has its rank and there are some below it. */
function headingOverAll(state: EditorState): TextRange | null {
  const [first, ...others] = topHeadings(state);
  return first?.level === 1 && others.length && others.every(({ level }) => level > 1) ? first : null;
}

/** Makes the selection a link, or begins one at the caret, and suggests where it could lead. */
function insertLink(view: EditorView): void {
  const { head, empty } = view.state.selection.main;
  if (empty) {
    view.dispatch({ changes: { from: head, insert: '[[' }, selection: { anchor: head + 2 }, ...formatEdit });
  } else wrapInWikilink(view);
  startCompletion(view);
}
