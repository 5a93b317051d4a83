/*
 * Puts a spreadsheet file on the screen and ties its parts to one `SheetSession`, which holds the
 * loaded book, the selection and the open edit. The formula bar, grid and tabs report input to the
 * session, and the view draws again from the session's values. Column widths and the header choice
 * live in the settings for the path instead. The toolbar and the menus first have the open edit
 * committed, and only then act.
 */
import { useLayoutEffect, useMemo, useRef } from 'preact/hooks';
import { TextButton } from '../../shared/controls/TextButton';
import { type MenuEntry, openMenu } from '../../shared/menu/menuState';
import { setSheetSettings, sheetSettingsOf } from '../../state/explorer/layoutEntries';
import { useOpenedPath } from '../../state/files/useOpenedPath';
import { selectionRect } from './cells';
import { SheetFormulaBar } from './SheetFormulaBar';
import { SheetGrid } from './SheetGrid';
import { SheetSession } from './SheetSession';
import { SheetTabs } from './SheetTabs';
import { SheetToolbar } from './SheetToolbar';
import { clearSheetRange, type SheetOps } from './sheetEdits';
import { runSheetShortcut } from './sheetKeys';
import { cellMenu, columnMenu, rowMenu } from './sheetMenus';
import { sheetStatusParts } from './sheetStatus';

export interface SheetViewOptions {
  readonly readOnly?: boolean;
  /** No more rows than this are drawn. */
  readonly maxRows?: number;
}

/**
 * One shared object, so that a sheet without stored widths hands the grid the same `widths` at
 * each render and not a new one.
 */
const noWidths = {};

/**
 * Keyed by the `held` state of the open edit. With 'lost' the text has no cell to go to, so that
 * state alone also offers "Write here".
 */
const heldTexts = {
  changed: 'Others have changed what this cell held. Press Enter to write your text over it.',
  lost: 'Others have removed or replaced the cell that this text was for.',
  refused: 'Your text is not written yet. It is tried again by itself.',
} as const;

/** A spreadsheet file: tools, formula bar, grid, worksheets and status line. */
export function SheetView({
  path,
  readOnly = false,
  maxRows = Infinity,
}: SheetViewOptions & { readonly path: string }) {
  // The session of the render before, whose path `useOpenedPath` is given. A ref, because setting
  // it must not cause another render.
  const last = useRef<SheetSession | undefined>(undefined);
  const openedPath = useOpenedPath(path, last.current?.path);
  // The selection and the open edit belong to the session, so they last through renders and end
  // when the opened path or `readOnly` changes.
  const session = useMemo(() => new SheetSession(openedPath, readOnly), [openedPath, readOnly]);
  // Has to stay below the `useOpenedPath` call, which would otherwise never see the earlier
  // session.
  last.current = session;
  // What `start` returns becomes the effect's cleanup, which runs when another session takes over
  // or the view goes away.
  useLayoutEffect(() => session.start(), [session]);
  const { book, error } = session.loaded.value;
  const [ops, selection, editing] = [session.ops.value, session.selection.value, session.editing.value];
  const tab = ops?.tab;
  // Cuts only what the grid draws: with `maxRows` 200, a tab of 5000 rows is drawn as 200, while
  // the status line and the edits still work with the whole tab.
  const shownTab = useMemo(() => tab && { ...tab, rows: Math.min(tab.rows, maxRows) }, [tab, maxRows]);
  const status = useMemo(() => (tab ? sheetStatusParts(tab, selection) : []), [tab, selection]);
  // Stands below all the hooks, as they must run in the same order at each render.
  if (!book || !ops || !shownTab) return <div class="orvu-empty">{error ?? 'This sheet has no worksheets.'}</div>;

  const { headerRow = false, widths = noWidths } = sheetSettingsOf(path) ?? {};
  // With no edit open the formula bar shows this cell, and the first input there starts an edit on
  // it.
  const { head } = selection;
  const rect = selectionRect(selection);
  // A long press leaves the field open, and in Safari a tap on a button too. Its text is written first, or they would
  // act on the book from before it.
  const closeField = () => session.commit('none');
  // `entries` is a function because committing may replace `ops`. The entries are made afterwards
  // from the session's current one, and the rendered one serves only if there is none.
  const showMenu = (point: Parameters<typeof openMenu>[0], entries: (ops: SheetOps) => readonly MenuEntry[]) => {
    closeField();
    openMenu(point, entries(session.ops.peek() ?? ops));
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears the keys of what lies in it
    <div class="orvu-sheet" onKeyDown={(event) => runSheetShortcut(event, session)}>
      <SheetToolbar book={book} ops={ops} rect={rect} headerRow={headerRow} onPress={closeField} />
      <SheetFormulaBar
        cell={editing?.ref ?? head}
        value={editing?.text ?? ops.tab.cells[head.row]?.[head.col] ?? ''}
        readOnly={ops.locked}
        onInput={(text) => (editing ? session.changeEdit(text) : session.startEdit(head, text))}
        onCommit={session.commit}
        onCancel={session.cancelEdit}
      />
      {editing?.held && (
        <div class="orvu-sheet-held" role="status">
          <span class="orvu-spacer">{heldTexts[editing.held]}</span>
          {editing.held === 'lost' && (
            <TextButton label="Write here" mods="mod-sm mod-ghost" onClick={session.writeHere} />
          )}
          <TextButton label="Discard" mods="mod-sm mod-ghost" onClick={session.cancelEdit} />
        </div>
      )}
      <div class="orvu-sheet-scroll">
        <SheetGrid
          tab={shownTab}
          selection={selection}
          editing={editing}
          widths={widths}
          headerRow={headerRow}
          readOnly={ops.locked}
          onSelect={session.select}
          onEditStart={session.startEdit}
          onEditChange={session.changeEdit}
          onEditCommit={session.commit}
          onEditCancel={session.cancelEdit}
          onEditLeave={session.leaveCell}
          onClear={() => clearSheetRange(ops, rect)}
          onWidth={(col, width) => setSheetSettings(path, { widths: { ...widths, [col]: width } })}
          onHeaderMenu={(col, point) => showMenu(point, (ops) => columnMenu(ops, col))}
          onGutterMenu={(row, point) => showMenu(point, (ops) => rowMenu(ops, row))}
          onCellMenu={(cell, point) =>
            showMenu(point, (ops) => cellMenu(ops, selectionRect(session.selection.peek()), cell))
          }
        />
      </div>
      {book.tabs.length > 1 && <SheetTabs tabs={book.tabs} current={ops.tab} onChoose={session.chooseTab} />}
      <div class="orvu-sheet-status">
        {status.map((part) => (
          <span key={part}>{part}</span>
        ))}
      </div>
    </div>
  );
}
