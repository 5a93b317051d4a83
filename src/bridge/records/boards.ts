/** What page and host tell each other about boards, and what a board file holds. Types only: both sides import them. */

/** A `.canvas` file. Keys that are not named here are kept, in every record. */
export interface CanvasFile {
  readonly nodes: readonly CanvasNodeRecord[];
  readonly edges: readonly CanvasEdgeRecord[];
  readonly metadata?: unknown;
  readonly orvu?: { readonly version: 1; readonly ink?: readonly InkStroke[] };
}

export interface CanvasNodeRecord {
  readonly id: string;
  readonly type: 'text' | 'file' | 'link' | 'group';
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  /** "1" to "6", or "#" and hex digits. */
  readonly color?: string;
  readonly text?: string;
  readonly file?: string;
  readonly subpath?: string;
  readonly url?: string;
  readonly label?: string;
  readonly styleAttributes?: Readonly<Record<string, string>>;
  readonly collapsed?: boolean;
  readonly portal?: boolean;
  /** Of a portal card: edges between this board and the one inside it. */
  readonly interdimensionalEdges?: readonly CanvasEdgeRecord[];
  /** Of a group: the path of a picture. */
  readonly background?: string;
  /** Absent: the picture covers the group. */
  readonly backgroundStyle?: 'cover' | 'ratio' | 'repeat';
  readonly zIndex?: number;
  /** Width by height, when that is locked. */
  readonly ratio?: number;
  readonly dynamicHeight?: boolean;
  /** The first slide, in older files. */
  readonly isStartNode?: boolean;
  readonly orvu?: ItemProvenance;
}

/** Who wrote a record from outside, and when (milliseconds since the epoch). The page only reads it. */
export interface ItemProvenance {
  readonly by: string;
  readonly at: number;
}

export type CanvasSide = 'top' | 'right' | 'bottom' | 'left';

export interface CanvasEdgeRecord {
  readonly id: string;
  readonly fromNode: string;
  readonly toNode: string;
  readonly fromSide?: CanvasSide;
  readonly toSide?: CanvasSide;
  readonly fromEnd?: 'none' | 'arrow';
  /** Absent: an arrow. */
  readonly toEnd?: 'none' | 'arrow';
  /** The end chooses its side by itself, even when one is stored. */
  readonly fromFloating?: boolean;
  readonly toFloating?: boolean;
  readonly color?: string;
  readonly label?: string;
  readonly styleAttributes?: Readonly<Record<string, string>>;
  readonly orvu?: ItemProvenance;
}

export interface InkStroke {
  readonly id: string;
  readonly tool: 'pen' | 'highlighter';
  /** "": the colour of text. */
  readonly color: string;
  readonly size: number;
  readonly x: number;
  readonly y: number;
  /** Whether the points carry pressure. */
  readonly pen: boolean;
  /** Base64 of an `InkPointStream`. */
  readonly points: string;
  readonly opacity?: number;
}

/** What the host does to a board in one step. Later operations may name ids that earlier ones made. */
export type BoardOp =
  | {
      readonly op: 'add_node';
      /** Chosen by the page. */
      readonly id: string;
      readonly kind: CanvasNodeRecord['type'];
      readonly text?: string;
      readonly file?: string;
      readonly width?: number;
      readonly height?: number;
      readonly near: {
        readonly id: string;
        readonly dir: 'up' | 'down' | 'left' | 'right';
        readonly gap?: number;
      };
    }
  | {
      readonly op: 'connect';
      readonly from: string;
      readonly to: string;
      readonly from_side?: CanvasSide;
      readonly to_side?: CanvasSide;
    }
  | { readonly op: 'group'; readonly ids: readonly string[] }
  | { readonly op: 'ungroup'; readonly id: string }
  | {
      readonly op: 'align';
      readonly ids: readonly string[];
      readonly to: 'left' | 'center_x' | 'right' | 'top' | 'center_y' | 'bottom';
    }
  | { readonly op: 'distribute'; readonly ids: readonly string[]; readonly axis: 'x' | 'y' }
  /** Without ids: the whole board, as for "layout". */
  | { readonly op: 'tidy'; readonly ids?: readonly string[] }
  | {
      readonly op: 'layout';
      readonly algo: 'tree' | 'layered' | 'grid';
      readonly ids?: readonly string[];
      readonly root?: string;
    }
  | { readonly op: 'from_mermaid'; readonly source: string; readonly x?: number; readonly y?: number };

/** The new document as JSON text, with the ids of all records that differ from the old one. */
export interface BoardOpsResult {
  readonly doc: string;
  readonly created?: readonly string[];
  readonly changed?: readonly string[];
  readonly deleted?: readonly string[];
  /** Lines of a diagram that were not understood. */
  readonly skipped?: number;
}

/** Documents and operations are JSON texts. */
export interface BoardCalls {
  canvasFormat(document: string): string;
  /** Writes a new board of a note and what it is linked with. `request` is `{from_note, depth}`. */
  canvasFromNotes(path: string, request: string, expectedHash: ''): void;
  canvasOps(document: string, operations: string, extra: null): BoardOpsResult;
  /** A picture of the board; with `capture` a whole page around it. */
  canvasStatic(document: string, path: string, extra: null, capture: boolean): string;
  canvasSvg(document: string, path: string): string;
  canvasToMarkdown(document: string): string;
}
