import type { BaseViewConfig } from '../../bridge/records/bases';
import type { MenuEntry } from '../../shared/menu/menuState';

type Summaries = BaseViewConfig['summaries'];

/** What the host can work out over a column. */
const summaryNames =
  'Average Min Max Sum Median Stddev Range Earliest Latest Checked Unchecked Empty Filled Unique'.split(' ');

/** The name of a column's summary, if it has one. */
export function summaryOf(summaries: Summaries, columnId: string): string | undefined {
  return summaries.find(([id]) => id === columnId)?.[1];
}

/** The choice of a column's summary. `onChange` is given the summaries of all columns. */
export function summaryMenu(summaries: Summaries, columnId: string, onChange: (next: Summaries) => void): MenuEntry[] {
  const current = summaryOf(summaries, columnId);
  const others = summaries.filter(([id]) => id !== columnId);
  return [
    { label: 'None', radio: true, checked: current === undefined, run: () => onChange(others) },
    'sep',
    ...summaryNames.map((name) => ({
      label: name,
      radio: true,
      checked: current === name,
      run: () => onChange([...others, [columnId, name]]),
    })),
  ];
}
