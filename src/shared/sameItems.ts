import { computed, type ReadonlySignal } from '@preact/signals';

/** Whether two lists hold the very same items in the same order. */
export function sameItems<T>(a: readonly T[], b: readonly T[]): boolean {
  return a === b || (a.length === b.length && a.every((item, index) => item === b[index]));
}

/** The old list when the new one says the same, since whatever draws or caches lists compares them by identity. */
export function keepSameList<T>(old: readonly T[], fresh: readonly T[]): readonly T[] {
  return sameItems(old, fresh) ? old : fresh;
}

/** A derived list that stays the same object while its items do, so that nothing behind it is worked out again. */
export function stableList<T>(compute: () => readonly T[]): ReadonlySignal<readonly T[]> {
  let last: readonly T[] = [];
  return computed(() => {
    last = keepSameList(last, compute());
    return last;
  });
}
