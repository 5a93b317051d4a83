import type { syntaxTree } from '@codemirror/language';
import { markdownNodeNames as node } from '../dialect/nodeNames';

export type SyntaxNode = ReturnType<typeof syntaxTree>['topNode'];

/** A stretch of a note as it reads: an element and what it holds. */
export interface InlinePart {
  /** Null: a plain span. */
  readonly tag: string | null;
  readonly cls: string | null;
  readonly href: string | null;
  /** The link text that leads to a file. */
  readonly target: string | null;
  readonly kids: readonly (string | InlinePart)[];
}

/** The file that a link text leads to, or null. */
export type ResolveLink = (target: string) => string | null;

export const inlineElementOf: Readonly<Record<string, string>> = {
  StrongEmphasis: 'strong',
  Emphasis: 'em',
  InlineCode: 'code',
  Strikethrough: 'del',
  [node.highlight]: 'mark',
};

export const inlineClassOf: Readonly<Record<string, string>> = { InlineCode: 'orvu-code-inline' };

/** What belongs to the source only. */
export const inlineHiddenNodes: ReadonlySet<string> = new Set([
  'EmphasisMark',
  'CodeMark',
  'StrikethroughMark',
  'LinkMark',
  'URL',
  'LinkTitle',
  node.highlightMark,
  node.wikilinkMark,
  node.wikilinkTarget,
  node.wikilinkAlias,
  node.mathMark,
  node.tagMark,
  node.blockId,
]);

/** What stands in `parent`, as it reads. `source` is the text that the node's positions count in. */
export function inlineMarkdownParts(_parent: SyntaxNode, _source: string, _resolve: ResolveLink): InlinePart {
  return { tag: null, cls: null, href: null, target: null, kids: [] };
}

/** Draws what a part holds into an element. */
export function appendInlineNodes(_element: HTMLElement, _part: InlinePart): void {}
