import type { ExplorerIcon } from '../bridge/records/explorer';
import { resolveGlyph } from '../shared/icons/iconSprite';
import { type GlyphIcon, iconImagesFolder, parseIconValue } from '../shared/icons/iconValue';
import { memoize } from '../shared/memoize';

/**
 * An icon in a form that a host can draw without our catalogues, which don't change while the page lives. Null when the
 * value names none.
 */
export const snapshotIcon = memoize((value: string): ExplorerIcon | null => {
  const icon = parseIconValue(value);
  if (!icon) return null;
  if (icon.kind === 'emoji') return { emoji: icon.char };
  if (icon.kind === 'image') return { image: `${iconImagesFolder}/${icon.file}` };
  const svg = exportGlyphSvg(value, icon);
  return svg ? { svg } : null;
});

/** A glyph as an SVG document that stands on its own, in `currentColor`. */
function exportGlyphSvg(value: string, glyph: GlyphIcon): string | null {
  const resolved = resolveGlyph(glyph, value);
  const symbol = resolved && document.getElementById(resolved.reference.slice(1));
  if (!symbol) return null;
  const { viewBox, paint, strokeWidth } = resolved.family;
  const attributes = {
    viewBox: symbol.getAttribute('viewBox') ?? viewBox,
    fill: paint === 'stroke' ? 'none' : 'currentColor',
    stroke: paint === 'stroke' ? 'currentColor' : 'none',
    ...(strokeWidth !== undefined && { 'stroke-width': String(strokeWidth) }),
    'stroke-linecap': 'round',
    'stroke-linejoin': 'round',
  };
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  for (const [name, text] of Object.entries(attributes)) svg.setAttribute(name, text);
  svg.append(...Array.from(symbol.childNodes, (child) => child.cloneNode(true)));
  return new XMLSerializer().serializeToString(svg);
}
