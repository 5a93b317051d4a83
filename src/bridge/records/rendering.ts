/** What the host draws for the page, as HTML. Types only: both sides import them. */

export interface RenderCalls {
  render(path: string): string;
  /** Loose Markdown, with links as if it stood in the note at `path`. */
  renderText(text: string, path: string): string;
}

export interface ChartCalls {
  chartHtml(source: string, notePath: string): string;
}

/** The page draws diagrams; the host keeps the drawings by their source. */
export interface DiagramCalls {
  diagramHtml(source: string): string;
  diagramPut(source: string, light: string, dark: string, width: number, height: number): void;
}
