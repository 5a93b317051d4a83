import { parseCanvasColor } from './document/readCanvas';

/** The accent hue of each preset colour: red, orange, yellow, green, cyan, purple. */
export const presetHues: Readonly<Record<string, number>> = { 1: 25, 2: 45, 3: 80, 4: 150, 5: 205, 6: 300 };

/** What a style sheet needs to paint an element in a board colour. */
export interface ColorAttrs {
  readonly 'data-orvu-accent'?: '';
  readonly 'data-color'?: 'preset' | 'hex';
  readonly style: Readonly<Record<string, string>>;
}

/** The attributes of a card, edge, stroke or swatch of a colour; none for what is no colour. */
export function colorAttrs(color: unknown): ColorAttrs {
  const parsed = parseCanvasColor(color);
  if (!parsed) return { style: {} };
  if ('hex' in parsed) return { 'data-color': 'hex', style: { '--canvas-color': String(color) } };
  const style = { '--orvu-accent-h': String(presetHues[parsed.preset]) };
  return { 'data-orvu-accent': '', 'data-color': 'preset', style };
}
