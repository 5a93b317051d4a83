import type { DecorationSet, EditorView } from '@codemirror/view';
import { openMenu } from '../../shared/menu/menuState';
import { openAppLink } from '../../state/appLinks';
import { parseNestedCalloutHeader } from '../dialect/calloutHeader';
import { knownCalloutKinds } from '../dialect/calloutKinds';
import { setCalloutType } from '../format/blockTypes';
import { snapOutOfAtomicRange } from './lineRanges';
import { appLinkAt, wikilinkAt } from './linkAt';
import type { PreviewOptions } from './livePreview';

const primaryButton = 0;

/** Follows a link, or takes the caret out of a hidden mark. True when the press has done its work. */
export function pressText(view: EditorView, event: MouseEvent, options: PreviewOptions, atoms: DecorationSet): boolean {
  const { state } = view;
  const position = view.posAtCoords({ x: event.clientX, y: event.clientY }, false);
  const link = wikilinkAt(state, position, options);
  if (link) {
    options.onNavigate(link.target, { create: link.create, external: false, mods: heldKeys(event) });
    return true;
  }
  if (event.button !== primaryButton) return false;
  const appLink = appLinkAt(state, position);
  if (appLink !== null && openAppLink(appLink, options.path)) return true;
  const place = snapOutOfAtomicRange(atoms, position);
  if (place === position) return false;
  view.dispatch({ selection: { anchor: place }, userEvent: 'select.pointer' });
  view.focus();
  return true;
}

function heldKeys({ button, metaKey, ctrlKey, altKey, shiftKey }: MouseEvent) {
  if (button !== primaryButton) return { mod: true, alt: false, shift: false };
  return { mod: metaKey || ctrlKey, alt: altKey, shift: shiftKey };
}

/** On the header of a callout: the menu that changes its kind. */
export function openCalloutMenu(event: MouseEvent, view: EditorView): boolean {
  const target = event.target instanceof Element ? event.target.closest('.orvu-callout-head') : null;
  if (view.state.readOnly || !target) return false;
  const line = view.state.doc.lineAt(view.posAtDOM(target));
  const callout = parseNestedCalloutHeader(line.text);
  if (!callout) return false;
  const items = knownCalloutKinds.map((kind) => ({
    label: kind.charAt(0).toUpperCase() + kind.slice(1),
    radio: true,
    checked: kind === callout.header.kind,
    run: () => void setCalloutType(view, kind, line.from),
  }));
  openMenu({ x: event.clientX, y: event.clientY }, [{ heading: 'Callout type' }, ...items]);
  return true;
}
