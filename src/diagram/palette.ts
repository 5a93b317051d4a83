import { memoize } from '../shared/memoize';

export type DiagramTheme = 'light' | 'dark';

/** The renderer's colours, and the token that each is taken from. */
const tokens = {
  background: '--orvu-surface-1',
  primaryColor: '--orvu-surface-3',
  primaryTextColor: '--orvu-text-1',
  primaryBorderColor: '--orvu-border-default',
  lineColor: '--orvu-border-strong',
  secondaryColor: '--orvu-surface-2',
  tertiaryColor: '--orvu-accent-subtle',
  noteBkgColor: '--orvu-info-subtle',
  noteTextColor: '--orvu-info-text',
};

export type Palette = Readonly<Record<keyof typeof tokens, string>>;

let pixel: CanvasRenderingContext2D | null = null;

/** The colours of a theme, read once from the tokens of this document. */
export const themePalette = memoize((theme: DiagramTheme): Palette => coloursOf(theme, tokens));

/** The colours that tokens have in a theme, under the same names. */
export function coloursOf<Name extends string>(theme: DiagramTheme, named: Record<Name, string>): Record<Name, string> {
  const root = document.documentElement;
  const before = root.getAttribute('data-theme');
  root.setAttribute('data-theme', theme);
  const style = getComputedStyle(root);
  const colours = { ...named };
  for (const name in named) colours[name] = normaliseColour(style.getPropertyValue(named[name]));
  if (before === null) root.removeAttribute('data-theme');
  else root.setAttribute('data-theme', before);
  return colours;
}

/** Any CSS colour as `#rrggbb`, or as `rgba(…)` when light shines through. What is no colour turns magenta. */
export function normaliseColour(colour: string): string {
  const text = colour.trim();
  pixel ??= document.createElement('canvas').getContext('2d', { willReadFrequently: true });
  if (!pixel) return text;
  pixel.clearRect(0, 0, 1, 1);
  pixel.fillStyle = '#ff00ff';
  pixel.fillStyle = text;
  pixel.fillRect(0, 0, 1, 1);
  const [red = 0, green = 0, blue = 0, alpha = 0] = pixel.getImageData(0, 0, 1, 1).data;
  if (alpha < 255) return `rgba(${red}, ${green}, ${blue}, ${(alpha / 255).toFixed(3)})`;
  return `#${[red, green, blue].map((value) => value.toString(16).padStart(2, '0')).join('')}`;
}
