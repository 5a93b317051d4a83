import { type ReadonlySignal, signal } from '@preact/signals';
import { tasksByPath } from './taskMap';
import type { TaskRecord } from './taskRecord';

export const taskHoldMs = 1200;

const held = signal<ReadonlyMap<string, TaskRecord>>(new Map());
/** Held for longer than the timer runs. */
const kept = new Set<string>();
let timer: ReturnType<typeof setTimeout> | undefined;

/** Tasks as they were before their status changed a moment ago. Lists place them by this, so no row jumps from under a finger. */
export const heldTasks: ReadonlySignal<ReadonlyMap<string, TaskRecord>> = held;

/**
 * Called before a change. Of several in a row, the state before the first is held until a while after the last. All rows go
 * at once: whoever ticks one after the other would else hit what has moved up.
 */
export function holdTaskRow(path: string): void {
  const task = tasksByPath.peek().get(path);
  if (!task) return;
  if (!held.peek().has(path)) held.value = new Map(held.peek()).set(path, task);
  clearTimeout(timer);
  timer = setTimeout(() => release((other) => !kept.has(other)), taskHoldMs);
}

/** Keeps the row where it is until the function that this answers is called, whatever changes in the meantime. */
export function keepTaskRow(path: string): () => void {
  holdTaskRow(path);
  kept.add(path);
  return () => {
    kept.delete(path);
    release((other) => other === path);
  };
}

function release(goes: (path: string) => boolean): void {
  const rest = new Map([...held.peek()].filter(([path]) => !goes(path)));
  if (rest.size < held.peek().size) held.value = rest;
}
