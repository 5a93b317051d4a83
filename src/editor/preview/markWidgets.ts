import { type EditorView, WidgetType } from '@codemirror/view';

/** Whether a mark stands before or behind the text that it marks. */
export type MarkSide = 'open' | 'close';

/** "#", ">" and fences, which hang before the text of their line. */
export class RailMarker extends WidgetType {
  constructor(readonly text: string) {
    super();
  }

  override toDOM(): HTMLElement {
    return document.createElement('span');
  }
}

/** "**", "[[" and other marks within a line. */
export class InlineMark extends WidgetType {
  constructor(
    readonly text: string,
    readonly side: MarkSide,
  ) {
    super();
  }

  override toDOM(): HTMLElement {
    return document.createElement('span');
  }
}

/** What hangs before a list item: its dot or number, and the mark that makes it an item. */
export class ListGlyph extends WidgetType {
  constructor(
    readonly glyph: string,
    readonly source: string,
  ) {
    super();
  }

  override toDOM(): HTMLElement {
    return document.createElement('span');
  }
}

/** A small raised number that leads to its footnote. */
export class FootnoteRef extends WidgetType {
  constructor(
    readonly id: string,
    /** The footnote's text; null when the note has none of this name. */
    readonly definition: string | null,
  ) {
    super();
  }

  override toDOM(_view: EditorView): HTMLElement {
    return document.createElement('sup');
  }
}
