/** A map with room for `limit` entries: one more drops the one put in first, however often that was asked for. */
export class BoundedCache<Key, Value> extends Map<Key, Value> {
  constructor(private readonly limit: number) {
    super();
  }

  override set(key: Key, value: Value): this {
    const [first] = this.keys();
    if (first !== undefined && this.size >= this.limit && !this.has(key)) this.delete(first);
    return super.set(key, value);
  }
}
