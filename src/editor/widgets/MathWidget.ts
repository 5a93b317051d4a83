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
    const formula = document.createElement(this.display && this.block ? 'div' : 'span');
    formula.className = this.display ? embedClass.mathBlock : embedClass.math;
    formula.dataset.tex = this.tex;
    formula.textContent = this.tex.trim();
    return formula;
  }
}
