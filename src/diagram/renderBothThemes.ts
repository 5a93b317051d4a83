import mermaid from 'mermaid';
import { viewBoxSize } from '../shared/images/imageSize';
import { fnv1a } from '../shared/text/textHues';
import type { DiagramRender } from './messages';
import type { DiagramTheme } from './palette';
import { rendererSettings } from './rendererSettings';

/** Size of an SVG text in CSS pixels: by its view box, else by its own width and height, 0 where it gives none. */
export function svgSize(svg: string): { readonly width: number; readonly height: number } {
  const root = new DOMParser().parseFromString(svg, 'image/svg+xml').documentElement;
  const length = (name: string) => Number.parseFloat(root.getAttribute(name) ?? '') || 0;
  return viewBoxSize(root.getAttribute('viewBox') ?? '') ?? { width: length('width'), height: length('height') };
}

/** Begins every id inside a drawing, so that drawings of other sources and themes can stand on the same page. */
function diagramId(source: string, theme: DiagramTheme): string {
  return `orvu-d-${fnv1a(source).toString(16).padStart(8, '0')}-${theme}`;
}

let fonts: Promise<unknown> | undefined;

/** Draws a diagram for the light and for the dark page. Fails with the parser's words when the source has a mistake. */
export async function renderBothThemes(source: string): Promise<DiagramRender> {
  await loadDiagramFonts();
  const light = await draw(source, 'light');
  // The page shares the thread: what people do there comes in between.
  await new Promise((resolve) => setTimeout(resolve));
  const dark = await draw(source, 'dark');
  return { light, dark, ...svgSize(light) };
}

/** Settles once text can be measured in the app's own font. */
function loadDiagramFonts(): Promise<unknown> {
  fonts ??= Promise.all([400, 700].map((weight) => document.fonts.load(`${weight} 14px "Inter Variable"`))).then(
    () => document.fonts.ready,
  );
  return fonts;
}

/** The settings go with the call, so that drawings in progress at the same time keep their own colours. */
async function draw(source: string, theme: DiagramTheme): Promise<string> {
  const { svg, width } = await mermaid.render(diagramId(source, theme), source, {
    config: rendererSettings(theme),
    // A plan with today in it stays the same all day.
    now: new Date().setHours(0, 0, 0, 0),
  });
  // Style sheets can't ask for the width of a drawing, and shrink it only as long as it can be read.
  return svg.replace(/^(<svg[^>]* style=")/, `$1--orvu-diagram-width:${width}px;`);
}
