/** Promises for the next thing that happens under a name. */
export class EventWaiter<T> {
  private readonly waiting: { readonly name: string; readonly resolve: (value: T) => void }[] = [];

  next(name: string): Promise<T> {
    return new Promise((resolve) => this.waiting.push({ name, resolve }));
  }

  happened(name: string, value: T): void {
    const settled = this.waiting.filter((wait) => wait.name === name);
    for (const wait of settled) {
      this.waiting.splice(this.waiting.indexOf(wait), 1);
      wait.resolve(value);
    }
  }
}
