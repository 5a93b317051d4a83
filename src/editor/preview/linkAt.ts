import { syntaxTree } from '@codemirror/language';
import type { EditorState } from '@codemirror/state';
import { stripFragment } from '../../shared/text/linkText';
import { linkedAddress } from '../../shared/text/webAddress';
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
  return target.trim() ? { target, create: resolve(stripFragment(target)) === null } : null;
}

/** These are drawn in another form, unless the selection touches them. */
const drawn = new Set<string>([markdownNodeNames.embed, 'Image', 'Autolink', 'URL']);
const links = new Set<string>([...noteLinks, ...drawn, 'Link']);

/** Whether somebody writes on the link at a position: the selection is in it. */
export function isWrittenOn(state: EditorState, position: number): boolean {
  const link = enclosing(state, position, links);
  if (!link) return false;
  const edge = drawn.has(link.name) ? 0 : 1;
  const { from, to } = state.selection.main;
  return from >= link.from + edge && to <= link.to - edge;
}

const addresses = new Set(['Link', 'Autolink', 'URL']);

/** The address of the Markdown link at a position, or the one that stands there by itself. */
export function addressAt(state: EditorState, position: number): string | null {
  const node = enclosing(state, position, addresses);
  const url = node?.name === 'URL' ? node : node?.getChild('URL');
  if (!url) return null;
  const text = state.sliceDoc(url.from, url.to).replace(/^<|>$/g, '');
  return node?.name === 'Link' ? text : linkedAddress(text);
}

const markdownLink = new Set(['Link']);

/** The address of the Markdown link at a position, where a feature of the app opens it. */
export function appLinkAt(state: EditorState, position: number): string | null {
  const address = enclosing(state, position, markdownLink) && addressAt(state, position);
  return address && /^orvu:\/\/(?:mail|voice)\//.test(address) ? address : null;
}
