/** Asks the diagram frame for a drawing. The sender chooses the id, a positive whole number. */
export interface DiagramRequest {
  readonly orvu: 'diagram-request';
  readonly id: number;
  readonly source: string;
}

/** One diagram as two SVG texts, and the size of the drawing in CSS pixels. */
export interface DiagramRender {
  readonly light: string;
  readonly dark: string;
  readonly width: number;
  readonly height: number;
}

/** The frame's answer to the request of the same id. */
export type DiagramResult = { readonly orvu: 'diagram-result'; readonly id: number } & (
  | ({ readonly ok: true } & DiagramRender)
  | { readonly ok: false; readonly message: string }
);
