import { syntaxTree } from '@codemirror/language';
import type { EditorState, Line, Range, Text } from '@codemirror/state';
import { Decoration, type DecorationSet, type EditorView } from '@codemirror/view';
import { memoize } from '../../shared/memoize';
import { linkDestination } from '../dialect/linkDestination';
import { markdownNodeNames } from '../dialect/nodeNames';
import type { SyntaxNode } from '../dialect/noteParser';
import { blanksAfter, lineStartsInOverlap, type TextRange } from '../text/lineRanges';
import { showsSource } from '../text/showsSource';
import { topNodes } from '../text/topNodes';
import { cachedReplaceDecoration, lineClassDecoration } from './decorationCache';
import type { PreviewOptions } from './livePreview';
import { HiddenText } from './markWidgets';
import { blockLooks } from './previewBlocks';
import { lineClasses } from './previewClasses';
import { inlineLooks, markLooks } from './previewInline';
import { SourceMarks } from './sourceMarks';

export interface PreviewDecorations {
  readonly deco: DecorationSet;
  /** Those of them that the caret never enters. */
  readonly atoms: DecorationSet;
}

/** A node that the walk comes by. Asking for its `node` costs something. */
export type PassedNode = Pick<SyntaxNode, 'name' | 'from' | 'to' | 'node'>;

/** What the preview makes of a kind of node. */
export type NodeLook = (pass: PreviewPass, node: PassedNode) => void;

const constructs: ReadonlyMap<string, NodeLook> = new Map(Object.entries({ ...blockLooks, ...inlineLooks }));
const marks: ReadonlyMap<string, NodeLook> = new Map(Object.entries(markLooks));

interface Callout {
  readonly end: number;
  /** What its lines are called where it stands in another one. */
  readonly nestedClass: string | null;
}

const pictures = new Set<string>(['Image', markdownNodeNames.embed]);

const hidden = Decoration.replace({ widget: new HiddenText() });

/** One walk over the visible parts of a note, and what it has found so far. */
export class PreviewPass {
  readonly state: EditorState;
  readonly doc: Text;
  readonly marks: SourceMarks;
  /** The part of the text that is being walked. */
  visible: TextRange = { from: 0, to: 0 };
  /** Where the last node began that is no mark: marks that begin there open it. */
  constructStart = -1;
  /** Where the last code block ends. */
  fenceEnd = -1;
  /** Where the last table ends. While its source is shown, nothing is drawn in it. */
  tableEnd = -1;
  /** Where the last link ends whose brackets stay text. */
  plainMarksEnd = -1;
  /** The callouts around the walk, the innermost last. */
  readonly callouts: Callout[] = [];

  private readonly classes = new Map<number, string[]>();
  private readonly ranges: Range<Decoration>[] = [];
  private readonly atomic: TextRange[] = [];
  private lastLine: Line;

  constructor(
    state: EditorState,
    private readonly revealed: ReadonlySet<number>,
    private readonly options: PreviewOptions,
    private readonly writtenAt: number,
  ) {
    this.state = state;
    this.doc = state.doc;
    this.marks = new SourceMarks(state.doc);
    this.lastLine = state.doc.line(1);
  }

  walk(visible: TextRange): void {
    this.visible = visible;
    this.callouts.length = 0;
    // A heading has its say in how high the line below it is.
    const from = Math.max(0, visible.from - 1);
    const enter = (node: PassedNode) => {
      if (node.to < from || node.from > visible.to) return false;
      if (node.to < visible.from && !node.name.includes('Heading')) return false;
      if (pictures.has(node.name) && this.isDrawn(node)) return false;
      const mark = marks.get(node.name);
      if (!mark) this.constructStart = node.from;
      (mark ?? constructs.get(node.name))?.(this, node);
      return true;
    };
    for (const block of topNodes(syntaxTree(this.state), from, visible.to)) block.cursor().iterate(enter);
  }

  /**
   * Whether a widget stands in the place of a picture. None of its marks is shown then, nor joined to one beside it, which
   * would be covered with them.
   */
  private isDrawn({ to, node }: PassedNode): boolean {
    if (to <= this.tableEnd || (node.name === 'Image' && !linkDestination(node))) return false;
    const line = this.lineAt(to);
    const isLast = /^[ \t\r]*$/.test(line.text.slice(to - line.from));
    return this.revealed.size === 0 || !this.isTouched({ from: node.from, to: isLast ? line.to : to });
  }

