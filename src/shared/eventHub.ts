/** Listeners for one kind of news, called in the order in which they came. */
export class EventHub<T = void> {
  readonly #listeners = new Set<(value: T) => void>();

  /** Adds a listener, once however often it is given. Answers the function that removes it. */
  on(listener: (value: T) => void): () => void {
    this.#listeners.add(listener);
    return () => {
      this.#listeners.delete(listener);
    };
  }

  /** A listener that throws ends the delivery: whoever sent the value gets the error. */
  deliver(value: T): void {
    for (const listener of this.#present()) listener(value);
  }

  /** Every listener gets the value, whatever another one does. */
  deliverToAll(value: T, onError: (error: unknown) => void): void {
    for (const listener of this.#present()) {
      try {
        listener(value);
      } catch (error) {
        onError(error);
      }
    }
  }

  /** Listeners that come during a delivery wait for the next one; those that go are not called any more. */
  *#present(): Generator<(value: T) => void> {
    for (const listener of [...this.#listeners]) {
      if (this.#listeners.has(listener)) yield listener;
    }
  }
}
