import { WidgetType } from '@codemirror/view';

/** A formula, shown as its source. */
export class MathWidget extends WidgetType {
  constructor(
    private readonly tex: string,
    private readonly display: boolean,
    private readonly block: boolean,
  ) {
    super();
  }

  override eq(other: MathWidget): boolean {
    return other.tex === this.tex && other.display === this.display && other.block === this.block;
  }

  toDOM(): HTMLElement {
    return document.createElement(this.display && this.block ? 'div' : 'span');
  }
}