  finish(): PreviewDecorations {
    const { head, empty } = this.state.selection.main;
    for (const { from, glyphTo, rail, side, opensText } of this.marks.found) {
      // Somebody writes between its characters: "~~" twice on an empty line is a fence until then.
      if (empty && head > from && head < glyphTo && this.isRevealed(from)) continue;
      const decoration = cachedReplaceDecoration(this.doc.sliceString(from, glyphTo), rail, side);
      this.addAtom(decoration, from, opensText ? this.textAfter(glyphTo) : glyphTo);
    }
    for (const lineStart of this.revealed) this.addClass(lineStart, lineClasses.source);
    for (const [lineStart, names] of this.classes) {
      if (names.length) this.add(lineClassDecoration(names.join(' ')), lineStart);
    }
    const atoms = this.atomic.map(({ from, to }) => hidden.range(from, to));
    return { deco: Decoration.set(this.ranges, true), atoms: Decoration.set(atoms, true) };
  }

  /** Most questions are about the line that the last one was about. */
  lineAt(position: number): Line {
    if (position < this.lastLine.from || position > this.lastLine.to) this.lastLine = this.doc.lineAt(position);
    return this.lastLine;
  }

  /** Whether the source of the line at a position is shown. */
  isRevealed(position: number): boolean {
    return this.revealed.has(this.lineAt(position).from);
  }

  /** Whether a node begins in the part that is walked. What stands at its start is drawn then, and once. */
  startsHere({ from }: TextRange): boolean {
    return from >= this.visible.from && from <= this.visible.to;
  }

  isVisible(lineStart: number): boolean {
    return lineStart <= this.visible.to && this.lineAt(lineStart).to >= this.visible.from;
  }

  visibleLines({ from, to }: TextRange): number[] {
    return lineStartsInOverlap(this.doc, from, to, this.visible.from, this.visible.to);
  }

  /** The innermost callout around a node that starts here. */
  calloutAround(position: number): Callout | undefined {
    while ((this.callouts.at(-1)?.end ?? position) < position) this.callouts.pop();
    return this.callouts.at(-1);
  }

  textOf({ from, to }: TextRange): string {
    return this.doc.sliceString(from, to);
  }

  /** Names every visible line of a range. */
  addClasses(range: TextRange, name: string): void {
    for (const lineStart of this.visibleLines(range)) this.addClass(lineStart, name);
  }

  addClass(lineStart: number, name: string): void {
    const names = this.classes.get(lineStart);
    if (!names) this.classes.set(lineStart, [name]);
    else if (!names.includes(name)) names.push(name);
  }

  removeClass(lineStart: number, name: string): void {
    const names = this.classes.get(lineStart);
    if (names?.includes(name)) names.splice(names.indexOf(name), 1);
  }

  add(decoration: Decoration, from: number, to = from): void {
    this.ranges.push(decoration.range(from, to));
  }

  /** Adds what the caret steps over. */
  addAtom(decoration: Decoration, from: number, to: number): void {
    this.add(decoration, from, to);
    this.makeAtomic({ from, to });
  }

  /** Has the caret step over a range, however that is drawn. */
  makeAtomic(range: TextRange): void {
    this.atomic.push(range);
  }

  /** Hides source that only writers read. On a revealed line it is text like any other. */
  hideAtRest({ from, to }: TextRange): void {
    if (to > from && !this.isRevealed(from)) this.addAtom(hidden, from, to);
  }

  /** Where the text begins behind a mark that opens it. Blanks that somebody writes before belong to the text. */
  textAfter(mark: number): number {
    const start = blanksAfter(this.lineAt(mark), mark);
    const { head, empty } = this.state.selection.main;
    return empty && head > mark && head < start ? head : start;
  }

  private isTouched({ from, to }: TextRange): boolean {
    return this.state.selection.ranges.some((selected) => selected.from <= to && selected.to >= from);
  }

  /** Hides blanks that have no meaning for readers. */
  hideBlanks(from: number, to: number): void {
    if (to > from) this.addAtom(hidden, from, to);
  }

  /** Whether somebody is writing here right now: a name that isn't finished is nothing to ask for at each letter. */
  isBeingWritten({ from, to }: TextRange): boolean {
    return this.writtenAt > from && this.writtenAt <= to;
  }

  /** Whether a link leads to a file. Each target is looked up once. */
  readonly resolves = memoize((target: string) => this.options.resolve(target) !== null);
}

/** The visible lines whose source is shown: those that the selection touches, in a text that can be edited. */
function revealedLines({ state, visibleRanges }: EditorView): ReadonlySet<number> {
  const lines = new Set<number>();
  if (!showsSource(state)) return lines;
  for (const selected of state.selection.ranges) {
    for (const visible of visibleRanges) {
      const starts = lineStartsInOverlap(state.doc, selected.from, selected.to, visible.from, visible.to);
      for (const start of starts) lines.add(start);
    }
  }
  return lines;
}

/** What the visible lines of a note look like. `writtenAt` is where the text has just changed under the caret. */
export function buildPreviewDecorations(view: EditorView, options: PreviewOptions, writtenAt = -1): PreviewDecorations {
  const pass = new PreviewPass(view.state, revealedLines(view), options, writtenAt);
  for (const visible of view.visibleRanges) pass.walk(visible);
  return pass.finish();
}
