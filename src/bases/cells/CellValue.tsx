import type { BaseCell, EvaluatedView } from '../../bridge/records/bases';
import { ValueChip } from '../../shared/blocks/ValueChip';
import { chipHue } from '../../shared/text/textHues';
import { literalValue } from '../newNoteProperties';
import { cellText, isEmptyCell, isListCell, linkValueOf } from './cellText';
import { RowLink } from './RowLink';

export type ColumnKinds = ReadonlyMap<string, 'number' | 'boolean' | undefined>;

/** A value that is only read: chips for a list, a link that opens, or text. */
export function CellValue({ value }: { readonly value: BaseCell | undefined }) {
  if (isListCell(value)) return <span class="orvu-base-chips">{value.map(chip)}</span>;
  const link = linkValueOf(value);
  if (!link) return <>{cellText(value)}</>;
  return (
    <RowLink path={link.resolved ?? link.target} class="orvu-base-link mod-value">
      {cellText(value)}
    </RowLink>
  );
}

function chip(item: BaseCell, index: number) {
  const text = cellText(item);
  return (
    <ValueChip key={index} label={text} title={text} hue={chipHue(text)}>
      <CellValue value={item} />
    </ValueChip>
  );
}

/** What a cell stands for: a number that somebody has written as a text is still meant as one. */
function meantBy(cell: BaseCell | undefined): unknown {
  return typeof cell === 'string' ? literalValue(cell) : cell;
}

/** The columns that hold numbers, or ticks, and nothing else. */
export function columnKinds({ columns, rows }: EvaluatedView): ColumnKinds {
  const kindOf = (at: number) => {
    const filled = rows.filter(({ cells }) => !isEmptyCell(cells[at]));
    return (['number', 'boolean'] as const).find(
      (kind) =>
        filled.some(({ cells }) => typeof cells[at] === kind) &&
        filled.every(({ cells }) => typeof meantBy(cells[at]) === kind),
    );
  };
  return new Map(columns.map(({ id }, at) => [id, kindOf(at)]));
}

/** The value of `data-orvu-numeric`: numbers stand at the end of their cell. */
export function numericFlag(value: BaseCell | undefined): '' | undefined {
  return typeof value === 'number' ? '' : undefined;
}
