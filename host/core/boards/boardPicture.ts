import type { CanvasNodeRecord } from '../../../src/bridge/records/boards';
import { splitExtension } from '../../../src/shared/pathParts';
import { isText } from '../../../src/shared/recordRules';
import { toBase64 } from '../base64';
import { assetAddress } from '../render/mediaHtml';
import type { Vault } from '../vault';
import { cardShape, edgeShape, type Palette, type Shape, strokeShape } from './boardShapes';
import { readBoard } from './readBoard';

const margin = 20;

/** One of these in a card's text would make the whole picture unreadable. */
const notInXml = /[\p{Cc}\p{Cs}\uFFFE\uFFFF]/gu;

const paperPalette: Palette = { paper: '#ffffff', ink: '#211d1b', border: '#d9d5d2', line: '#8b847f' };
const pagePalette: Palette = {
  paper: 'var(--orvu-surface-raised)',
  ink: 'var(--orvu-text-1)',
  border: 'var(--orvu-border-default)',
  line: 'var(--orvu-border-control)',
};

const pictureTypes: ReadonlyMap<string, string> = new Map([
  ...['png', 'jpeg', 'webp', 'avif', 'gif', 'bmp'].map((type) => [`.${type}`, type] as const),
  ['.jpg', 'jpeg'],
  ['.svg', 'svg+xml'],
  ['.ico', 'x-icon'],
]);

/**
 * A board as one `svg` element, in its own coordinates. One that stands alone holds its pictures and colours; any other
 * takes them from the page. Boards inside it are shown by name, so those that hold each other come to an end.
 */
export function boardPicture(vault: Vault, json: string, standsAlone: boolean): string {
  const { cards, edges, strokes } = readBoard(json);
  const palette = standsAlone ? paperPalette : pagePalette;
  const byId = new Map(cards.toReversed().map((card) => [card.id, card]));
  const drawCard = (card: CanvasNodeRecord) => cardShape(card, palette, pictureAddress(vault, card, standsAlone));
  const shapes = [
    ...cards.filter(({ type }) => type === 'group').map(drawCard),
    ...edges.flatMap((edge) => {
      const [from, to] = [byId.get(edge.fromNode), byId.get(edge.toNode)];
      return from && to && from !== to ? [edgeShape(edge, from, to, palette)] : [];
    }),
    ...cards.filter(({ type }) => type !== 'group').map(drawCard),
    ...strokes.map((stroke) => strokeShape(stroke, palette)),
  ];
  const [[x, width], [y, height]] = [extent(shapes, 0), extent(shapes, 1)];
  const size = `width="${width}" height="${height}" viewBox="${x} ${y} ${width} ${height}"`;
  const font = `font-size="16"${standsAlone ? ' font-family="system-ui, sans-serif" style="background:#fff"' : ''}`;
  const content = shapes
    .map(({ svg }) => svg)
    .join('')
    .replace(notInXml, ' ');
  return `<svg class="orvu-canvas-static" xmlns="http://www.w3.org/2000/svg" ${size} ${font}>${content}</svg>`;
}

/** A board on a page of its own, to be captured. */
export function boardPage(vault: Vault, json: string): string {
  const picture = boardPicture(vault, json, true);
  return `<!doctype html><html><head><meta charset="utf-8"></head><body style="background:#fff">${picture}</body></html>`;
}

/** A board as an SVG file. */
export function boardSvg(vault: Vault, json: string): string {
  return `<?xml version="1.0" encoding="UTF-8"?>\n${boardPicture(vault, json, true)}\n`;
}

export function isPictureFile(path: string): boolean {
  return pictureTypes.has(splitExtension(path).extension.toLowerCase());
}

function extent(shapes: readonly Shape[], axis: 0 | 1): [start: number, length: number] {
  const places = shapes.flatMap(({ corners }) => corners.map((corner) => corner[axis]));
  const start = Math.floor(places.reduce((a, b) => Math.min(a, b), places[0] ?? 0)) - margin;
  const end = Math.ceil(places.reduce((a, b) => Math.max(a, b), places[0] ?? 0)) + margin;
  return [start, end - start];
}

/** Null for a card that shows no picture, or one that isn't there. */
function pictureAddress(vault: Vault, { type, file }: CanvasNodeRecord, standsAlone: boolean): string | null {
  if (type !== 'file' || !isText(file)) return null;
  const pictureType = pictureTypes.get(splitExtension(file).extension.toLowerCase());
  if (!pictureType || vault.entry(file)?.folder !== false) return null;
  return standsAlone ? `data:image/${pictureType};base64,${toBase64(vault.bytes(file))}` : assetAddress(file);
}
