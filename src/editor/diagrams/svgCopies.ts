import { copyToClipboard } from '../../shared/copyToClipboard';

/** The drawing of a widget as an SVG text that looks the same anywhere else; null when there is none. */
export function svgWithInlineStyles(widget: HTMLElement): string | null {
  const svg = widget.querySelector('svg');
  return svg && new XMLSerializer().serializeToString(svg);
}

/** Copies the drawing of a widget as a picture. */
export async function copyWidgetAsPng(widget: HTMLElement): Promise<void> {
  const svg = svgWithInlineStyles(widget);
  if (svg) await copyToClipboard(svg);
}

/** The tables in an element as lines of cells with tabs between them. */
export function tableElementToTsv(element: HTMLElement): string {
  const cells = (row: Element) => Array.from(row.querySelectorAll('th, td'), (cell) => cell.textContent);
  return Array.from(element.querySelectorAll('table tr'), (row) => cells(row).join('\t')).join('\n');
}
