/**
 * Keeps numbers in an array-backed heap where no entry has a lower priority than its parent, which
 * sits at index (i - 1) >> 1. Adding moves parents down until the new entry fits, and removal
 * refills the root from the end of the array.
 */
interface Entry {
  readonly value: number;
  readonly priority: number;
}

/** A binary heap of numbers. */
export class MinQueue {
  readonly #heap: Entry[] = [];

  push(value: number, priority: number): void {
    const heap = this.#heap;
    let at = heap.length;
    // At the root the index becomes -1, which holds nothing, so the loop ends there.
    for (let parent = heap[(at - 1) >> 1]; parent && parent.priority >= priority; parent = heap[(at - 1) >> 1]) {
      heap[at] = parent;
      at = (at - 1) >> 1;
    }
    heap[at] = { value, priority };
  }

  /** Takes out a value with the lowest priority. */
  pop(): number | undefined {
    const heap = this.#heap;
    const [first] = heap;
    const last = heap.pop();
    // A sole entry is both first and last and has already left the array, so it must not be put
    // back.
    if (!last || last === first) return first?.value;
    let at = 0;
    for (;;) {
      const [left, right] = [heap[2 * at + 1], heap[2 * at + 2]];
      const child = left && right && right.priority < left.priority ? right : left;
      if (!child || child.priority >= last.priority) break;
      heap[at] = child;
      at = 2 * at + (child === left ? 1 : 2);
    }
    heap[at] = last;
    return first?.value;
  }
}
