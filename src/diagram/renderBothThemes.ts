import mermaid from 'mermaid';
import { fnv1a } from '../shared/text/textHues';
import type { DiagramRender } from './messages';
import { type DiagramTheme, themePalette } from './themePalette';

let fonts: Promise<unknown> | undefined;

/** Draws a diagram for the light and for the dark page. The same source gives the same texts. Fails with the parser's words. */
export async function renderBothThemes(source: string): Promise<DiagramRender> {
  await loadDiagramFonts();
  const light = await draw(source, 'light');
  const dark = await draw(source, 'dark');
  return { light, dark, ...svgSize(light) };
}

/** Settles once text can be measured in the app's own font. */
export function loadDiagramFonts(): Promise<unknown> {
  fonts ??= Promise.all([400, 700].map((weight) => document.fonts.load(`${weight} 14px "Inter Variable"`))).then(
    () => document.fonts.ready,
  );
  return fonts;
}

async function draw(source: string, theme: DiagramTheme): Promise<string> {
  // Settings go with the call, so drawings that overlap in time can't take each other's colours.
  const { svg } = await mermaid.render(diagramId(source, theme), source, {
    config: rendererSettings(theme),
    now: new Date().setHours(0, 0, 0, 0),
  });
  return svg;
}

function rendererSettings(theme: DiagramTheme) {
  return {
    startOnLoad: false,
    securityLevel: 'strict',
    theme: 'base',
    fontFamily: '"Inter Variable", sans-serif',
    deterministicIds: true,
    suppressErrorRendering: true,
    output: { cssVariables: false },
    themeVariables: { ...themePalette(theme), fontSize: '14px' },
  } as const;
}

/** Begins every id inside a drawing, so drawings of different diagrams and themes can stand on one page. */
export function diagramId(source: string, theme: DiagramTheme): string {
  return `orvu-d-${fnv1a(source).toString(16).padStart(8, '0')}-${theme}`;
}

/** Size of an SVG by its view box, else by its own width and height. */
export function svgSize(svg: string): { readonly width: number; readonly height: number } {
  const root = new DOMParser().parseFromString(svg, 'image/svg+xml').documentElement;
  const box = (root.getAttribute('viewBox') ?? '')
    .trim()
    .split(/[\s,]+/)
    .map(Number);
  const [, , width, height] = box;
  if (box.length === 4 && box.every(Number.isFinite) && width !== undefined && height !== undefined)
    return { width, height };
  const length = (name: string) => Number.parseFloat(root.getAttribute(name) ?? '') || 0;
  return { width: length('width'), height: length('height') };
}
