/*
 * Draws a diagram fence from the HTML that is kept for its source. Markup still marked as
 * unrendered is handed on to be filled in, and the action bar comes last.
 */
import type { EditorView } from '@codemirror/view';
import { showHtml } from '../../shared/html/HtmlContent';
import { newElement } from '../../shared/html/newElement';
import { fillDiagram } from '../diagrams/fillDiagram';
import { diagramHtml } from '../diagrams/keptDiagrams';
import { widgetClass } from '../preview/previewClasses';
import { blockActionBar } from './blockActionBar';
import { SourceWidget } from './SourceWidget';

/** A drawn diagram fence. `gen` is the revision of the kept drawings: a new one is drawn anew. */
export class DiagramWidget extends SourceWidget {
  constructor(
    private readonly source: string,
    gen: number,
  ) {
    // `gen` goes only into the key: drawing itself reads nothing but the source.
    super([source, gen]);
  }

  override prefetch(): void {
    diagramHtml(this.source);
  }

  toDOM(view: EditorView): HTMLElement {
    const element = newElement('div', { className: widgetClass.diagram });
    showHtml(element, diagramHtml(this.source));
    // Looked for before the bar is added, so only the diagram's own markup is searched.
    const missing = element.querySelector('[data-state="unrendered"]');
    if (missing) fillDiagram(missing, this.source);
    element.append(blockActionBar(view, this.source, element));
    return element;
  }
}
