/** Stands for the rows of a windowed grid or list that aren't rendered; nothing for a height of 0. */
export function GridPadRow({ height }: { readonly height: number }) {
  return height > 0 ? <div data-orvu-win-pad="" style={{ gridColumn: '1 / -1', height: `${height}px` }} /> : null;
}

/** Stands for the rows of a windowed table that aren't rendered; nothing for a height of 0. */
export function TablePadRow({ columns, height }: { readonly columns: number; readonly height: number }) {
  if (height <= 0) return null;
  return (
    <tr data-orvu-win-pad="">
      <td colSpan={columns} style={{ height: `${height}px`, padding: 0, border: 0 }} />
    </tr>
  );
}
