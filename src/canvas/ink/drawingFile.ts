/** An `InkDrawingFile` is an SVG picture of strokes that carries their records, so that it can become ink again. */

import type { InkStroke } from '../../bridge/records/boards';
import { vaultRevision } from '../../bridge/vaultChanges';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultTree } from '../../bridge/vaultTree';
import { parseJson } from '../../shared/parseJson';
import { clampNumber, isFiniteNumber, isPlainObject, isText } from '../../shared/recordRules';
import { withFallback } from '../../shared/withFallback';
import { cacheUntilChange } from '../../state/vault/cacheUntilChange';
import { colorAttrs } from '../boardColours';
import { parseCanvasColor } from '../document/readCanvas';
import { boundsOf, type Rect, type Size } from '../geometry/rects';
import type { BoardSession } from '../session';
import { outlineOfStroke, strokeBounds } from './strokes';

/** What a drawing file holds. The strokes are placed from its top left corner; its size is 0 when it names none. */
export interface InkDrawingFile extends Size {
  readonly strokes: readonly InkStroke[];
}

const svgNamespace = 'http://www.w3.org/2000/svg';
const defaultClass = 'orvu-ink-default';
const defaultStyle = `<style>.${defaultClass}{fill:#1f2328}@media (prefers-color-scheme: dark){.${defaultClass}{fill:#e6edf3}}</style>`;
const inkElement = /<orvu-ink\s+version="1"\s*>(.*?)<\/orvu-ink>/s;
const viewBox = /viewBox="\s*-?[\d.]+[\s,]+-?[\d.]+[\s,]+([\d.]+)[\s,]+([\d.]+)\s*"/;
/** The opacity of a highlighter stroke that names none. */
export const defaultHighlighterOpacity = 0.35;

/** JSON without a character that would be markup. */
function escapeInkJson(value: unknown): string {
  return JSON.stringify(value).replace(/[<>&]/g, (mark) => `\\u${mark.charCodeAt(0).toString(16).padStart(4, '0')}`);
}

/** The rectangle around strokes, in whole units. */
export function drawingRect(strokes: readonly InkStroke[]): Rect | null {
  const bounds = boundsOf(strokes.map(strokeBounds));
  if (!bounds) return null;
  const [x, y] = [Math.floor(bounds.x), Math.floor(bounds.y)];
  const [right, bottom] = [Math.ceil(bounds.x + bounds.width), Math.ceil(bounds.y + bounds.height)];
  return { x, y, width: Math.max(1, right - x), height: Math.max(1, bottom - y) };
}

/** The CSS colour in which the board paints a stroke's colour now. Null for ink that takes the colour of text. */
export function resolveStrokeColour({ root }: BoardSession, color: unknown): string | null {
  if (!parseCanvasColor(color)) return null;
  const { style, ...attributes } = colorAttrs(color);
  const probe = document.createElementNS(svgNamespace, 'svg');
  const path = probe.appendChild(document.createElementNS(svgNamespace, 'path'));
  probe.style.display = 'none';
  path.classList.add('orvu-canvas-stroke');
  for (const [name, value] of Object.entries(attributes)) path.setAttribute(name, value);
  for (const [name, value] of Object.entries(style)) path.style.setProperty(name, value);
  (root ?? document.body).append(probe);
  const measured = getComputedStyle(path).color;
  probe.remove();
  return measured || 'currentColor';
}

function pathElement(stroke: InkStroke, colour: string | null): string {
  const toolOpacity = stroke.tool === 'highlighter' ? defaultHighlighterOpacity : null;
  const opacity = isFiniteNumber(stroke.opacity) ? clampNumber(stroke.opacity, 0, 1) : toolOpacity;
  const paint = colour === null ? `class="${defaultClass}"` : `fill="${colour}"`;
  const fade = opacity === null ? '' : ` opacity="${opacity}"`;
  return `<path ${paint}${fade} transform="translate(${stroke.x} ${stroke.y})" d="${outlineOfStroke(stroke).d}"/>`;
}

/** The text of the file that shows a rectangle of a board with these strokes. */
export function writeDrawingSvg(
  strokes: readonly InkStroke[],
  { x, y, width, height }: Rect,
  colourOf: (stroke: InkStroke) => string | null,
): string {
  const placed = strokes.map((stroke) => ({ ...stroke, x: stroke.x - x, y: stroke.y - y }));
  const painted = placed
    .toSorted((a, b) => Number(b.tool === 'highlighter') - Number(a.tool === 'highlighter'))
    .map((stroke) => ({ stroke, colour: colourOf(stroke) }));
  return [
    `<svg xmlns="${svgNamespace}" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">`,
    `<metadata><orvu-ink version="1">${escapeInkJson(placed)}</orvu-ink></metadata>`,
    ...(painted.some(({ colour }) => colour === null) ? [defaultStyle] : []),
    ...painted.map(({ stroke, colour }) => pathElement(stroke, colour)),
    '</svg>\n',
  ].join('\n');
}

function isStroke(entry: unknown): entry is InkStroke {
  return isPlainObject(entry) && isText(entry.points) && isFiniteNumber(entry.x) && isFiniteNumber(entry.y);
}

/** The strokes of a drawing; null for any other SVG, and for one whose records are broken. Ids may be missing. */
export function readDrawingSvg(text: string): InkDrawingFile | null {
  const entries = parseJson(inkElement.exec(text)?.[1] ?? '');
  if (!Array.isArray(entries)) return null;
  const [, width, height] = viewBox.exec(text) ?? [];
  return { strokes: entries.filter(isStroke), width: Number(width) || 0, height: Number(height) || 0 };
}

const holdsInk = cacheUntilChange(
  (path) => withFallback(() => inkElement.test(vaultStore().readText(path)), false),
  () => [vaultRevision.value, vaultTree.value],
);

/** Whether a file of the vault is a drawing. Cached. */
export function isDrawingFile(path: string): boolean {
  return /\.svg$/i.test(path) && holdsInk(path);
}
