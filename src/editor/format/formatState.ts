import { syntaxTree } from '@codemirror/language';
import type { EditorState, Extension } from '@codemirror/state';
import { type EditorView, ViewPlugin, type ViewUpdate } from '@codemirror/view';
import { type ReadonlySignal, signal } from '@preact/signals';
import { parseNestedCalloutHeader } from '../dialect/calloutHeader';
import { markdownNodeNames } from '../dialect/nodeNames';
import type { SyntaxNode } from '../dialect/noteParser';
import { endsWithReturn, writtenLine } from '../text/invisibleCharacters';
import { type BlockKind, blockKinds } from './blockTypes';

/** A code block: its language in lower case, its range and that of the code in it. */
interface FenceInfo {
  readonly lang: string;
  readonly from: number;
  readonly to: number;
  readonly bodyFrom: number;
  readonly bodyTo: number;
}

interface BlockInfo {
  readonly block: BlockKind;
  /** The kind of the callout whose header the line is. */
  readonly callout: string | null;
  readonly fence: FenceInfo | null;
}

/** How the text at the caret is formatted. */
export interface FormatState extends BlockInfo {
  /** Nothing is selected. */
  readonly empty: boolean;
  /** The inline formats around the caret, as `formatBits`. */
  readonly marks: number;
}

/** Syntax node → its bit in `marks`. */
const formatBits: Readonly<Record<string, number>> = {
  StrongEmphasis: 1,
  Emphasis: 2,
  Strikethrough: 4,
  InlineCode: 8,
  [markdownNodeNames.highlight]: 16,
  Link: 32,
  [markdownNodeNames.wikilink]: 32,
  [markdownNodeNames.inlineMath]: 64,
};

const kindOfNode: ReadonlyMap<string, BlockKind> = new Map(Object.entries(blockKinds));

const current = signal<FormatState | null>(null);
/** The editor that `current` tells of. */
let owner: EditorView | null = null;

/** How the text at the caret is formatted, in the Markdown editor that has the focus; null while none has. */
export const formatState: ReadonlySignal<FormatState | null> = current;

function fenceInfo({ doc }: EditorState, node: SyntaxNode): FenceInfo | null {
  if (node.name !== 'FencedCode') return null;
  const info = node.getChild('CodeInfo');
  const code = node.getChildren('CodeText');
  const below = Math.min(doc.lineAt(node.from).to + 1, node.to);
  const end = code.at(-1)?.to ?? below;
  return {
    lang: info ? doc.sliceString(info.from, info.to).trim().toLowerCase() : '',
    from: node.from,
    to: node.to,
    bodyFrom: code[0]?.from ?? below,
    bodyTo: code.length && endsWithReturn(doc, end) ? end - 1 : end,
  };
}

/** By how a line begins, where the syntax tells nothing: at its end, or right after a mark was typed. */
const lineKinds: readonly (readonly [start: RegExp, kind: BlockKind])[] = [
  [/^# /, 'h1'],
  [/^## /, 'h2'],
  [/^### /, 'h3'],
  [/^#### /, 'h4'],
  [/^##### /, 'h5'],
  [/^###### /, 'h6'],
  [/^\s*[-*+] \[[ xX]\] /, 'task'],
  [/^\s*[-*+] /, 'bullet'],
  [/^\s*\d+[.)] /, 'ordered'],
  [/^\s*>/, 'quote'],
];

/** What kind of block a position is in. */
function blockAt(state: EditorState, position: number): BlockInfo {
  for (let node: SyntaxNode | null = syntaxTree(state).resolveInner(position, 1); node; node = node.parent) {
    const block = kindOfNode.get(node.name);
    if (block) return { block, callout: null, fence: fenceInfo(state, node) };
  }
  const { text } = writtenLine(state.doc, state.doc.lineAt(position));
  const callout = parseNestedCalloutHeader(text);
  if (callout) return { block: 'callout', callout: callout.header.kind, fence: null };
  const block = lineKinds.find(([start]) => start.test(text))?.[1] ?? 'paragraph';
  return { block, callout: null, fence: null };
}

function formatAt(state: EditorState): FormatState {
  const { head, empty } = state.selection.main;
  let marks = 0;
  for (let node: SyntaxNode | null = syntaxTree(state).resolveInner(head, -1); node; node = node.parent) {
    marks |= formatBits[node.name] ?? 0;
  }
  return { empty, marks, ...blockAt(state, head) };
}

function sameFence(a: FenceInfo | null, b: FenceInfo | null): boolean {
  if (!a || !b) return a === b;
  return a.lang === b.lang && a.from === b.from && a.to === b.to && a.bodyFrom === b.bodyFrom && a.bodyTo === b.bodyTo;
}

function sameFormat(a: FormatState | null, b: FormatState): boolean {
  if (!a || a.empty !== b.empty || a.marks !== b.marks) return false;
  return a.block === b.block && a.callout === b.callout && sameFence(a.fence, b.fence);
}

/** Another editor may have taken over in the meantime. */
function release(view: EditorView): void {
  if (owner !== view) return;
  owner = null;
  current.value = null;
}

const tellFormat = ViewPlugin.define((view) => ({
  update({ selectionSet, docChanged, focusChanged, state }: ViewUpdate) {
    if (!selectionSet && !docChanged && !focusChanged) return;
    if (!view.hasFocus) return release(view);
    owner = view;
    const format = formatAt(state);
    if (!sameFormat(current.peek(), format)) current.value = format;
  },
  destroy: () => release(view),
}));

/** Keeps `formatState` true for an editor. */
export function formatStateListener(): Extension {
  return tellFormat;
}
