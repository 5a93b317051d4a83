import type { DecorationSet, EditorView } from '@codemirror/view';
import { heldKeys } from '../../shared/heldKeys';
import { openMenu } from '../../shared/menu/menuState';
import { decodeLinkPath, linkAnchor, stripFragment } from '../../shared/text/linkText';
import { isAbsoluteUrl, linkedAddress } from '../../shared/text/webAddress';
import { openAppLink } from '../../state/appLinks';
import { parseNestedCalloutHeader } from '../dialect/calloutHeader';
import { knownCalloutKinds } from '../dialect/calloutKinds';
import { setCalloutType } from '../format/blockTypes';
import { snapOutOfAtomicRange } from '../text/lineRanges';
import { addressAt, appLinkAt, wikilinkAt } from './linkAt';
import type { PreviewOptions } from './livePreview';
import { showPlaceInNote } from './placeInNote';

const primaryButton = 0;

/** Follows a link, or takes the caret out of a hidden mark. True when the press has done its work. */
export function pressText(view: EditorView, event: MouseEvent, atoms: DecorationSet, options: PreviewOptions): boolean {
  const position = view.posAtCoords({ x: event.clientX, y: event.clientY }, false);
  if (isOverText(view, position, event.clientX) && followLink(view, position, event, options)) return true;
  const place = event.button === primaryButton ? snapOutOfAtomicRange(atoms, position) : position;
  if (place === position) return false;
  view.dispatch({ selection: { anchor: place }, userEvent: 'select' });
  view.focus();
  return true;
}

/** Beside the text of a line, the nearest position may lie in a link, too: a press there is for the caret. */
function isOverText(view: EditorView, position: number, x: number): boolean {
  const tolerance = 4;
  return [position - 1, position].some((letter) => {
    const rect = letter < 0 ? null : view.coordsForChar(letter);
    return rect !== null && x >= rect.left - tolerance && x <= rect.right + tolerance;
  });
}

function followLink(view: EditorView, position: number, event: MouseEvent, options: PreviewOptions): boolean {
  const { state } = view;
  const mods = event.button === primaryButton ? heldKeys(event) : { mod: true, alt: false, shift: false };
  const go = (target: string, create: boolean, external = false) => {
    if (!external && stripFragment(target) === '') showPlaceInNote(view, linkAnchor(target));
    else options.onNavigate(target, { create, external, mods });
    return true;
  };
  const link = wikilinkAt(state, position, options);
  if (link) return go(link.target, link.create);
  if (event.button !== primaryButton) return false;
  const appLink = appLinkAt(state, position);
  if (appLink !== null && openAppLink(appLink, options.path)) return true;
  // Where a note can be written on, a press on a Markdown link places the caret.
  const address = state.readOnly ? addressAt(state, position) : null;
  if (address === null) return false;
  if (isAbsoluteUrl(address)) return go(linkedAddress(address), false, true);
  const target = decodeLinkPath(address);
  return go(target, options.resolve(stripFragment(target)) === null);
}

/** On the header of a callout: the menu that changes its kind. */
export function openCalloutMenu(event: MouseEvent, view: EditorView): boolean {
  const header = event.target instanceof Element ? event.target.closest('.orvu-callout-head') : null;
  if (view.state.readOnly || !header) return false;
  const line = view.state.doc.lineAt(view.posAtDOM(header));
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
