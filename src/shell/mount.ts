import { h, render } from 'preact';
import type { MountRequest } from '../bridge/records/page';
import { calendarViewIn, setCalendarAnchor } from '../calendar/calendarState';
import { isoDatePattern } from '../shared/dates/days';
import { parseJson } from '../shared/parseJson';
import { randomId } from '../shared/randomId';
import { takeLostFocus } from '../shared/takeLostFocus';
import { queueCanvasFocus } from '../state/boardFocus';
import { setSingleLeaf } from '../state/leaves';
import { finishOpenField } from './finishOpenField';
import { closeOverlays } from './overlays';
import { requirePageElement } from './pageElement';
import { isSurface, SurfaceRenderer, surfaceTable } from './surfaces';

/** Shows something in the one place there is. What was shown before saves itself and goes first. */
export function mount({ path, surface, editable, anchor, view }: MountRequest): void {
  if (!isSurface(surface)) throw new Error(`orvuContent.mount: no ${surface} surface`);
  const root = requirePageElement('surface');
  finishOpenField();
  setSingleLeaf(null);
  closeOverlays();
  render(null, root);

  const { leafKind, title } = surfaceTable[surface];
  const leafId = randomId();
  // A view that can't be read is no view: the note opens at its top.
  const initialView = parseJson(view ?? '');
  setSingleLeaf({
    id: leafId,
    kind: leafKind,
    target: (surface === 'calendar' && calendarViewIn(initialView)) || path,
    title: title(path),
    dirty: false,
    history: [path],
    historyIndex: 0,
    mode: editable ? 'live' : 'read',
  });
  if (surface === 'canvas' && anchor) queueCanvasFocus(path, anchor);
  if (surface === 'calendar' && anchor && isoDatePattern.test(anchor)) setCalendarAnchor(anchor);
  render(h(SurfaceRenderer, { leafId, surface, initialView }), root);
  // Whoever moves by keys, or listens to the page, goes on where the new screen begins.
  root.tabIndex = -1;
  takeLostFocus(root);
  if (document.activeElement !== root) root.removeAttribute('tabindex');
  else root.addEventListener('blur', dropTabIndex, { once: true });
}

/** One function, so that screens mounted one after the other add it once. */
function dropTabIndex({ currentTarget }: Event): void {
  if (currentTarget instanceof Element) currentTarget.removeAttribute('tabindex');
}
