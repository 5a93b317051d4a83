import { useLayoutEffect, useMemo } from 'preact/hooks';
import { type BoardMode, type BoardSession, createBoardSession } from '../session';
import { acquireCanvasStore, releaseCanvasStore } from '../store/canvasStores';

/** Fields write what was typed when they lose the focus, and one that is removed is never told. */
function endSession({ root, store }: BoardSession): void {
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && root?.contains(focused)) focused.blur();
  releaseCanvasStore(store);
}

/** One session for each pair of path and leaf. It holds the path's store for as long as it is used. */
export function useBoardSession(path: string, leafId: string | null, mode: BoardMode): BoardSession {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the board writes a later mode into the session
  const session = useMemo(
    () => createBoardSession({ path, leafId, store: acquireCanvasStore(path), mode }),
    [path, leafId],
  );
  useLayoutEffect(() => () => endSession(session), [session]);
  return session;
}
