import {
  autocompletion,
  type CompletionContext as CompletionRequest,
  type CompletionResult,
} from '@codemirror/autocomplete';
import { syntaxTree } from '@codemirror/language';
import type { EditorState, Extension } from '@codemirror/state';
import { markdownLanguage } from '../setup/markdownLanguage';
import { fileOptionLook } from './fileOptions';
import { frontmatterRange, type LineRange } from './frontmatterRange';
import { completeSlash } from './slashCompletion';
import { completeTag } from './tagCompletion';
import { completeWikilink } from './wikilinkCompletion';

/** What completion offers in one note. Lists that stay the same object are made ready only once. */
export interface CompletionContext {
  readonly path: string;
  /** The file that a link text leads to, or null. */
  readonly resolve: (target: string) => string | null;
  readonly allPaths: () => readonly string[];
  readonly allTags: () => readonly string[];
  /** Names of the declared properties. */
  readonly schemaKeys: () => readonly string[];
  /** Values to offer for a property of this note. */
  readonly schemaValues: (key: string) => readonly string[];
  /** Whether "/" opens the menu of things to insert. */
  readonly slash: () => boolean;
}

/** Where "[[", "#" and "/" are nothing but letters. */
const completionOffNodes: ReadonlySet<string> = new Set([
  'CodeBlock',
  'FencedCode',
  'CodeText',
  'InlineCode',
  'Comment',
  'CommentBlock',
  'ProcessingInstructionBlock',
  'HTMLBlock',
  'HTMLTag',
  'URL',
]);

function isInsideCodeNode(state: EditorState, position: number, side: -1 | 0 | 1): boolean {
  for (let node = syntaxTree(state).resolveInner(position, side); ; ) {
    if (completionOffNodes.has(node.name)) return true;
    if (!node.parent) return false;
    node = node.parent;
  }
}

/** What can be completed at the caret of a note. */
function noteCompletionSource(context: CompletionContext) {
  return (request: CompletionRequest): CompletionResult | null | Promise<CompletionResult | null> => {
    const { state, pos } = request;
    const properties = frontmatterRange(state, pos);
    if (!properties && isInsideCodeNode(state, pos, -1)) return null;
    const link = completeWikilink(request, context);
    if (link) return link;
    if (properties) return completeProperties(request, context, properties);
    return completeSlash(request, context) ?? completeTag(request, context);
  };
}

/** Few people write properties as text, so this is loaded for the first of them. */
const completeProperties = async (...where: [CompletionRequest, CompletionContext, LineRange]) =>
  (await import('./frontmatterCompletion')).completeFrontmatter(...where);

/** Suggests link targets, tags, properties and things to insert while someone types. */
export function completionExtension(context: CompletionContext): Extension {
  return [
    autocompletion(fileOptionLook),
    markdownLanguage.language.data.of({ autocomplete: noteCompletionSource(context) }),
  ];
}
