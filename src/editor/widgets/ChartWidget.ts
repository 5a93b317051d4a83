import type { EditorView } from '@codemirror/view';
import { hostHtml } from '../../bridge/hostHtml';
import { vaultRevision } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { BoundedCache } from '../../shared/boundedCache';
import type { CleanHtml } from '../../shared/html/cleanHtml';
import { showHtml } from '../../shared/html/HtmlContent';
import { newElement } from '../../shared/html/newElement';
import { widgetClass } from '../preview/previewClasses';
import { blockActionBar } from './blockActionBar';
import { SourceWidget } from './SourceWidget';

const chartCacheLimit = 32;
const chartHtmlCache = new BoundedCache<string, CleanHtml>(chartCacheLimit);
let filledAt = 0;

/** A chart as HTML, asked for once until the vault changes. Fails with the host's text. */
function cachedChartHtml(source: string, notePath: string): CleanHtml {
  // The vault also changes while no note is open to hear of it.
  if (filledAt !== vaultRevision.peek()) clearChartCache();
  const key = `${notePath}\0${source}`;
  const known = chartHtmlCache.get(key);
  if (known !== undefined) return known;
  const html = hostHtml(vaultStore().chartHtml(source, notePath));
  chartHtmlCache.set(key, html);
  return html;
}

/** Called whenever the vault has changed: a chart may show any file. */
export function clearChartCache(): void {
  chartHtmlCache.clear();
  filledAt = vaultRevision.peek();
}

/** A drawn chart fence. `gen` is the revision of the vault that it is drawn from. */
export class ChartWidget extends SourceWidget {
  constructor(
    private readonly source: string,
    gen: number,
    private readonly notePath: string,
  ) {
    super([source, gen, notePath]);
  }

  override prefetch(): void {
    cachedChartHtml(this.source, this.notePath);
  }

  toDOM(view: EditorView): HTMLElement {
    const element = newElement('div', { className: widgetClass.chart });
    showHtml(element, cachedChartHtml(this.source, this.notePath));
    element.append(blockActionBar(view, this.source, element));
    return element;
  }
}
