import { effect, untracked } from '@preact/signals';
import { useLayoutEffect, useState } from 'preact/hooks';
import { canvasFocusRevision, takeCanvasFocus } from '../../state/boardFocus';
import { zoomToFit } from '../commands/zoom';
import { contentBounds } from '../scene/boardScene';
import type { BoardSession } from '../session';
import { focusCanvasNode } from './focusCanvasNode';

function fitFirst(session: BoardSession, cardId: string | null): void {
  if (cardId !== null && focusCanvasNode(session, cardId, false)) return;
  const isEmpty = contentBounds(session.store.doc.peek()) === null;
  if (isEmpty || !session.camera.restored) zoomToFit(session, false);
}

/**
 * Points the camera once the board is loaded and has a size: at the card that was asked for, else where it was left, else
 * at everything. Cards that are asked for later are flown to. True once the camera stands.
 */
export function useFirstFit(session: BoardSession, anchor: string | null): boolean {
  const [fitted, setFitted] = useState<BoardSession | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the first anchor counts
  useLayoutEffect(() => {
    let isFirst = true;
    return effect(() => {
      canvasFocusRevision.value;
      const { width, height } = session.camera.size.value;
      if (session.store.status.value.kind !== 'ready' || width === 0 || height === 0) return;
      untracked(() => {
        const queued = session.mode.value === 'embed' ? null : takeCanvasFocus(session.path);
        if (isFirst) fitFirst(session, queued ?? anchor);
        else if (queued !== null) focusCanvasNode(session, queued, true);
        isFirst = false;
        setFitted(session);
      });
    });
  }, [session]);
  return fitted === session;
}
