import { effect, untracked } from '@preact/signals';
import { useLayoutEffect, useState } from 'preact/hooks';
import { sameJson } from '../../shared/mergeChanges';
import { canvasFocusRevision, takeCanvasFocus } from '../../state/boardFocus';
import { selectNodes } from '../commands/editBoard';
import { fitMargin, showBoard } from '../commands/zoom';
import { placedNode, placedNodes } from '../document/readCanvas';
import { type Rect, rectContains, rectOf, type Size, unionRect } from '../geometry/rects';
import { contentBounds } from '../scene/boardScene';
import type { BoardSession } from '../session';

/** What to show of a card: itself, with the first group that holds it. Null for a card that is not on the board. */
function focusRectOf({ store }: BoardSession, id: string): Rect | null {
  const doc = store.doc.peek();
  const card = placedNode(doc, id);
  if (!card) return null;
  const group = placedNodes(doc).find((other) => other.type === 'group' && other !== card && rectContains(other, card));
  return group ? unionRect(group, card) : rectOf(card);
}

/** Brings a card into view and, except in an embed, selects it. False when there is no such card. */
function focusCanvasNode(session: BoardSession, id: string, animate: boolean): boolean {
  const rect = focusRectOf(session, id);
  if (!rect) return false;
  if (session.mode.peek() !== 'embed') selectNodes(session, [id]);
  session.camera.fit(rect, fitMargin, animate);
  return true;
}

/** What a camera shows depends on the size of the board's element. */
interface Sight {
  readonly size: Size;
  /** Whether the board stands as `showBoard` does it. */
  readonly isOpened: boolean;
}

/** How the boards that this page has shown were left, by path. */
const left = new Map<string, Sight>();

function fitFirst(session: BoardSession, cardId: string | null): Sight {
  const { camera, path, store } = session;
  const size = camera.size.peek();
  if (cardId !== null && focusCanvasNode(session, cardId, false)) return { size, isOpened: false };
  const isEmpty = contentBounds(store.doc.peek()) === null;
  if (camera.restored && !isEmpty) return left.get(path) ?? { size, isOpened: false };
  showBoard(session);
  return { size, isOpened: true };
}

/** Has the board follow a phone that is turned, also while another screen was shown. */
function followTurns(session: BoardSession, first: Sight): () => void {
  const { camera, editing, path } = session;
  let { size } = first;
  let opened = first.isOpened ? camera.view.peek() : null;
  const isAsOpened = () => sameJson(camera.view.peek(), opened);
  const stop = camera.size.subscribe((now) => {
    const before = size;
    size = now;
    // While a card is written in, the view follows the caret.
    if (now.width === before.width || editing.peek() !== null) return;
    if (isAsOpened()) {
      showBoard(session);
      opened = camera.view.peek();
    } else {
      camera.set(camera.turned(camera.view.peek(), before));
    }
  });
  return () => {
    stop();
    if (session.mode.peek() !== 'embed') left.set(path, { size, isOpened: isAsOpened() });
  };
}

/**
 * Points the camera once the board is loaded and has a size: at the card that was asked for, else where it was left, else
 * at the board as `showBoard` does. Cards that are asked for later are flown to. When the phone is turned, a board that
 * nobody has moved is opened anew; of any other, the middle stays in the middle. True once the camera stands.
 */
export function useFirstFit(session: BoardSession, anchor: string | null): boolean {
  const [fitted, setFitted] = useState<BoardSession | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the first anchor counts
  useLayoutEffect(() => {
    let stopFollowing: (() => void) | null = null;
    const stop = effect(() => {
      canvasFocusRevision.value;
      const { width, height } = session.camera.size.value;
      if (session.store.status.value.kind !== 'ready' || width === 0 || height === 0) return;
      untracked(() => {
        const queued = session.mode.value === 'embed' ? null : takeCanvasFocus(session.path);
        if (!stopFollowing) stopFollowing = followTurns(session, fitFirst(session, queued ?? anchor));
        else if (queued !== null) focusCanvasNode(session, queued, true);
        setFitted(session);
      });
    });
    return () => {
      stop();
      stopFollowing?.();
    };
  }, [session]);
  return fitted === session;
}
