/** A map with room for `limit` entries: one more drops the one put in first, however often that was asked for. */
export class BoundedCache<Key, Value> extends Map<Key, Value> {
  readonly limit: number;

  constructor(limit: number) {
    super();
    this.limit = limit;
  }

  override set(key: Key, value: Value): this {
    if (!this.has(key) && this.size >= this.limit) {
      for (const first of this.keys()) {
        this.delete(first);
        break;
      }
    }
    return super.set(key, value);
  }

  /** The value of a key, made now if it isn't there. What `make` throws isn't kept. */
  getOrMake(key: Key, make: () => Value): Value {
    const known = this.get(key);
    if (known !== undefined) return known;
    const made = make();
    this.set(key, made);
    return made;
  }
}
