import { h, render } from 'preact';
import { folderNotePath } from '../bridge/paths';
import type { MountRequest } from '../bridge/records/page';
import { calendarViewIn, setCalendarAnchor } from '../calendar/calendarState';
import { currentEditorView } from '../editor/currentEditor';
import { returnToMail } from '../mail/list/mailPlace';
import { finishOpenField } from '../shared/controls/finishOpenField';
import { isoDatePattern } from '../shared/dates/days';
import { takeLostFocus } from '../shared/focus';
import { parseJson } from '../shared/parseJson';
import { randomId } from '../shared/randomId';
import { isPlainObject } from '../shared/recordRules';
import { ignoreSecondTap } from '../shared/secondTap';
import { queueCanvasFocus } from '../state/boardFocus';
import { isGone, suggestMove } from '../state/files/RenameDetector';
import { activeDocumentPath, activeLeaf, setSingleLeaf } from '../state/leaves';
import { followsMove } from '../state/navigate';
import { returnToVoice } from '../voice/pages/voicePlace';
import { closeOverlays } from './overlays';
import { requirePageElement } from './pageElement';
import { setEditable } from './saveMembers';
import { returnToScrollPlace } from './scrollPlace';
import { isSurface, type Surface, SurfaceRenderer, surfaceTable } from './surfaces';

/** What is mounted, as the host named it. */
let shownSurface: Surface | null = null;

/**
 * Shows something in the one place there is. What was shown before saves itself and goes first, unless it is the same file
 * under its new name: whoever reads or writes there goes on.
 */
export function mount(request: MountRequest): void {
  const { path, surface, editable, anchor, view } = request;
  if (!isSurface(surface)) throw new Error(`orvuContent.mount: no ${surface} surface`);
  const initialView = readView(view, path);
  const namesPlace = Boolean(anchor) || (initialView !== null && !currentEditorView()?.hasFocus);
  if (surface === shownSurface && !namesPlace && isMovedHere(path, surface)) {
    setEditable(editable);
    return;
  }
  shownSurface = surface;
  ignoreSecondTap();
  const root = requirePageElement('surface');
  finishOpenField();
  setSingleLeaf(null);
  closeOverlays();
  render(null, root);

  const { leafKind, title } = surfaceTable[surface];
  const leafId = randomId();
  setSingleLeaf({
    id: leafId,
    kind: leafKind,
    target: leftView(surface, leafId, initialView) ?? path,
    title: title(path),
    dirty: false,
    history: [path],
    historyIndex: 0,
    mode: editable ? 'live' : 'read',
  });
  if (surface === 'canvas' && anchor) queueCanvasFocus(path, anchor);
  if (surface === 'calendar' && anchor && isoDatePattern.test(anchor)) setCalendarAnchor(anchor);
  render(h(SurfaceRenderer, { leafId, surface, initialView }), root);
  returnToScrollPlace(root, initialView);
  // Whoever moves by keys, or listens to the page, goes on where the new screen begins.
  root.tabIndex = -1;
  takeLostFocus(root);
  if (document.activeElement !== root) root.removeAttribute('tabindex');
  else root.addEventListener('blur', dropTabIndex, { once: true });
}

/** Null for what can't be read, and for a view that was left of something else than the host names now. */
function readView(view: MountRequest['view'], path: string): unknown {
  const state = parseJson(view ?? '');
  return isPlainObject(state) && (state.mounted ?? path) !== path ? null : state;
}

/** Puts an area where it was left. Answers the view that a calendar or mail had; null where it opens anew. */
function leftView(surface: Surface, leafId: string, state: unknown): string | null {
  if (surface === 'mail') return returnToMail(leafId, state);
  if (surface === 'voice') returnToVoice(state);
  return surface === 'calendar' ? calendarViewIn(state) : null;
}

/** Whether the open file goes on under this path: where it was moved, also when the host hasn't told of that yet. */
function isMovedHere(path: string, surface: Surface): boolean {
  const { kind, target } = activeLeaf.peek() ?? {};
  const shown = activeDocumentPath.peek();
  if (target && target !== path && shown !== null && isGone(target)) {
    suggestMove(shown, (kind === 'folder' && folderNotePath(path)) || path);
  }
  return followsMove(surfaceTable[surface].leafKind, path);
}

/** One function, so that screens mounted one after the other add it once. */
function dropTabIndex({ currentTarget }: Event): void {
  if (currentTarget instanceof Element) currentTarget.removeAttribute('tabindex');
}
