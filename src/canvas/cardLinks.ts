import { canvasPattern } from '../bridge/fileKind';
import type { CanvasNodeRecord } from '../bridge/records/boards';
import { shortcutPlatform } from '../shared/shortcuts/shortcutKeys';
import { decodeLinkPath, splitAnchor } from '../shared/text/linkText';
import { openAppLink } from '../state/appLinks';
import { queueCanvasFocus } from '../state/boardFocus';
import type { LinkNavigation } from '../state/followNoteLink';
import { activeNotePath } from '../state/leaves';
import { openFile } from '../state/navigate';
import { expectNote } from '../state/noteArrival';
import { openUrl } from '../state/openUrl';
import { cardFile } from './cards/cardFile';

type LinkMods = LinkNavigation['mods'];

const noteAddress = 'orvu://note/';
const appAddress = /^orvu:\/\/(voice|mail)\//;
const webAddress = /^https?:\/\//i;

/** The keys held during a click; `mod` is the platform's key for shortcuts. */
export function linkClickMods({ metaKey, ctrlKey, altKey, shiftKey }: MouseEvent): LinkMods {
  return { mod: shortcutPlatform() === 'meta' ? metaKey : ctrlKey, alt: altKey, shift: shiftKey };
}

/** Opens a file at the card or heading that `anchor` names. The phone has one pane, whichever keys are held. */
export function openNoteLinkWithMods(path: string, anchor: string | null, _mods?: LinkMods): void {
  if (anchor && canvasPattern.test(path)) queueCanvasFocus(path, anchor);
  else if (anchor) expectNote({ path, anchor });
  openFile(path);
}

/** Opens what a file card shows. */
export function openFileCard(card: CanvasNodeRecord): void {
  const [file, subpath] = [cardFile(card), card.subpath];
  if (file === '') return;
  openNoteLinkWithMods(file, (typeof subpath === 'string' && subpath.replace(/^#/, '')) || null);
}

/** False for an address that is not the board's to follow. */
function followAddress(address: string, mods: LinkMods): boolean {
  if (address.startsWith(noteAddress)) {
    const { target, anchor } = splitAnchor(address.slice(noteAddress.length));
    openNoteLinkWithMods(decodeLinkPath(target), anchor && decodeLinkPath(anchor), mods);
  } else if (appAddress.test(address)) openAppLink(address, activeNotePath.peek() ?? '');
  else if (webAddress.test(address)) openUrl(address, mods.mod);
  else return false;
  return true;
}

/** Follows a link that was clicked in the HTML of a card. */
export function onCardLinkClick(event: MouseEvent): void {
  const link = event.target instanceof Element ? event.target.closest('a[href]') : null;
  if (!followAddress(link?.getAttribute('href') ?? '', linkClickMods(event))) return;
  event.preventDefault();
  event.stopPropagation();
}
