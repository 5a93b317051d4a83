import { CanvasStore } from './CanvasStore';

/** With the number of views. Found by the path that the store has now. */
const canvasStores = new Map<CanvasStore, number>();

/** The store that all views of a board share. Give it back with `releaseCanvasStore`. */
export function acquireCanvasStore(path: string): CanvasStore {
  const store = lookupCanvasStore(path) ?? new CanvasStore(path);
  canvasStores.set(store, (canvasStores.get(store) ?? 0) + 1);
  return store;
}

/** The last release saves the board and ends the store. */
export function releaseCanvasStore(store: CanvasStore): void {
  const views = canvasStores.get(store) ?? 0;
  if (views > 1) canvasStores.set(store, views - 1);
  else if (canvasStores.delete(store)) store.dispose();
}

/** The store of a board that is open, without holding on to it. */
export function lookupCanvasStore(path: string): CanvasStore | null {
  return [...canvasStores.keys()].find((store) => store.path === path) ?? null;
}
