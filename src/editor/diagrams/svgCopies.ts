import { normaliseColour } from '../../diagram/palette';
import { copyToClipboard } from '../../shared/copyToClipboard';
import type { Size } from './elementPicture';

/** What the parts of a drawing get from style sheets, and would lack without them. */
const paints = ['fill', 'stroke', 'stroke-width', 'opacity'];
/** What the parts of a drawing get from style sheets and pass on to the parts inside. */
const passedOn = [
  'font-family',
  'font-size',
  'font-style',
  'font-weight',
  'stroke-linecap',
  'stroke-linejoin',
  'text-anchor',
];
const places = ['clip-path', 'transform'];

/** The drawing of a widget as an SVG text that looks the same anywhere else. Null when there is none. */
export function svgWithInlineStyles(widget: Element): string | null {
  const svg = visibleSvg(widget);
  return svg && new XMLSerializer().serializeToString(standalone(svg));
}

/** The drawing that people see: a diagram has one for each theme. */
function visibleSvg(widget: Element): SVGSVGElement | null {
  const drawings = [...widget.querySelectorAll('svg')];
  return drawings.find((svg) => svg.getClientRects().length > 0) ?? drawings[0] ?? null;
}

function standalone(svg: SVGSVGElement): SVGElement {
  const copy = svg.cloneNode(true) as SVGSVGElement;
  const copies = [copy, ...copy.querySelectorAll<SVGElement>('*')];
  for (const [index, part] of [svg, ...svg.querySelectorAll<SVGElement>('*')].entries()) {
    const partCopy = copies[index];
    if (partCopy) keepLook(part, partCopy, part === svg ? null : part.parentElement);
  }
  const { width, height } = sizeOf(svg);
  copy.setAttribute('width', `${width}`);
  copy.setAttribute('height', `${height}`);
  return copy;
}

function keepLook(part: SVGElement, copy: SVGElement, parent: Element | null): void {
  const style = getComputedStyle(part);
  const around = parent && getComputedStyle(parent);
  const keep = (name: string, isNeeded: (value: string) => boolean) => {
    const value = style.getPropertyValue(name);
    copy.style.removeProperty(name);
    if (value && isNeeded(value)) copy.setAttribute(name, anywhere(value));
  };
  for (const name of paints) keep(name, () => true);
  for (const name of passedOn) keep(name, (value) => value !== around?.getPropertyValue(name));
  for (const name of places) keep(name, (value) => value !== 'none' && !part.hasAttribute(name));
}

/** Most programs that show drawings know no colours but red, green and blue. */
function anywhere(value: string): string {
  return /^(?:ok)?l(?:ab|ch)\(|^color/.test(value) ? normaliseColour(value) : value;
}

/** A drawing's own size, whatever room it has on the screen. Some have none, and take what they get. */
function sizeOf(svg: SVGSVGElement): Size {
  const { width, height } = svg.viewBox.baseVal;
  return width > 0 ? { width, height } : svg.getBoundingClientRect();
}

/** Copies what a widget shows as a picture: a diagram in its own size, a chart with its axes and names. */
export async function copyWidgetAsPng(widget: Element): Promise<void> {
  const chart = widget.querySelector<HTMLElement>('.orvu-chart');
  const svg = visibleSvg(widget);
  if (chart) await copyToClipboard(pictureOf(...figureOf(chart)));
  else if (svg) await copyToClipboard(pictureOf(standalone(svg), sizeOf(svg)));
}

const pictureOf = async (...shown: [Element, Size]) => (await import('./elementPicture')).elementPicture(...shown);

/** A chart without its table, and its size on the page: it may be shown smaller, below its source. */
function figureOf(chart: HTMLElement): [Element, Size] {
  const { width, top } = chart.getBoundingClientRect();
  const parts = [...chart.children].filter((part) => part.localName !== 'details');
  const bottom = Math.max(...parts.map((part) => part.getBoundingClientRect().bottom));
  const copy = chart.cloneNode(true) as Element;
  copy.querySelector('details')?.remove();
  return [copy, { width: chart.offsetWidth, height: (bottom - top) * (chart.offsetWidth / width) }];
}

/** The tables in an element as lines, with a tab between two cells. */
export function tableElementToTsv(element: Element): string {
  const cells = (row: Element) => Array.from(row.querySelectorAll('th, td'), (cell) => cell.textContent);
  return Array.from(element.querySelectorAll('table tr'), (row) => cells(row).join('\t')).join('\n');
}
