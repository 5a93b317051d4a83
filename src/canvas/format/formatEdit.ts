import { editBoard } from '../commands/editBoard';
import { mergeCanvasPatch } from '../document/editCanvas';
import { type PatchOf, patchSelection, type SelectedItems, type SelectionPatch } from '../selectedItems';
import type { BoardSession } from '../session';

/** One undo step. Edits in a row with the same `coalesce` key are one, until the store's `endCoalesce`. */
export type FormatEdit = (label: string, patch: SelectionPatch, coalesce?: string) => void;

/** What every section of the format panel is given. */
export interface SectionProps extends SelectedItems {
  readonly session: BoardSession;
  readonly edit: FormatEdit;
}

function ifChanged<Item extends object>(patchOf: PatchOf<Item> | undefined): PatchOf<Item> {
  return (item) => {
    const patch = patchOf?.(item);
    const isChange =
      patch && JSON.stringify(mergeCanvasPatch(item, patch)) !== JSON.stringify(mergeCanvasPatch(item, {}));
    return isChange ? patch : null;
  };
}

/**
 * Edits what is selected now, even when it is called later: a field hands over its text as another card is pressed.
 * Records that have the values already are left untouched.
 */
export function formatEdit(session: BoardSession): FormatEdit {
  const picked = session.store.selection.peek();
  return (label, { nodes, edges, strokes }, coalesce) => {
    const patch = { nodes: ifChanged(nodes), edges: ifChanged(edges), strokes: ifChanged(strokes) };
    editBoard(session, label, (doc) => patchSelection(doc, picked, patch), coalesce ? { coalesce } : {});
  };
}
