import type { BaseColumn, BaseRow } from '../../../src/bridge/records/bases';
import { isEmpty, numbersIn, textOf } from './cellValues';

/** A view's rows as the source of a chart: the first column names the points, every column of numbers is a series. */
export function chartSpec(type: string, columns: readonly BaseColumn[], rows: readonly BaseRow[]): string {
  const holdsNumbers = (at: number) => {
    const filled = rows.map(({ cells }) => cells[at] ?? null).filter((cell) => !isEmpty(cell));
    return filled.length > 0 && numbersIn(filled).every((number) => number !== null);
  };
  const fields = new Map<string, number>();
  columns.forEach(({ id, display_name }, at) => {
    const name = display_name.trim();
    if (at === 0 || holdsNumbers(at)) fields.set(name === '' || fields.has(name) ? id : name, at);
  });
  const [x, ...y] = fields.keys();
  const values = rows.map(({ cells }) => {
    return Object.fromEntries(Array.from(fields, ([name, at]) => [name, textOf(cells[at] ?? null)]));
  });
  return JSON.stringify({ type, x, y, source: { values } });
}
