import { batch, type ReadonlySignal, signal } from '@preact/signals';

const selected = signal<ReadonlySet<string>>(new Set());
const cursor = signal<string | null>(null);
const visibleTaskList = signal<readonly string[]>([]);

export const selectedTaskPaths: ReadonlySignal<ReadonlySet<string>> = selected;

/** The task that the keys act on, and where a range begins. */
export const taskCursor: ReadonlySignal<string | null> = cursor;

/** Called by the open screen whenever it draws. */
export function setVisibleTaskOrder(paths: readonly string[]): void {
  visibleTaskList.value = paths;
}

/** The tasks that the open screen shows, from the top. */
export function visibleTaskOrder(): readonly string[] {
  return visibleTaskList.value;
}

function select(paths: Iterable<string>, at: string | null): void {
  batch(() => {
    selected.value = new Set(paths);
    cursor.value = at;
  });
}

const cursorIndex = () => visibleTaskList.value.indexOf(cursor.peek() ?? '');

/** Selects a task alone. `extend` adds or removes it; `range` selects all from the cursor to it. */
export function selectTask(
  path: string,
  { extend = false, range = false }: { readonly extend?: boolean; readonly range?: boolean } = {},
): void {
  const ends = range ? [cursorIndex(), visibleTaskList.value.indexOf(path)] : [-1];
  if (!ends.includes(-1)) {
    select(visibleTaskList.value.slice(Math.min(...ends), Math.max(...ends) + 1), cursor.peek());
    return;
  }
  const paths = new Set(extend ? selected.peek() : []);
  if (!paths.delete(path)) paths.add(path);
  select(paths, path);
}

export function selectAllTasks(): void {
  select(visibleTaskList.value, cursor.peek() ?? visibleTaskList.value[0] ?? null);
}

export function clearTaskSelection(): void {
  if (selected.peek().size > 0) select([], null);
  else cursor.value = null;
}

/** Moves the cursor and answers its task; the first step lands on the first task. `extend` keeps what was selected. */
export function moveTaskCursor(step: number | 'first' | 'last', extend = false): string | null {
  const from = cursorIndex();
  const wanted = step === 'last' ? Number.POSITIVE_INFINITY : step === 'first' || from < 0 ? 0 : from + step;
  const target = visibleTaskList.value[Math.max(0, Math.min(wanted, visibleTaskList.value.length - 1))];
  if (target === undefined) return null;
  select(extend ? [...selected.peek(), cursor.peek() ?? target, target] : [target], target);
  return target;
}

/** Puts the cursor on a task without selecting it. */
export function setTaskCursor(path: string): void {
  select([], path);
}

/** Keeps selection and cursor on their tasks when files move. `pathAfter` gives null for one that is gone. */
export function carrySelection(pathAfter: (path: string) => string | null): void {
  const at = cursor.peek();
  if (at === null && selected.peek().size === 0) return;
  select(
    [...selected.peek()].flatMap((path) => pathAfter(path) ?? []),
    at === null ? null : pathAfter(at),
  );
}
