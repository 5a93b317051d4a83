import { syntaxTree } from '@codemirror/language';
import { countColumn, type Extension, type Line, type Range } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView, ViewPlugin, type ViewUpdate } from '@codemirror/view';
import { markdownNodeNames } from '../dialect/nodeNames';
import { visibleLines } from './visibleLines';

const heading = /^(?:ATX|Setext)Heading([1-6])$/;
const monospaced = new Set<string>(['FencedCode', 'Table', markdownNodeNames.frontmatter]);
const openingMarks = new Set(['HeaderMark', 'QuoteMark', 'ListMark', 'TaskMarker']);

type TreeCursor = ReturnType<ReturnType<typeof syntaxTree>['cursor']>;

const textStart = (line: Line) => line.from + line.text.search(/[^ \t]|$/);

/** What a line is part of, as classes: a heading, a quote, a list item, a block that needs even letters. */
function classesOf(tree: TreeCursor, line: Line): string[] {
  const classes: string[] = [];
  let depth = 0;
  const innermost = tree.moveTo(textStart(line), 1).node;
  for (let node: typeof innermost | null = innermost; node; node = node.parent) {
    const level = heading.exec(node.name)?.[1];
    if (level && node.from >= line.from) classes.push(`orvu-h${level}`);
    if (node.name === 'Blockquote') classes.push('orvu-quote-line');
    if (node.name === 'HorizontalRule') classes.push('orvu-hr-line');
    if (node.name === 'ListItem' && ++depth === 1) {
      const text = node.firstChild?.nextSibling ?? node;
      if (line.from <= text.to) classes.push('orvu-li');
    }
    if (monospaced.has(node.name)) {
      classes.push('orvu-fence');
      if (node.from >= line.from) classes.push('orvu-fence-head');
      if (node.to <= line.to) classes.push('orvu-fence-foot');
      if (node.to <= line.to && node.name === markdownNodeNames.frontmatter) classes.push('orvu-frontmatter-foot');
    }
  }
  if (classes.includes('orvu-li')) classes.push(`orvu-li-d${Math.min(depth, 6)}`);
  return classes;
}

/** Where the marks that open a line are over, with the blanks behind them: "## ", "> ", "- [ ] ". */
function openingMarksEnd(tree: TreeCursor, line: Line): number {
  let end = textStart(line);
  for (;;) {
    const mark = tree.moveTo(end, 1);
    if (!openingMarks.has(mark.name) || mark.from !== end || mark.to > line.to) return end;
    end = mark.to + (/^[ \t]*/.exec(line.text.slice(mark.to - line.from))?.[0].length ?? 0);
  }
}

const rightToLeft = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

/** One decoration for each look, so that the editor sees at once which lines are as they were. */
const looks = new Map<string, Decoration>();

function lineLook(classes: string, marks: number, dir: string): Decoration {
  const key = `${classes}/${marks}/${dir}`;
  const known = looks.get(key);
  if (known) return known;
  const attributes = { ...(marks && { style: `--marks: ${marks}` }), ...(dir && { dir }) };
  const look = Decoration.line({ class: classes, attributes });
  looks.set(key, look);
  return look;
}

const openingMarksLook = Decoration.mark({ class: 'orvu-marks' });

function decorate(view: EditorView): DecorationSet {
  const { state } = view;
  const ranges: Range<Decoration>[] = [];
  // From line to line it is a short way. Starting at the top for each would cost much at every letter.
  const tree = syntaxTree(state).cursor();
  for (const line of visibleLines(view)) {
    const classes = classesOf(tree, line);
    const dir = rightToLeft.test(line.text.slice(0, 500)) ? 'auto' : '';
    if (!classes.length && !dir) continue;
    const marksEnd = classes.length && !classes.includes('orvu-fence') ? openingMarksEnd(tree, line) : line.from;
    const columns = countColumn(line.text, state.tabSize, marksEnd - line.from);
    ranges.push(lineLook(classes.join(' '), columns, dir).range(line.from));
    if (marksEnd > line.from) ranges.push(openingMarksLook.range(line.from, marksEnd));
  }
  return Decoration.set(ranges);
}

const styleLines = ViewPlugin.fromClass(
  class {
    decorations: DecorationSet;

    constructor(view: EditorView) {
      this.decorations = decorate(view);
    }

    update({ view, state, startState, docChanged, viewportChanged }: ViewUpdate): void {
      if (docChanged || viewportChanged || syntaxTree(state) !== syntaxTree(startState))
        this.decorations = decorate(view);
    }
  },
  { decorations: (plugin) => plugin.decorations },
);

/**
 * Sets a note as a page rather than as code: headings, quotes, lists and code blocks get the classes of their lines, the
 * marks that open a line hang in the margin, and lines in right-to-left script run from the right.
 */
export const noteLines: Extension = [styleLines, EditorView.perLineTextDirection.of(true)];
