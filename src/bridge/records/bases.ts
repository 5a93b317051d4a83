/** What page and host tell each other about views over notes. Types only: both sides import them. */

/** A base with one of its views worked out. */
export interface BaseResult {
  /** All views, in file order. */
  readonly tabs: readonly BaseViewConfig[];
  /** The view that was asked for; empty when there is none. */
  readonly views: readonly EvaluatedView[];
  readonly formulas: readonly string[];
  readonly formula_exprs: readonly (readonly [name: string, expression: string])[];
  readonly file_filters: FilterNode | null;
  readonly diagnostics: readonly BaseDiagnostic[];
}

/** A view as the file describes it. */
export interface BaseViewConfig {
  readonly name: string;
  readonly type_raw: string;
  readonly kind: ViewKind;
  readonly filters: FilterNode | null;
  readonly order: readonly string[] | null;
  readonly sort: readonly BaseSort[];
  readonly group_by: BaseSort | null;
  readonly limit: number | null;
  readonly summaries: readonly (readonly [column: string, summary: string])[];
  /** Pixels. */
  readonly column_size: readonly (readonly [column: string, width: number])[];
  readonly image: string | null;
  readonly image_contain: boolean;
  readonly date_property: string | null;
  readonly row_height: 'compact' | 'normal' | 'tall' | 'extra' | null;
  readonly card_size: number | null;
  readonly image_aspect_ratio: number | null;
  readonly markers: string | null;
  readonly separator: string | null;
  readonly indent_properties: boolean;
  readonly column_width: number | null;
  readonly hide_empty_columns: boolean;
  readonly column_order: readonly string[] | null;
}

export interface BaseSort {
  readonly property: string;
  readonly descending: boolean;
}

export type ViewKind =
  | { readonly kind: 'table' | 'cards' | 'list' | 'gallery' | 'kanban' | 'calendar' }
  | {
      readonly kind: 'chart';
      /** A source for `chartHtml`. */
      readonly spec: string;
    }
  | {
      /** A layout that only another program knows. */
      readonly kind: 'plugin';
      readonly id: string;
      readonly owner: string | null;
      readonly approximate_as: ViewKind | null;
    };

export interface EvaluatedView {
  readonly kind: ViewKind;
  readonly columns: readonly BaseColumn[];
  /** Sorted, and cut to the view's limit. */
  readonly rows: readonly BaseRow[];
  /** Rows before the limit. */
  readonly total: number;
  /** Empty: not grouped. */
  readonly groups: readonly BaseGroup[];
  /** One for each row, like `dates`. */
  readonly images: readonly (CoverRef | null)[];
  readonly image: string | null;
  readonly image_contain: boolean;
  /** Only a `Day` places a row on the calendar. */
  readonly dates: readonly (string | null)[];
  readonly date: string | null;
  readonly diagnostics: readonly BaseDiagnostic[];
}

export interface BaseColumn {
  readonly id: string;
  readonly display_name: string;
  readonly width: number | null;
  readonly summary: BaseCell;
}

export interface BaseRow {
  readonly path: string;
  /** One for each column. */
  readonly cells: readonly BaseCell[];
}

export interface BaseGroup {
  /** Null: rows without a value. */
  readonly key: BaseCell;
  readonly count: number;
  readonly row_indices: readonly number[];
  /** One for each column. */
  readonly summaries: readonly BaseCell[];
}

export type BaseCell = null | boolean | number | string | readonly BaseCell[] | LinkValue;

export interface LinkValue {
  readonly kind: 'link';
  readonly target: string;
  readonly resolved?: string;
  readonly display?: string;
}

export type CoverRef =
  | { readonly kind: 'remote'; readonly url: string }
  | { readonly kind: 'colour'; readonly value: string }
  | { readonly kind: 'file'; readonly path: string };

export interface BaseDiagnostic {
  /** "base_syntax", "base_expression", or any other for a mere remark. */
  readonly code: string;
  readonly message: string;
  readonly line?: number;
}

export type FilterNode =
  | { readonly node: 'and' | 'or' | 'not'; readonly children: readonly FilterNode[] }
  /** `source` is the expression as written. `leaf` is there when the text has one of the plain forms. */
  | { readonly node: 'leaf'; readonly source: string; readonly leaf: FilterLeaf | null };

export interface FilterLeaf {
  readonly property: string;
  readonly op: FilterOp;
  readonly values: readonly string[];
}

export type FilterOp =
  | 'eq'
  | 'ne'
  | 'gt'
  | 'ge'
  | 'lt'
  | 'le'
  | 'contains'
  | 'notContains'
  | 'startsWith'
  | 'endsWith'
  | 'isEmpty'
  | 'isNotEmpty'
  | 'anyOf'
  | 'noneOf'
  | 'hasTag'
  | 'inFolder'
  | 'checked'
  | 'unchecked';

/** One step of an edit; `view` counts from 0. */
export type BaseEditOp =
  /** Null removes the key. */
  | { readonly op: 'viewSet'; readonly view: number; readonly key: string; readonly value: unknown }
  | { readonly op: 'viewRename'; readonly view: number; readonly name: string }
  /** `after` null: at the end. */
  | { readonly op: 'viewAdd'; readonly after: number | null; readonly name: string; readonly type: string }
  | { readonly op: 'viewRemove'; readonly view: number }
  /** `to` is where the view ends up. */
  | { readonly op: 'viewMove'; readonly view: number; readonly to: number }
  | { readonly op: 'displayName'; readonly id: string; readonly value: string | null }
  | { readonly op: 'fileFilters'; readonly value: FilterNode | null }
  | { readonly op: 'formulaSet'; readonly name: string; readonly expr: string }
  | { readonly op: 'formulaRemove'; readonly name: string };

/** The rows that a table in a note shows. */
export interface QueryResult {
  readonly columns: readonly string[];
  readonly rows: readonly BaseRow[];
  readonly total: number;
}

export interface BaseCalls {
  /** `spec` is the path of a base or, with a line break in it, its source. */
  base(spec: string, thisPath: string | null, view: number): BaseResult;
  baseUpdate(path: string, edits: readonly BaseEditOp[]): void;
  baseUpdateSource(source: string, edits: readonly BaseEditOp[]): string;
  query(source: string): QueryResult;
}
