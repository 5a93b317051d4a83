import { CanvasStore } from './CanvasStore';

const canvasStores = new Map<string, { readonly store: CanvasStore; refs: number }>();

/** The store that all views of a board share. Give it back with `releaseCanvasStore`. */
export function acquireCanvasStore(path: string): CanvasStore {
  const entry = canvasStores.get(path) ?? { store: new CanvasStore(path), refs: 0 };
  entry.refs++;
  canvasStores.set(path, entry);
  return entry.store;
}

/** The last release saves the board and ends the store. */
export function releaseCanvasStore(store: CanvasStore): void {
  const entry = canvasStores.get(store.path);
  if (entry?.store !== store || --entry.refs > 0) return;
  canvasStores.delete(store.path);
  store.dispose();
}

/** The store of a board that is open, without holding on to it. */
export function lookupCanvasStore(path: string): CanvasStore | null {
  return canvasStores.get(path)?.store ?? null;
}
