import { numberIn, numberReader } from './text/writtenNumbers';

/** The bits of a cell's flags. There are two kinds of error. */
export const cellFlag = { numeric: 1, formula: 2, error: 4 | 8 } as const;

type Rows<T> = readonly (readonly T[])[];

interface Worksheet {
  readonly cells: Rows<string>;
  readonly display: Rows<string>;
  readonly flags: Rows<number>;
}

/** The numbers in the cells of a worksheet that its host calls numbers; null for all others. */
export function worksheetNumbers({ cells, display, flags }: Worksheet): (row: number, col: number) => number | null {
  const flagsAt = (row: number, col: number) => flags[row]?.[col] ?? 0;
  const isTyped = (row: number, col: number) =>
    (flagsAt(row, col) & (cellFlag.numeric | cellFlag.formula)) === cellFlag.numeric;
  const read = numberReader(cells, isTyped);
  return (row, col) => {
    if (!(flagsAt(row, col) & cellFlag.numeric)) return null;
    const shown = display[row]?.[col] ?? '';
    // A result is shown as a plain number, whatever the column's others look like.
    const first = isTyped(row, col) ? read(cells[row]?.[col] ?? '', col) : numberIn(shown);
    return first ?? read(shown, col);
  };
}
