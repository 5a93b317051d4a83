import { type ReadonlySignal, signal } from '@preact/signals';
import { tasksByPath } from './taskMap';
import type { TaskRecord } from './taskRecord';

export const taskHoldMs = 1200;

const held = signal<ReadonlyMap<string, TaskRecord>>(new Map());
const heldTaskTimers = new Map<string, ReturnType<typeof setTimeout>>();

/** Tasks as they were before their status changed a moment ago. Lists place them by this, so no row jumps from under a finger. */
export const heldTasks: ReadonlySignal<ReadonlyMap<string, TaskRecord>> = held;

/** Called before a change. Of several in a row, the state before the first is held until a while after the last. */
export function holdTaskRow(path: string): void {
  const task = tasksByPath.peek().get(path);
  if (!task) return;
  if (!held.peek().has(path)) held.value = new Map(held.peek()).set(path, task);
  clearTimeout(heldTaskTimers.get(path));
  heldTaskTimers.set(
    path,
    setTimeout(() => release(path), taskHoldMs),
  );
}

/** Keeps the row where it is until the function that this answers is called, whatever changes in the meantime. */
export function keepTaskRow(path: string): () => void {
  holdTaskRow(path);
  clearTimeout(heldTaskTimers.get(path));
  return () => release(path);
}

function release(path: string): void {
  heldTaskTimers.delete(path);
  const rest = new Map(held.peek());
  if (rest.delete(path)) held.value = rest;
}
