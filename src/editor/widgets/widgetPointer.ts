import { type Extension, Prec } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { heldKeys } from '../../shared/keyboard';
import { decodedLink, linkAnchor, linkOfAddress } from '../../shared/text/linkText';
import { isAbsoluteUrl } from '../../shared/text/webAddress';
import { openAppLink } from '../../state/appLinks';
import type { PreviewOptions } from '../preview/livePreview';
import { showPlaceInNote } from '../preview/placeInNote';
import { widgetClass } from '../preview/previewClasses';
import { showSource } from './showSource';
import { toggleTaskMark } from './TaskCheckboxWidget';
import { tapBelow } from './tapBelow';

const noteAddress = 'orvu://note/';

/** Opens what a link in a widget leads to. False for one that leads nowhere, or to a place in the same drawing. */
function followLink(link: HTMLAnchorElement, event: MouseEvent, view: EditorView, options: PreviewOptions): boolean {
  const { path, onNavigate } = options;
  const mods = heldKeys(event);
  const go = (target: string, { create = false, external = false } = {}) => {
    onNavigate(target, { create, external, mods });
    return true;
  };
  const address = link.getAttribute('href') ?? '';
  const { target = '' } = link.dataset;
  if (link.classList.contains('orvu-unresolved')) return go(target || link.textContent, { create: true });
  if (address === '' && target.startsWith('#')) {
    showPlaceInNote(view, linkAnchor(target));
    return true;
  }
  if (address.startsWith(noteAddress)) return go(decodedLink(address.slice(noteAddress.length)));
  if (address.startsWith('orvu://')) return openAppLink(address, path);
  if (isAbsoluteUrl(address)) return go(address, { external: true });
  return address !== '' && !address.startsWith('#') && go(linkOfAddress(address));
}

/** Has presses on widgets do what they are drawn for: links open, boxes are ticked, tables and components show their source. */
export function widgetPointer(options: PreviewOptions): Extension {
  /** A press has followed the link already when its click comes. Keys and screen readers only click. */
  let pressed: Element | null = null;
  let isTouch = false;

  const click = (event: MouseEvent, view: EditorView) => {
    const link = linkAt(event);
    if (!link) return false;
    if (link !== pressed && event.button < 2) followLink(link, event, view, options);
    pressed = null;
    event.preventDefault();
    return true;
  };

  const handlers = EditorView.domEventHandlers({
    pointerdown({ pointerType }) {
      isTouch = pointerType === 'touch';
    },
    mousedown(event, view) {
      const { target, button } = event;
      if (!(target instanceof Element) || button > 1) return false;
      const rowPath = target.closest<HTMLElement>('tr[data-path]')?.dataset.path;
      if (rowPath) {
        options.onNavigate(rowPath, { create: false, external: false, mods: heldKeys(event) });
        return true;
      }
      const link = linkAt(event);
      pressed = link;
      const isHandled = link
        ? followLink(link, event, view, options)
        : button === 0 && (press(target, event, view, isTouch) || (isTouch && tapBelow(view, event)));
      if (isHandled) event.preventDefault();
      return isHandled;
    },
    click,
    auxclick: click,
  });
  // The preview reads a press by its place in the text, and a widget covers much of that.
  return Prec.high(handlers);
}

function press(target: Element, event: MouseEvent, view: EditorView, isTouch: boolean): boolean {
  const box = target.closest(`input.${widgetClass.task}`);
  if (box) return toggleTaskMark(view, view.posAtDOM(box));
  const drawn = target.closest(`.${widgetClass.table}, .${widgetClass.component}`);
  if (drawn) return showSource(view, drawn, event);
  // An upgraded chart would take the focus, and no caret would be set.
  const chart = target.closest(`.${widgetClass.chart} > [data-orvu-ready]`);
  if (chart && !target.closest('details, li')) return showSource(view, chart, event);
  const picture = target.closest(`.${widgetClass.img}`);
  if (!picture) return false;
  if (view.hasFocus) return showSource(view, picture, event);
  // A finger sets no caret there. Whoever only reads would get the keyboard, and be led back to where they wrote last.
  if (isTouch && document.activeElement instanceof HTMLElement) document.activeElement.blur();
  return isTouch;
}

function linkAt({ target }: Event): HTMLAnchorElement | null {
  return target instanceof Element ? target.closest('a') : null;
}
