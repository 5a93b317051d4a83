import type { EditorState } from '@codemirror/state';
import { linkedAddress } from '../../shared/text/webAddress';
import { linkDestination, withoutAngleBrackets } from '../dialect/linkDestination';
import { markdownNodeNames } from '../dialect/nodeNames';
import { enclosing } from '../text/enclosing';
import { definedAddress } from './linkDefinitions';
import type { PreviewOptions } from './livePreview';

/** The note link or embed at a position: what it names, and whether that has yet to be created. */
export function wikilinkAt(
  state: EditorState,
  position: number,
  { resolve }: Pick<PreviewOptions, 'resolve'>,
): { readonly target: string; readonly create: boolean } | null {
  const { wikilink, embed, wikilinkTarget } = markdownNodeNames;
  const node = enclosing(state, position, 0, wikilink, embed)?.getChild(wikilinkTarget);
  const target = node ? state.sliceDoc(node.from, node.to) : '';
  return target.trim() ? { target, create: resolve(target) === null } : null;
}

/** The tag at a position, without its "#". */
export function tagAt(state: EditorState, position: number): string | null {
  const node = enclosing(state, position, 0, markdownNodeNames.tag);
  return node && state.sliceDoc(node.from, node.to).replace(/^#/, '');
}

/** Where the Markdown link at a position leads, or the definition of one. */
function destinationAt(state: EditorState, position: number): string | null {
  const link = enclosing(state, position, 0, 'Link', 'LinkReference');
  if (!link) return null;
  const url = linkDestination(link);
  const source = url ? state.sliceDoc(url.from, url.to) : definedAddress(state.doc, state.sliceDoc(link.from, link.to));
  return source ? withoutAngleBrackets(source) : null;
}

/** The address of the Markdown link at a position, or the one that stands there by itself. */
export function addressAt(state: EditorState, position: number): string | null {
  const url = enclosing(state, position, 0, 'URL');
  return destinationAt(state, position) ?? (url && linkedAddress(state.sliceDoc(url.from, url.to)));
}

/** The address of the Markdown link at a position, where a feature of the app opens it. */
export function appLinkAt(state: EditorState, position: number): string | null {
  const address = destinationAt(state, position);
  return address && /^orvu:\/\/(?:mail|voice)\//.test(address) ? address : null;
}
