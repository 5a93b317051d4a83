import { type EditorView, WidgetType } from '@codemirror/view';
import { hostHtml } from '../../bridge/hostHtml';
import { vaultStore } from '../../bridge/vaultStore';
import { BoundedCache } from '../../shared/boundedCache';
import type { CleanHtml } from '../../shared/html/cleanHtml';
import { showHtml } from '../../shared/html/HtmlContent';
import { widgetClass } from '../preview/previewClasses';
import { blockActionBar } from './blockActionBar';

const chartCacheLimit = 32;
const chartHtmlCache = new BoundedCache<string, CleanHtml>(chartCacheLimit);

/** A chart as HTML, drawn once until the vault changes. Fails with the host's text, and tries again the next time. */
export function cachedChartHtml(source: string, notePath: string): CleanHtml {
  return chartHtmlCache.getOrMake(`${notePath}\0${source}`, () => hostHtml(vaultStore().chartHtml(source, notePath)));
}

/** Called whenever the vault has changed: a chart may show a file. */
export function clearChartCache(): void {
  chartHtmlCache.clear();
}

/** Draws a chart fence. `gen` is the revision of the vault that it is drawn from. */
export class ChartWidget extends WidgetType {
  constructor(
    readonly source: string,
    readonly gen: number,
    readonly notePath: string,
  ) {
    super();
  }

  override eq(other: ChartWidget): boolean {
    return other.source === this.source && other.gen === this.gen && other.notePath === this.notePath;
  }

  override toDOM(view: EditorView): HTMLElement {
    const element = document.createElement('div');
    element.className = widgetClass.chart;
    showHtml(element, cachedChartHtml(this.source, this.notePath));
    element.append(blockActionBar(view, this.source, element));
    return element;
  }

  override ignoreEvent(): boolean {
    return false;
  }
}
