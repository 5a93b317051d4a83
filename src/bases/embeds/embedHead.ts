/*
 * Builds the heading of an embedded view out of plain DOM elements, with what the caller has: a
 * count can be missing, and so can a file to open.
 */
import { widgetClass } from '../../editor/preview/previewClasses';
import { newElement } from '../../shared/html/newElement';
import { iconElement } from '../../shared/icons/iconButton';
import { openNote } from '../../state/navigate';

/** The line above a view in a note. One that shows a file has a button that opens it. */
export function embedHead(icon: string, name: string, path: string | null, count = ''): HTMLElement {
  const { viewHead } = widgetClass;
  const shownName = newElement('span', { className: `${viewHead}-name` }, name);
  const counted = newElement('span', { className: `${viewHead}-count`, hidden: count === '' }, count);
  const head = newElement('div', { className: viewHead }, iconElement(icon), shownName, counted);
  if (path === null) return head;
  const open = newElement('button', { className: 'orvu-btn mod-sm mod-ghost', title: `Open ${path}` }, 'Open');
  // The press is kept from the elements around the button and loses its default action, such as
  // moving the focus. The click still follows, because cancelling a mousedown doesn't cancel it.
  open.addEventListener('mousedown', (event) => {
    event.preventDefault();
    event.stopPropagation();
  });
  open.addEventListener('click', () => openNote(path));
  head.append(open);
  return head;
}
