import { indentLess, indentMore } from '@codemirror/commands';
import { EditorSelection, type EditorState, type SelectionRange } from '@codemirror/state';
import type { EditorView } from '@codemirror/view';
import { parseCalloutHeader, parseNestedCalloutHeader } from '../dialect/calloutHeader';
import { moveItem } from '../setup/moveItem';
import { tidyLists } from '../setup/tidyLists';
import { type WrittenLine, writtenLine } from '../text/invisibleCharacters';
import { formatEdit } from './commandEdit';

/** Syntax node → the kind of block that it is. */
export const blockKinds = {
  ATXHeading1: 'h1',
  ATXHeading2: 'h2',
  ATXHeading3: 'h3',
  ATXHeading4: 'h4',
  ATXHeading5: 'h5',
  ATXHeading6: 'h6',
  SetextHeading1: 'h1',
  SetextHeading2: 'h2',
  FencedCode: 'code',
  CodeBlock: 'code',
  Table: 'table',
  BlockMath: 'math',
  Frontmatter: 'frontmatter',
} as const;

const prefixes = {
  h1: '# ',
  h2: '## ',
  h3: '### ',
  h4: '#### ',
  h5: '##### ',
  h6: '###### ',
  quote: '> ',
  callout: '> [!note] ',
  bullet: '- ',
  ordered: '1. ',
  task: '- [ ] ',
  paragraph: '',
} as const;

export type BlockKind = (typeof blockKinds)[keyof typeof blockKinds] | keyof typeof prefixes;

/** What a line of each kind begins with. It has none of those that are more than a line. */
const prefixOf: ReadonlyMap<string, string> = new Map(Object.entries(prefixes));

const indentation = /^[ \t]*/;
const quoteMarkers = /^(?:[ \t]*>[ \t]?)+/;
const listMarker = /^[ \t]*(?:[-*+][ \t]+(?:\[[ xX]\][ \t]+)?|\d+[.)][ \t]+)/;
const headingMarker = /^[ \t]*#{1,6}[ \t]+/;

/** A line's indentation, and its text without the marks that make it a heading, a quote, a list item or a callout. */
function splitLinePrefix(text: string): { readonly indent: string; readonly body: string } {
  const indent = indentation.exec(text)?.[0] ?? '';
  const callout = parseCalloutHeader(text);
  if (callout) return { indent, body: text.slice(callout.headerEnd).replace(indentation, '') };
  const inner = text.slice(indent.length).replace(quoteMarkers, '');
  const item = inner.replace(listMarker, '');
  return { indent, body: item === inner ? inner.replace(headingMarker, '') : item };
}

interface Replacement {
  readonly from: number;
  readonly to: number;
  readonly insert: string;
}

/** Puts `prefix` where the marks of the line stand. Null when it reads so already. */
function withPrefix({ from, to, text }: WrittenLine, prefix: string): Replacement | null {
  const { indent, body } = splitLinePrefix(text);
  // An item keeps its number.
  const marks = text.slice(indent.length, text.length - body.length);
  if (marks.replace(/^\d+/, '1') === prefix) return null;
  return { from: from + indent.length, to: to - body.length, insert: prefix };
}

/** One edit for all. A caret at the marks of a line ends up behind the new ones. */
function replaceMarks(view: EditorView, replacements: readonly Replacement[], scrollIntoView = true): boolean {
  if (!replacements.length) return false;
  const { state } = view;
  const changes = state.changes(replacements);
  const place = (position: number) => {
    const marks = replacements.find(({ from, to }) => position >= from && position <= to);
    return changes.mapPos(marks?.to ?? position, 1);
  };
  const moved = ({ anchor, head }: SelectionRange) => EditorSelection.range(place(anchor), place(head));
  const selection = EditorSelection.create(state.selection.ranges.map(moved), state.selection.mainIndex);
  const edit = state.update({ changes, selection, ...formatEdit, scrollIntoView });
  view.dispatch(tidyLists(edit));
  return true;
}

/** A selection that ends where a line begins holds nothing of that line. */
function selectedLines({ doc, selection }: EditorState): WrittenLine[] {
  const { from, to } = selection.main;
  const first = doc.lineAt(from).number;
  const last = doc.lineAt(to);
  const end = last.from === to ? Math.max(first, last.number - 1) : last.number;
  return Array.from({ length: end - first + 1 }, (_, index) => writtenLine(doc, doc.line(first + index)));
}

/** Makes the selected lines headings, list items and so on. False when they are that already. */
export function setBlockType(view: EditorView, kind: BlockKind): boolean {
  const selected = selectedLines(view.state);
  if (kind === 'code') return putInFence(view, selected);
  const prefix = prefixOf.get(kind);
  // Blank lines between others are no items. Only a quote goes on over them.
  const written = selected.filter(({ text }) => text.trim() !== '');
  const lines = kind === 'quote' || written.length === 0 ? selected : written;
  if (prefix === undefined) return false;
  return replaceMarks(
    view,
    lines.flatMap((line) => withPrefix(line, prefix) ?? []),
  );
}

/** The fence is longer than any in the lines, or they would end it. */
function putInFence(view: EditorView, lines: readonly WrittenLine[]): boolean {
  const [first] = lines;
  const last = lines.at(-1);
  if (!first || !last) return false;
  let fence = '```';
  for (const { text } of lines) {
    const [, inner = ''] = /^[ \t>]*(`{3,})/.exec(text) ?? [];
    if (inner.length >= fence.length) fence = `${inner}\``;
  }
  view.dispatch({
    changes: [
      { from: first.from, insert: `${fence}\n` },
      { from: last.to, insert: `\n${fence}` },
    ],
    selection: { anchor: first.from + fence.length },
    ...formatEdit,
  });
  return true;
}

/** Gives the callout whose header is on the line of `position` another kind, or makes a callout of the line. */
export function setCalloutType(view: EditorView, kind: string, position = view.state.selection.main.head): boolean {
  const { doc } = view.state;
  const line = writtenLine(doc, doc.lineAt(position));
  const callout = parseNestedCalloutHeader(line.text);
  if (!callout) {
    const replacement = withPrefix(line, `> [!${kind}] `);
    return !replacement || replaceMarks(view, [replacement], false);
  }
  const { at, header } = callout;
  const from = line.from + line.text.indexOf('[!', at);
  const sign = header.collapsed ? '-' : header.foldable ? '+' : '';
  view.dispatch({
    changes: { from, to: line.from + header.headerEnd, insert: `[!${kind}]${sign}` },
    ...formatEdit,
    // The caret may be far from here.
    scrollIntoView: false,
  });
  return true;
}

/** Moves the selected lines one step in, or out. */
export function indentLines(view: EditorView, outdent: boolean): boolean {
  return moveItem(outdent ? -1 : 1)(view) || (outdent ? indentLess : indentMore)(view);
}
