import { useLayoutEffect, useMemo, useRef } from 'preact/hooks';
import { useOpenedPath } from '../../state/files/useOpenedPath';
import { type BoardMode, type BoardSession, createBoardSession } from '../session';
import { acquireCanvasStore, releaseCanvasStore } from '../store/canvasStores';

/** Fields write what was typed when they lose the focus, and one that is removed is never told. */
function endSession({ root, store }: BoardSession): void {
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && root?.contains(focused)) focused.blur();
  releaseCanvasStore(store);
}

/**
 * One session for each pair of path and leaf. It holds the path's store for as long as it is used, and goes on when the
 * board is moved.
 */
export function useBoardSession(path: string, leafId: string | null, mode: BoardMode): BoardSession {
  const last = useRef<BoardSession | undefined>(undefined);
  const openedPath = useOpenedPath(path, last.current?.path);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the board writes a later mode into the session
  const session = useMemo(
    () => createBoardSession({ leafId, store: acquireCanvasStore(path), mode }),
    [openedPath, leafId],
  );
  last.current = session;
  useLayoutEffect(() => () => endSession(session), [session]);
  return session;
}
