import { syntaxTree } from '@codemirror/language';
import type { EditorState } from '@codemirror/state';
import { linkedAddress } from '../../shared/text/webAddress';
import { linkDestination, withoutAngleBrackets } from '../dialect/linkDestination';
import { markdownNodeNames } from '../dialect/nodeNames';
import type { SyntaxNode } from '../dialect/noteParser';
import type { PreviewOptions } from './livePreview';

const noteLinks = new Set<string>([markdownNodeNames.wikilink, markdownNodeNames.embed]);

function enclosing(state: EditorState, position: number, names: ReadonlySet<string>): SyntaxNode | null {
  let node: SyntaxNode | null = syntaxTree(state).resolveInner(position);
  while (node && !names.has(node.name)) node = node.parent;
  return node;
}

/** The note link or embed at a position: what it names, and whether that has yet to be created. */
export function wikilinkAt(
  state: EditorState,
  position: number,
  { resolve }: Pick<PreviewOptions, 'resolve'>,
): { readonly target: string; readonly create: boolean } | null {
  const node = enclosing(state, position, noteLinks)?.getChild(markdownNodeNames.wikilinkTarget);
  const target = node ? state.sliceDoc(node.from, node.to) : '';
  return target.trim() ? { target, create: resolve(target) === null } : null;
}

const tagNode = new Set<string>([markdownNodeNames.tag]);

/** The tag at a position, without its "#". */
export function tagAt(state: EditorState, position: number): string | null {
  const node = enclosing(state, position, tagNode);
  return node && state.sliceDoc(node.from, node.to).replace(/^#/, '');
}

const markdownLink = new Set(['Link']);
const bareAddress = new Set(['URL']);

/** Where the Markdown link at a position leads. */
function destinationAt(state: EditorState, position: number): string | null {
  const link = enclosing(state, position, markdownLink);
  const url = link && linkDestination(link);
  return url && withoutAngleBrackets(state.sliceDoc(url.from, url.to));
}

/** The address of the Markdown link at a position, or the one that stands there by itself. */
export function addressAt(state: EditorState, position: number): string | null {
  const url = enclosing(state, position, bareAddress);
  return destinationAt(state, position) ?? (url && linkedAddress(state.sliceDoc(url.from, url.to)));
}

/** The address of the Markdown link at a position, where a feature of the app opens it. */
export function appLinkAt(state: EditorState, position: number): string | null {
  const address = destinationAt(state, position);
  return address && /^orvu:\/\/(?:mail|voice)\//.test(address) ? address : null;
}
