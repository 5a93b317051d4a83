import { EditorView } from '@codemirror/view';
import type { Peek } from '../../state/peeks/peeks';
import { resolveLinkTarget } from '../../state/vault/linkTargets';
import { wikilinkAt } from '../preview/linkAt';

/** A link that can be peeked at, and where it is on the screen. */
export interface LinkTarget extends Pick<Peek, 'kind' | 'target'> {
  readonly rect: DOMRect;
}

/** The path that the links around an element are read from. */
function noteAround(element: Element): string {
  return element.closest<HTMLElement>('[data-links-from]')?.dataset.linksFrom ?? '';
}

/** The drawn link around an element: to a web address, or to a file that exists. */
function linkTargetAt(element: EventTarget | null): LinkTarget | null {
  const link = element instanceof Element && element.closest('a.orvu-link, a.orvu-url-chip, a.orvu-url-card');
  if (!link) return null;
  const rect = link.getBoundingClientRect();
  const address = link.getAttribute('href') ?? '';
  if (/^https?:/.test(address)) return { kind: 'url', target: address, rect };
  const text = link.getAttribute('data-target');
  const path = text ? resolveLinkTarget(text, noteAround(link)) : null;
  return path === null ? null : { kind: 'note', target: path, rect };
}

/** The wikilink under the pointer in the text of an editor, if its file exists. */
function editorLinkAtPointer({ target, clientX: x, clientY: y }: MouseEvent): LinkTarget | null {
  const editor = target instanceof Element && target.closest<HTMLElement>('.cm-editor');
  const view = editor && EditorView.findFromDOM(editor);
  if (!view) return null;
  const position = view.posAtCoords({ x, y });
  const resolve = (text: string) => resolveLinkTarget(text, noteAround(view.dom));
  const link = position === null ? null : wikilinkAt(view.state, position, { resolve });
  const path = link && !link.create ? resolve(link.target) : null;
  return path === null ? null : { kind: 'note', target: path, rect: new DOMRect(x, y, 1, 1) };
}

/** The link that a mouse event is about, drawn or in an editor's text. */
export function linkAtPointer(event: MouseEvent): LinkTarget | null {
  return linkTargetAt(event.target) ?? editorLinkAtPointer(event);
}
