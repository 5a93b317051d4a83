import type { BaseCell } from '../../bridge/records/bases';
import { ValueChip } from '../../shared/blocks/ValueChip';
import { chipHue } from '../../shared/text/textHues';
import { cellText, isListCell, linkValueOf } from './cellText';
import { RowLink } from './RowLink';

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

/** The value of `data-orvu-numeric`: numbers stand at the end of their cell. */
export function numericFlag(value: BaseCell | undefined): '' | undefined {
  return typeof value === 'number' ? '' : undefined;
}
