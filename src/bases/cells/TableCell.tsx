/*
 * Draws one cell of a table as a link to its row's note, an editing control or a plain value. They
 * are tried in that order, so a link column stays a link even when it has an editor. The controls
 * write through `onWrite` with the row's path and the editor's key, and its answer tells whether
 * the write was taken.
 */
import type { BaseCell, BaseColumn, BaseRow } from '../../bridge/records/bases';
import type { PropertyValue } from '../../bridge/records/vault';
import { fileLinkColumns } from '../columns/columnIds';
import type { WriteCell } from '../layoutProps';
import { numberOrText } from '../newNoteProperties';
import { plainOptions, withCurrent } from '../selectOptions';
import { CellInput } from './CellInput';
import { CellValue, numericFlag } from './CellValue';
import type { CellEditor } from './cellEditorFor';
import { cellText, isListCell } from './cellText';
import { RowLink } from './RowLink';

interface TableCellProps {
  readonly column: BaseColumn;
  readonly row: BaseRow;
  readonly value: BaseCell;
  /**
   * Null leaves the cell read-only. Otherwise `key` is the property written and `as` picks the
   * control.
   */
  readonly editor: CellEditor | null;
  /** Its column holds numbers only: an empty cell stands as they do. */
  readonly isNumeric: boolean;
  readonly onWrite: WriteCell;
}

/** One cell of a table: a link to the row's note, a value, or the field that edits it. */
export function TableCell(props: TableCellProps) {
  const { column, row, value, editor, isNumeric } = props;
  const text = cellText(value);
  const isLink = fileLinkColumns.has(column.id);
  const tooltip = isListCell(value) ? "Lists are edited in the note's properties" : text;
  return (
    <td
      data-orvu-id={column.id}
      data-orvu-numeric={isNumeric ? '' : numericFlag(value)}
      title={isLink || editor ? undefined : tooltip}
    >
      {isLink ? (
        <RowLink path={row.path}>{text || row.path}</RowLink>
      ) : editor ? (
        field(props, editor, text)
      ) : (
        <CellValue value={value} />
      )}
    </td>
  );
}

function field({ column, row, value, onWrite }: TableCellProps, editor: CellEditor, text: string) {
  const label = `${column.display_name} · ${row.path}`;
  const write = (next: PropertyValue) => onWrite(row.path, editor.key, next);
  if (editor.as === 'checkbox') {
    return (
      <input
        type="checkbox"
        class="orvu-checkbox"
        aria-label={label}
        checked={value === true}
        onChange={({ currentTarget }) => {
          // The browser has already flipped the box by now. A refused write brings no new value to
          // draw, so the old state is put back by hand.
          if (!write(currentTarget.checked)) currentTarget.checked = value === true;
        }}
      />
    );
  }
  if (editor.as !== 'select') {
    // Only a string is tried as a number, and only where the column holds numbers. Null, which
    // clears the property, and a number pass through as they are.
    const writeTyped = (typed: string | number | null) =>
      write(editor.takesNumbers && typeof typed === 'string' ? numberOrText(typed) : typed);
    return (
      <CellInput path={row.path} propKey={editor.key} kind={editor.as} text={text} label={label} onWrite={writeTyped} />
    );
  }
  return (
    <select
      class="orvu-base-field"
      aria-label={label}
      value={text}
      onChange={({ currentTarget }) => {
        // The blank option has the value '', which is written as null and not as an empty text.
        if (!write(currentTarget.value || null)) currentTarget.value = text;
      }}
    >
      <option value="" />
      {withCurrent(plainOptions(editor.options), text).map(({ id }) => (
        <option key={id} value={id}>
          {id}
        </option>
      ))}
    </select>
  );
}
