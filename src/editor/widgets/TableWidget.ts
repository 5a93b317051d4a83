import type { syntaxTree } from '@codemirror/language';
import { WidgetType } from '@codemirror/view';
import type { InlinePart, ResolveLink } from './inlineMarkdown';

type Tree = ReturnType<typeof syntaxTree>;

export type ColumnAlignment = 'left' | 'center' | 'right' | null;

export interface TableRow {
  readonly header: boolean;
  readonly cells: readonly InlinePart[];
}

/** A table of a note. */
export class TableWidget extends WidgetType {
  /** `table` is the table's own tree (`node.toTree()`), and `source` the text of that node. Both are read on drawing. */
  constructor(
    readonly source: string,
    private readonly table: Tree,
    private readonly resolve: ResolveLink,
  ) {
    super();
  }

  override eq(other: TableWidget): boolean {
    return other.source === this.source;
  }

  toDOM(): HTMLElement {
    tableRows(this.table, this.source, this.resolve);
    return document.createElement('div');
  }
}

export function tableRows(_table: Tree, _source: string, _resolve: ResolveLink): readonly TableRow[] {
  return [];
}

/** How the columns are set, by the row of dashes. */
export function tableAlignments(_table: Tree, _source: string): readonly ColumnAlignment[] {
  return [];
}
