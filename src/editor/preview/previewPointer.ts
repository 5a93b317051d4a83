import type { Extension } from '@codemirror/state';
import { type DecorationSet, EditorView, keymap } from '@codemirror/view';
import { heldKeys } from '../../shared/keyboard';
import { openMenu } from '../../shared/menu/menuState';
import { linkAnchor, linkOfAddress, stripFragment } from '../../shared/text/linkText';
import { isAbsoluteUrl, linkedAddress } from '../../shared/text/webAddress';
import { openAppLink } from '../../state/appLinks';
import type { LinkNavigation } from '../../state/followNoteLink';
import { openTarget } from '../../state/navigate';
import { parseNestedCalloutHeader } from '../dialect/calloutHeader';
import { knownCalloutKinds } from '../dialect/calloutKinds';
import { setCalloutType } from '../format/blockTypes';
import { snapOutOfAtomicRange } from '../text/lineRanges';
import { addressAt, appLinkAt, tagAt, wikilinkAt } from './linkAt';
import type { PreviewOptions } from './livePreview';
import { showPlaceInNote } from './placeInNote';

const primaryButton = 0;

/** Follows a link, or takes the caret out of a hidden mark. True when the press has done its work. */
export function pressText(view: EditorView, event: MouseEvent, atoms: DecorationSet, options: PreviewOptions): boolean {
  const position = view.posAtCoords({ x: event.clientX, y: event.clientY }, false);
  if (isOverText(view, position, event.clientX) && followLink(view, position, howPressed(event), options)) return true;
  const place = event.button === primaryButton ? snapOutOfAtomicRange(atoms, position) : position;
  if (place === position) return false;
  view.dispatch({ selection: { anchor: place }, userEvent: 'select' });
  view.focus();
  return true;
}

function howPressed(event: MouseEvent): Following {
  const notesOnly = event.button !== primaryButton;
  return { mods: notesOnly ? { mod: true, alt: false, shift: false } : heldKeys(event), notesOnly };
}

/** Beside the text of a line, the nearest position may lie in a link, too: a press there is for the caret. */
function isOverText(view: EditorView, position: number, x: number): boolean {
  const tolerance = 4;
  return [position - 1, position].some((letter) => {
    const rect = letter < 0 ? null : view.coordsForChar(letter);
    return rect !== null && x >= rect.left - tolerance && x <= rect.right + tolerance;
  });
}

/** How a link is followed: `mods.mod` also opens what a plain press leaves to the caret. */
interface Following {
  readonly mods: LinkNavigation['mods'];
  /** The middle button opens notes only. */
  readonly notesOnly?: boolean;
}

function followLink(
  view: EditorView,
  position: number,
  { mods, notesOnly }: Following,
  options: PreviewOptions,
): boolean {
  const { state } = view;
  const go = (target: string, create: boolean, external = false) => {
    if (!external && stripFragment(target) === '') showPlaceInNote(view, linkAnchor(target));
    else options.onNavigate(target, { create, external, mods });
    return true;
  };
  const link = wikilinkAt(state, position, options);
  if (link) return go(link.target, link.create);
  if (notesOnly) return false;
  // Whoever is writing sets the caret with a press on a tag.
  const tag = view.hasFocus && !mods.mod ? null : tagAt(state, position);
  if (tag) {
    openTarget('search', `tag:${tag}`);
    return true;
  }
  const appLink = appLinkAt(state, position);
  if (appLink !== null && openAppLink(appLink, options.path)) return true;
  // Where a note can be written on, a plain press on a Markdown link places the caret.
  const address = state.readOnly || mods.mod ? addressAt(state, position) : null;
  if (address === null) return false;
  if (isAbsoluteUrl(address)) return go(linkedAddress(address), false, true);
  const target = linkOfAddress(address);
  return go(target, options.resolve(target) === null);
}

/** Opens links without a finger or a mouse: by Enter on one or, with Mod, at the caret in one, and as screen readers do. */
export function linksByKey(options: PreviewOptions): Extension {
  const follow = (view: EditorView, target: EventTarget | null, mods: LinkNavigation['mods']) => {
    const link = target instanceof Element && target.closest('.cm-line [role="link"]');
    return link !== false && link !== null && followLink(view, view.posAtDOM(link, 0), { mods }, options);
  };
  const none = { mod: false, alt: false, shift: false };
  return [
    EditorView.domEventHandlers({
      keydown: ({ key, target }, view) => key === 'Enter' && target !== view.contentDOM && follow(view, target, none),
      click: ({ detail, target }, view) => detail === 0 && follow(view, target, { ...none, mod: true }),
    }),
    keymap.of([
      {
        key: 'Mod-Enter',
        run: (view) => followLink(view, view.state.selection.main.head, { mods: { ...none, mod: true } }, options),
      },
    ]),
  ];
}

/** Opens the menu that changes a callout's kind, for a press on its header. */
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
