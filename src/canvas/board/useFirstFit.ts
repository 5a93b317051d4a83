import { effect, untracked } from '@preact/signals';
import { useLayoutEffect, useState } from 'preact/hooks';
import { canvasFocusRevision, takeCanvasFocus } from '../../state/boardFocus';
import { visibleRect } from '../camera';
import { showBoard } from '../commands/zoom';
import { centreOf } from '../geometry/rects';
import { contentBounds } from '../scene/boardScene';
import type { BoardSession } from '../session';
import { focusCanvasNode } from './focusCanvasNode';

/** Answers whether the board was opened as `showBoard` does. */
function fitFirst(session: BoardSession, cardId: string | null): boolean {
  if (cardId !== null && focusCanvasNode(session, cardId, false)) return false;
  const isEmpty = contentBounds(session.store.doc.peek()) === null;
  const isOpened = isEmpty || !session.camera.restored;
  if (isOpened) showBoard(session);
  return isOpened;
}

/** Has the board follow a phone that is turned. The on-screen keyboard changes only the height, which calls for nothing. */
function followTurns(session: BoardSession, isOpened: boolean): () => void {
  const { camera, editing } = session;
  let size = camera.size.peek();
  let opened = isOpened ? camera.view.peek() : null;
  return camera.size.subscribe((now) => {
    const before = size;
    size = now;
    // While a card is written in, the view follows the caret.
    if (now.width === before.width || editing.peek() !== null) return;
    if (camera.view.peek() === opened) {
      showBoard(session);
      opened = camera.view.peek();
    } else {
      camera.centreOn(centreOf(visibleRect(camera.view.peek(), before)));
    }
  });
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
