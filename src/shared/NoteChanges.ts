/** Which notes changed at which value of a counter. Asking changes nothing, so each reader keeps what it has seen. */
export class NoteChanges {
  readonly #changedAt = new Map<string, number>();
  #allChangedAt = 0;

  /** Without paths, any note may have changed. */
  add(at: number, paths?: readonly string[]): void {
    if (!paths) {
      this.#changedAt.clear();
      this.#allChangedAt = at;
    }
    for (const path of paths ?? []) this.#changedAt.set(path, at);
  }

  /** The notes that changed after a value; null when any may have. */
  since(seen: number): ReadonlySet<string> | null {
    if (this.#allChangedAt > seen) return null;
    return new Set([...this.#changedAt].flatMap(([path, at]) => (at > seen ? path : [])));
  }
}
