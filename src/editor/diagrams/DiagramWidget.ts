import type { EditorView } from '@codemirror/view';
import { errorText } from '../../bridge/hostErrors';
import { BoundedCache } from '../../shared/boundedCache';
import { showHtml } from '../../shared/html/HtmlContent';
import { widgetClass } from '../preview/previewClasses';
import { SourceWidget } from '../widgets/SourceWidget';
import { blockActionBar } from './blockActionBar';
import { diagramHtml, keepDiagram } from './keptDiagrams';

/** What was wrong with sources lately. It stays in sight while they are tried again. */
const mistakes = new BoundedCache<string, string>(32);

/** A drawn diagram fence. `gen` is the revision of the kept drawings: a new one is drawn anew. */
export class DiagramWidget extends SourceWidget {
  constructor(
    private readonly source: string,
    gen: number,
  ) {
    super([source, gen]);
  }

  toDOM(view: EditorView): HTMLElement {
    const element = document.createElement('div');
    element.className = widgetClass.diagram;
    showHtml(element, diagramHtml(this.source));
    if (element.firstElementChild?.getAttribute('data-state') === 'unrendered') void this.fill(element);
    element.append(blockActionBar(view, this.source, element));
    return element;
  }

  /** Has the missing drawing made. The widget that shows it is a new one; this one tells what is wrong. */
  async fill(element: HTMLElement): Promise<void> {
    const diagram = element.firstElementChild;
    // Until there is a drawing this is a text, which a screen reader would pass over as a picture.
    diagram?.setAttribute('role', 'group');
    const known = mistakes.get(this.source);
    if (known !== undefined) showMistake(diagram, known);
    try {
      await keepDiagram(this.source);
      mistakes.delete(this.source);
    } catch (error) {
      mistakes.set(this.source, errorText(error));
      showMistake(diagram, errorText(error));
    }
  }
}

function showMistake(diagram: Element | null, text: string): void {
  diagram?.setAttribute('data-state', 'failed');
  diagram?.setAttribute('data-error', text);
}
