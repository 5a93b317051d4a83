import { EditorView } from '@codemirror/view';
import { widgetClass } from '../preview/previewClasses';
import { endOfCell } from '../setup/tableRows';
import { enclosing } from '../text/enclosing';
import { caretLineTop } from '../text/scrollAnchoring';

/** Where the cell of a table ends that was pressed. */
function placeInTable({ state }: EditorView, start: number, cell: HTMLTableCellElement): number {
  const table = enclosing(state, start, 1, 'Table');
  const index = cell.parentElement instanceof HTMLTableRowElement ? cell.parentElement.rowIndex : 0;
  const row = table && [...table.getChildren('TableHeader'), ...table.getChildren('TableRow')][index];
  return row ? endOfCell(state, row, cell.cellIndex) : start;
}

/**
 * Puts the caret into the source of a drawn construct, which is shown then: into the cell that was pressed, before or
 * behind a picture. False where nobody may write.
 */
export function showSource(view: EditorView, drawn: Element, { target, clientX: x, clientY: y }: MouseEvent): boolean {
  if (!view.state.facet(EditorView.editable)) return false;
  const cell = target instanceof Element ? target.closest<HTMLTableCellElement>('td, th') : null;
  const start = view.posAtDOM(drawn);
  const isPicture = drawn.classList.contains(widgetClass.img);
  const anchor = cell ? placeInTable(view, start, cell) : isPicture ? view.posAtCoords({ x, y }, false) : start;
  // What was pressed stays under the finger.
  const box = cell ?? drawn.closest(`.${widgetClass.block}`) ?? drawn;
  const { top } = box.getBoundingClientRect();
  view.dispatch({ selection: { anchor }, annotations: caretLineTop.of(top), userEvent: 'select.pointer' });
  view.focus();
  return true;
}
