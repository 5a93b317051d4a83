import type { MailListPage } from '../../../src/bridge/records/mail';
import { isFiniteNumber, isText } from '../../../src/shared/recordRules';

interface Dated {
  readonly key: string;
  readonly date: number;
}

/** Items by key, and newest first. A page costs what lies between its first and its last row, however many follow. */
export class Timeline<Item extends Dated> {
  private readonly byKey = new Map<string, Item>();
  private readonly items: Item[] = [];
  private isSorted = true;

  get(key: string): Item | undefined {
    return this.byKey.get(key);
  }

  /** Adds an item, or tells that its date changed. */
  put(item: Item): void {
    if (!this.byKey.has(item.key)) this.items.push(item);
    this.byKey.set(item.key, item);
    this.isSorted = false;
  }

  all(): readonly Item[] {
    if (!this.isSorted) this.items.sort(newestFirst);
    this.isSorted = true;
    return this.items;
  }

  /** The cursor names the last row that was given, so rows that come or go meanwhile shift nothing. */
  page<Row>(
    wanted: (item: Item) => boolean,
    cursor: unknown,
    limit: number,
    rowOf: (item: Item) => Row,
  ): MailListPage<Row> {
    const items = this.all();
    const taken: Item[] = [];
    for (let index = indexAfter(items, cursor); index < items.length; index++) {
      const item = items[index];
      if (!item || !wanted(item)) continue;
      const last = taken.length >= limit && taken.at(-1);
      if (last) return { rows: taken.map(rowOf), next: [last.date, last.key] };
      taken.push(item);
    }
    return { rows: taken.map(rowOf), next: null };
  }
}

function newestFirst(a: Dated, b: Dated): number {
  return b.date - a.date || Number(a.key < b.key) - Number(a.key > b.key);
}

function indexAfter(items: readonly Dated[], cursor: unknown): number {
  const [date, key] = Array.isArray(cursor) ? cursor : [];
  if (!isFiniteNumber(date) || !isText(key)) return 0;
  let low = 0;
  for (let high = items.length; low < high; ) {
    const middle = (low + high) >> 1;
    const item = items[middle];
    if (item && newestFirst(item, { date, key }) <= 0) low = middle + 1;
    else high = middle;
  }
  return low;
}
