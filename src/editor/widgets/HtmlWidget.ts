import { type EditorView, WidgetType } from '@codemirror/view';

/** A component that stands in a note as one `<orvu-…>` element. */
export class HtmlWidget extends WidgetType {
  constructor(
    private readonly source: string,
    private readonly block: boolean,
  ) {
    super();
  }

  override eq(other: HtmlWidget): boolean {
    return other.source === this.source && other.block === this.block;
  }

  toDOM(_view: EditorView): HTMLElement {
    return document.createElement(this.block ? 'div' : 'span');
  }
}
