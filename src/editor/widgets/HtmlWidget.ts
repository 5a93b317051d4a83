import type { EditorView } from '@codemirror/view';
import { hostHtml } from '../../bridge/hostHtml';
import { showHtml } from '../../shared/html/HtmlContent';
import { widgetClass } from '../preview/previewClasses';
import { keepFields } from './keepFields';
import { SourceWidget } from './SourceWidget';

/** A component that stands in a note as one `<orvu-…>` element. */
export class HtmlWidget extends SourceWidget {
  constructor(
    private readonly source: string,
    private readonly block: boolean,
    private readonly notePath: string,
  ) {
    super([source, block, notePath]);
  }

  toDOM(view: EditorView): HTMLElement {
    const box = document.createElement(this.block ? 'div' : 'span');
    box.className = this.block ? widgetClass.component : `${widgetClass.component} is-inline`;
    showHtml(box, hostHtml(this.source, this.notePath));
    keepFields(box, `${this.notePath}\n${this.source}`);
    view.requestMeasure();
    return box;
  }
}
