import { useMemo } from 'preact/hooks';
import type { BaseCell, BaseColumn, BaseRow, BaseViewConfig } from '../../bridge/records/bases';
import type { PropertySchema } from '../../bridge/records/schema';
import { readableNumber } from '../../shared/text/writtenNumbers';
import { useRowWindow } from '../../shared/windowedList/useRowWindow';
import { TablePadRow } from '../../shared/windowedList/WindowPad';
import { preferences } from '../../state/settings/preferences';
import { readonlyProperties } from '../../state/vault/propertyTypes';
import { CellValue, type ColumnKinds, columnKinds, numericFlag } from '../cells/CellValue';
import { cellEditorFor } from '../cells/cellEditorFor';
import { cellText } from '../cells/cellText';
import { TableCell } from '../cells/TableCell';
import { summaryOf } from '../columns/summaries';
import { displayGroups } from '../kinds/displayGroups';
import { GroupHeading } from '../kinds/GroupHeading';
import type { LayoutProps, WriteCell } from '../layoutProps';
import { useColumnWidths } from './columnWidths';
import { TableHead } from './TableHead';

/** A view as a table whose cells edit the notes. Only the rows in sight are drawn. */
export function TableKind(props: LayoutProps) {
  const { view, tab, schema, onWrite } = props;
  const { columns } = view;
  const { basesRowHeight, basesCellEditing } = preferences.value;
  const groups = useMemo(() => displayGroups(view), [view]);
  const kinds = useMemo(() => columnKinds(view), [view]);
  const readonlyKeys = useMemo(
    () => (basesCellEditing ? readonlyProperties(schema) : null),
    [basesCellEditing, schema],
  );
  const { root, slices } = useRowWindow(
    groups.map(({ rows }) => rows.length),
    false,
  );
  const sizing = useColumnWidths(columns);
  const { widths } = sizing;
  const isFixed = !widths.includes(null);
  const footer = columns.map(({ summary }) => summary);
  return (
    <table
      ref={root}
      class={isFixed ? 'orvu-base-table is-fixed' : 'orvu-base-table'}
      data-orvu-rows={tab.row_height ?? basesRowHeight}
      style={{ '--columns-w': `${widths.reduce<number>((sum, width) => sum + (width ?? 0), 0)}px` }}
    >
      <colgroup>
        {columns.map(({ id }, index) => (
          <col key={id} style={{ '--w': widths[index] ? `${widths[index]}px` : 'auto' }} />
        ))}
      </colgroup>
      <TableHead {...props} {...sizing} kinds={kinds} />
      {groups.map(({ label, count, rows, summaries }, index) => {
        const { first = 0, count: shown = 0, padTop = 0, padBottom = 0 } = slices[index] ?? {};
        const summary = groups.length > 1 ? groupSummary(columns, tab, summaries) : '';
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: two groups may read the same
          <tbody key={index} data-orvu-win={index}>
            {label !== null && (
              <tr data-orvu-win-lead="" class={summary ? 'orvu-base-group-row has-summary' : 'orvu-base-group-row'}>
                <th scope="rowgroup" colSpan={columns.length}>
                  <GroupHeading label={label} count={count} />
                </th>
              </tr>
            )}
            {summary && (
              <tr data-orvu-win-lead="" class="orvu-base-summary mod-group">
                <td colSpan={columns.length}>{summary}</td>
              </tr>
            )}
            <TablePadRow columns={columns.length} height={padTop} />
            {rows.slice(first, first + shown).map((at) => {
              const row = view.rows[at];
              return row && <Row key={row.path} {...{ row, columns, kinds, isFixed, readonlyKeys, schema, onWrite }} />;
            })}
            <TablePadRow columns={columns.length} height={padBottom} />
          </tbody>
        );
      })}
      {footer.some((value) => (value ?? null) !== null) && (
        <tfoot>
          <tr class="orvu-base-summary">
            {footer.map((value, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: there is one for each column
              <td key={index} data-orvu-numeric={numericFlag(value)}>
                <CellValue value={readable(value)} />
              </td>
            ))}
          </tr>
        </tfoot>
      )}
    </table>
  );
}

interface RowProps {
  readonly row: BaseRow;
  readonly columns: readonly BaseColumn[];
  readonly kinds: ColumnKinds;
  /** Else the columns are being measured. */
  readonly isFixed: boolean;
  /** Null: no cell is edited. */
  readonly readonlyKeys: ReadonlySet<string> | null;
  readonly schema: PropertySchema;
  readonly onWrite: WriteCell;
}

/** Preact skips a node that it has seen before, so scrolling costs only the rows that come in. */
function Row({ row, columns, kinds, isFixed, readonlyKeys, schema, onWrite }: RowProps) {
  return useMemo(
    () => (
      <tr>
        {columns.map((column, index) => {
          const value = row.cells[index] ?? null;
          const ownEditor = readonlyKeys && cellEditorFor(column, row, value, readonlyKeys, schema, kinds);
          // A field is as wide as its text only since WebKit 26.2: the text alone is measured, but for dates.
          const editor = isFixed || ownEditor?.as === 'date' ? ownEditor : null;
          const isNumeric = kinds.get(column.id) === 'number';
          return <TableCell key={column.id} {...{ column, row, value, editor, isNumeric, onWrite }} />;
        })}
      </tr>
    ),
    [row, columns, kinds, isFixed, readonlyKeys, schema, onWrite],
  );
}

/** A host may answer it just as it was computed: 0.1 + 0.2 is 0.30000000000000004. */
function readable(value: BaseCell): BaseCell {
  return typeof value === 'number' ? readableNumber(value) : value;
}

/** The summaries of a group as one text: on a phone, their columns may lie out of sight. */
function groupSummary(columns: readonly BaseColumn[], tab: BaseViewConfig, summaries: readonly BaseCell[]): string {
  const found = columns.flatMap(({ id, display_name }, index) => {
    const text = cellText(readable(summaries[index] ?? null));
    return text === '' ? [] : [{ heading: display_name, text: `${summaryOf(tab.summaries, id) ?? ''} ${text}`.trim() }];
  });
  return found.map(({ heading, text }) => (found.length > 1 ? `${heading}: ${text}` : text)).join(' · ');
}
