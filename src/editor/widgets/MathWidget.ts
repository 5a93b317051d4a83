/*
 * Shows a formula as trimmed text and keeps the untrimmed source in the element's data.
 */
import { newElement } from '../../shared/html/newElement';
import { embedClass } from '../preview/previewClasses';
import { SourceWidget } from './SourceWidget';

/** A formula, shown as its source. */
export class MathWidget extends SourceWidget {
  constructor(
    private readonly tex: string,
    private readonly display: boolean,
    private readonly block: boolean,
  ) {
    super([tex, display, block]);
  }

  toDOM(): HTMLElement {
    const className = this.display ? embedClass.mathBlock : embedClass.math;
    // A display formula that isn't a block of its own stays a span, though it has the class of
    // display formulas.
    const formula = newElement(this.display && this.block ? 'div' : 'span', { className }, this.tex.trim());
    formula.dataset.tex = this.tex;
    return formula;
  }
}
