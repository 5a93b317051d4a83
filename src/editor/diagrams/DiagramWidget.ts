import { type EditorView, WidgetType } from '@codemirror/view';
import { errorText } from '../../bridge/hostErrors';
import { hostHtml } from '../../bridge/hostHtml';
import { vaultStore } from '../../bridge/vaultStore';
import { showHtml } from '../../shared/html/HtmlContent';
import { widgetClass } from '../preview/previewClasses';
import { blockActionBar } from './blockActionBar';
import { diagramRenderedCallback, renderDiagram } from './diagramClient';

/** Sources that are being drawn, so that two widgets of one source ask for one drawing. */
const inFlight = new Set<string>();

/** Draws a diagram fence. `gen` is the revision of the kept drawings: a new one makes a new widget. */
export class DiagramWidget extends WidgetType {
  constructor(
    readonly source: string,
    readonly gen: number,
  ) {
    super();
  }

  override eq(other: DiagramWidget): boolean {
    return other.source === this.source && other.gen === this.gen;
  }

  override toDOM(view: EditorView): HTMLElement {
    const element = document.createElement('div');
    element.className = widgetClass.diagram;
    showHtml(element, hostHtml(vaultStore().diagramHtml(this.source)));
    if (element.firstElementChild?.getAttribute('data-state') === 'unrendered') void this.fill(element);
    element.append(blockActionBar(view, this.source, element));
    return element;
  }

  /** Has a diagram drawn that the host holds no drawing of, and hands it over. */
  async fill(element: HTMLElement): Promise<void> {
    const { source } = this;
    if (inFlight.has(source)) return;
    inFlight.add(source);
    try {
      const { light, dark, width, height } = await renderDiagram(source);
      vaultStore().diagramPut(source, light, dark, width, height);
      diagramRenderedCallback();
    } catch (error) {
      element.firstElementChild?.setAttribute('data-state', 'failed');
      element.firstElementChild?.setAttribute('data-error', errorText(error));
    } finally {
      inFlight.delete(source);
    }
  }

  override ignoreEvent(): boolean {
    return false;
  }
}
