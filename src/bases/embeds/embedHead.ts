import { widgetClass } from '../../editor/preview/previewClasses';
import { iconElement } from '../../shared/icons/iconButton';
import { openNote } from '../../state/navigate';

/** An element with a class and its content. */
export function viewPart(
  tag: 'div' | 'span' | 'button',
  className: string,
  ...content: (Node | string)[]
): HTMLElement {
  const element = document.createElement(tag);
  element.className = className;
  element.append(...content);
  return element;
}

/** The line above a view in a note. One that shows a file has a button that opens it. */
export function embedHead(icon: string, name: string, path: string | null, count = ''): HTMLElement {
  const { viewHead } = widgetClass;
  const counted = viewPart('span', `${viewHead}-count`, count);
  counted.hidden = count === '';
  const head = viewPart('div', viewHead, iconElement(icon), viewPart('span', `${viewHead}-name`, name), counted);
  if (path === null) return head;
  const open = viewPart('button', 'orvu-btn mod-sm mod-ghost', 'Open');
  open.title = `Open ${path}`;
  open.addEventListener('mousedown', (event) => {
    event.preventDefault();
    event.stopPropagation();
  });
  open.addEventListener('click', () => openNote(path));
  head.append(open);
  return head;
}
