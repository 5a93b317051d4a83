import { expect, test } from 'vitest';
import tokens from './tokens.css?inline';

const sheet = document.createElement('style');
sheet.textContent = tokens;
document.head.append(sheet);

const context = document.createElement('canvas').getContext('2d', { willReadFrequently: true });
const probe = document.body.appendChild(document.createElement('i'));

/** Relative luminance of tokens painted over each other, the lowest first. */
function luminance(...layers: readonly string[]): number {
  if (!context) throw new Error('No canvas');
  for (const token of layers) {
    probe.style.color = `var(--orvu-${token})`;
    context.fillStyle = getComputedStyle(probe).color;
    context.fillRect(0, 0, 1, 1);
  }
  const [red = 0, green = 0, blue = 0] = Array.from(context.getImageData(0, 0, 1, 1).data, (value) => {
    const share = value / 255;
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function contrast(ink: string, ground: readonly string[]): number {
  const [darker = 0, lighter = 0] = [luminance(...ground, ink), luminance(...ground)].sort((a, b) => a - b);
  return (lighter + 0.05) / (darker + 0.05);
}

const text = 4.5;
const mark = 3;
const paper = ['surface-1'];

test.each([
  ['text-1', paper, text],
  ['text-2', paper, text],
  ['text-3', paper, text],
  ['text-3', ['surface-3'], text],
  ['text-3', ['surface-raised', 'fill'], text],
  ['danger-text', ['danger-subtle'], text],
  ['warning-text', ['warning-subtle'], text],
  ['success-text', ['success-subtle'], text],
  ['info-text', ['info-subtle'], text],
  ['text-on-accent', ['danger-solid'], text],
  ['accent-text', paper, text],
  ['accent-text', ['accent-subtle'], text],
  ['text-on-accent', ['accent-solid'], text],
  ['accent-mark', paper, mark],
  ['border-control', paper, mark],
  ['status-progress', paper, mark],
])('%s can be read on %s, whatever the accent and the theme', (ink, ground, least) => {
  const root = document.documentElement;
  for (const theme of ['light', 'dark']) {
    root.dataset.theme = theme;
    for (let hue = 0; hue < 360; hue += 6) {
      root.style.setProperty('--orvu-accent-h', String(hue));
      expect(contrast(ink, ground), `${theme}, accent hue ${hue}`).toBeGreaterThanOrEqual(least);
    }
  }
});
