/** The texts of a chart's data table. Each row begins with its label. */
export interface ChartTable {
  readonly columns: readonly string[];
  readonly rows: readonly (readonly string[])[];
}

function textsOf(row: HTMLTableRowElement | undefined): readonly string[] {
  return Array.from(row?.cells ?? [], (cell) => cell.textContent);
}

/** The numbers of the table in a chart; empty without one. */
export function readTable(chart: Element): ChartTable {
  const table = chart.querySelector<HTMLTableElement>('.orvu-chart-data table');
  return { columns: textsOf(table?.tHead?.rows[0]), rows: Array.from(table?.tBodies[0]?.rows ?? [], textsOf) };
}

/** The slices of a pie are numbered as series, but share one column. */
function seriesColumn(row: readonly string[], series: number): number {
  return series < row.length ? series : 1;
}

/** What the table says of a mark, as in "May — Rain 61". Empty when it has no row for it. */
export function describe({ columns, rows }: ChartTable, mark: Element): string {
  const numberIn = (attribute: string) => Number.parseInt(mark.getAttribute(attribute) ?? '', 10);
  const row = rows[numberIn('data-i')];
  if (!row) return '';
  const column = seriesColumn(row, numberIn('data-series'));
  const name = columns[column];
  return `${row[0] ?? ''} — ${name ? `${name} ` : ''}${row[column] ?? ''}`;
}
