/*
 * Turns cards, edges and ink strokes into SVG markup, in the board's own coordinates. Each shape
 * also carries points, from which the caller works out how large the picture must be. No font is
 * measured: words are wrapped by an assumed letter width and shrunk until they fit. For an edge,
 * the curve, its heads and its label all derive from two functions made by `edgeEnd`, one for each
 * card. The functions keep no state, and the order of drawing is left to the caller.
 */
import type { CanvasEdgeRecord, CanvasNodeRecord, CanvasSide, InkStroke } from '../../../src/bridge/records/boards';
import { type InkPoint, readPointStream } from '../../../src/shared/inkPointStream';
import { baseName } from '../../../src/shared/pathParts';
import { clampNumber, isFiniteNumber, isOneOf, isText, text } from '../../../src/shared/recordRules';
import { firstPlainLine } from '../../../src/shared/text/fileTitles';
import { fromBase64 } from '../base64';
import { escapeHtml } from '../escapeHtml';

type Corner = readonly [x: number, y: number];

/** SVG markup, and points that span the room it takes. */
export interface Shape {
  readonly svg: string;
  readonly corners: readonly Corner[];
}

/** What a picture is drawn with. */
export interface Palette {
  readonly paper: string;
  readonly ink: string;
  readonly border: string;
  readonly line: string;
}

const presetColours = ['#d9534f', '#dd7a3a', '#c2960f', '#3a9d5d', '#1a9cae', '#9a6fd6'];
/**
 * Unit steps out of each side; y grows downwards, so the top points to -1.
 */
const normals: Readonly<Record<CanvasSide, Corner>> = { top: [0, -1], right: [1, 0], bottom: [0, 1], left: [-1, 0] };
const lineHeight = 23;
/**
 * Assumed for text at full size, 16px. With the inset on both sides, a card 130 wide has 94 left,
 * which is 11 letters.
 */
const letterWidth = 8.4;
const inset = 18;

function colourOf(value: unknown): string | undefined {
  if (!isText(value)) return undefined;
  // "1" to "6" pick a preset. Other texts, such as "0" or "red", lead to an index that isn't there
  // and so to undefined, which lets callers fall back on the palette.
  return /^#(?:[\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i.test(value) ? value : presetColours[Number(value) - 1];
}

function pointText(corner: Corner): string {
  return corner.map((number) => Math.round(number * 10) / 10).join(' ');
}

function textElement(words: string, x: number, y: number, style: string): string {
  return `<text x="${x}" y="${y}" style="${style}">${escapeHtml(words)}</text>`;
}

/** The words of a card without their Markdown, in lines of so many letters. */
function wrappedLines(markdown: string, letters: number): string[] {
  // Takes as many letters as fit up to a space or the end; a word longer than the line is cut into
  // full pieces. With five letters "abcdefgh ij" gives "abcde", "fgh", "ij". The `u` flag keeps
  // characters beyond 16 bits whole.
  const line = new RegExp(`\\S.{0,${letters - 1}}(?=\\s|$)|\\S{${letters}}`, 'gu');
  return markdown.split('\n').flatMap((source) => {
    // "[[a|b]]" leaves "b". A single star goes only where it touches a word, so "2 * 3" keeps its
    // own.
    const plain = firstPlainLine(source).replace(/!?\[\[(?:[^[\]|]*\|)?|\]\]|\*\*|\B\*(?=\S)|(?<=\S)\*\B|==|~~|`/g, '');
    return plain.match(line) ?? [];
  });
}

function cardWords({ type, text: markdown, file, url }: CanvasNodeRecord): string {
  if (type === 'file') return baseName(text(file, '')).replace(/\.(?:md|canvas)$/i, '');
  return text(type === 'link' ? url : markdown, '');
}

/** All words of a card, smaller where they need more room than it has. */
function cardText(card: CanvasNodeRecord, palette: Palette): string {
  const words = cardWords(card);
  // On a low card the first baseline moves up, so that a single line sits about the middle: a
  // height of 40 gives 26.
  const top = Math.min(31, card.height / 2 + 6);
  const linesAt = (size: number) =>
    wrappedLines(words, clampNumber(Math.floor((card.width - 2 * inset) / letterWidth / size), 1, 1000));
  // A single row is never too high, whatever the card. At height 100 three rows end at 77 and fit
  // under 95; a fourth would end at 100 and makes the text shrink.
  const isTooHigh = (rows: number, size: number) =>
    rows > 1 && (top + (rows - 1) * lineHeight) * size > card.height - 5;
  let size = 1;
  let lines = linesAt(size);
  // Smaller letters also mean more of them in a line, so the words are wrapped anew at each size.
  // The lower bound ends the loop for cards so low that several rows can never fit.
  while (isTooHigh(lines.length, size) && size > 0.01) {
    size *= 0.9;
    lines = linesAt(size);
  }
  const style = `fill:${palette.ink}${size < 1 ? `;font-size:${(16 * size).toFixed(1)}px` : ''}`;
  const yOf = (row: number) => Math.round((card.y + (top + row * lineHeight) * size) * 10) / 10;
  return lines.map((line, row) => textElement(line, card.x + inset, yOf(row), style)).join('');
}

/** A box with its words, or the picture at an address; a group is a frame with its label above. */
export function cardShape(card: CanvasNodeRecord, palette: Palette, picture: string | null): Shape {
  const { x, y, width, height } = card;
  const place = `x="${x}" y="${y}" width="${Math.max(0, width)}" height="${Math.max(0, height)}"`;
  const box = (style: string) => `<rect ${place} rx="12" style="${style}"/>`;
  const colour = colourOf(card.color);
  const frame = box(`fill:${colour ?? 'none'};fill-opacity:0.1;stroke:${colour ?? palette.border}`);
  const farCorner: Corner = [x + width, y + height];
  if (card.type === 'group') {
    const label = textElement(text(card.label, ''), x + 4, y - 9, `fill:${colour ?? palette.ink};font-weight:600`);
    // The label stands above the frame, so the shape starts one line higher; otherwise a group at
    // the top of the board would lose its label.
    return { svg: frame + label, corners: [[x, y - lineHeight], farCorner] };
  }
  const content = picture ? `<image ${place} href="${escapeHtml(picture)}"/>` : cardText(card, palette);
  // The paper goes first, hiding the edges already drawn below; the frame then tints it with a
  // tenth of the card's colour.
  return { svg: box(`fill:${palette.paper}`) + frame + content, corners: [[x, y], farCorner] };
}

/** Gives the points that lie so far out of the middle of a card's side, and so far along it. */
function edgeEnd(card: CanvasNodeRecord, other: CanvasNodeRecord, stored: unknown) {
  const [x, y] = [card.x + card.width / 2, card.y + card.height / 2];
  const [dx, dy] = [other.x + other.width / 2 - x, other.y + other.height / 2 - y];
  const [across, upright] = [dx < 0 ? 'left' : 'right', dy < 0 ? 'top' : 'bottom'] as const;
  // Compares the distances in proportion to the card's sides, multiplied out so that a size of 0
  // divides nothing. On a square card, 200 across and 150 down picks the right side; a tie goes
  // across.
  const facing = Math.abs(dx) * card.height >= Math.abs(dy) * card.width ? across : upright;
  // A stored side wins when it is one of the four; anything else, null included, takes the side
  // that faces the other card.
  const [nx, ny] = normals[isOneOf(['top', 'right', 'bottom', 'left'] as const, stored) ? stored : facing];
  // For a square card of 100 at 0, 0, facing right, 12 out and 6 along gives 112, 56.
  return (out: number, along = 0): Corner => [
    x + nx * (card.width / 2 + out) - ny * along,
    y + ny * (card.height / 2 + out) + nx * along,
  ];
}

/** A curve with its heads and its label. */
export function edgeShape(
  edge: CanvasEdgeRecord,
  from: CanvasNodeRecord,
  to: CanvasNodeRecord,
  palette: Palette,
): Shape {
  const start = edgeEnd(from, to, edge.fromFloating === true ? null : edge.fromSide);
  const end = edgeEnd(to, from, edge.toFloating === true ? null : edge.toSide);
  const [a, d] = [start(0), end(0)];
  // Control points lie half the distance out, within bounds: close cards still get a visible bend,
  // and far ones no huge swing. Ends 170 apart give 85.
  const reach = clampNumber(Math.hypot(d[0] - a[0], d[1] - a[1]) / 2, 24, 150);
  const [b, c] = [start(reach), end(reach)];
  const colour = colourOf(edge.color) ?? palette.line;
  const head = (at: typeof start) =>
    `<path d="M${[at(0), at(12, 6), at(12, -6)].map(pointText).join(' L')} Z" style="fill:${colour}"/>`;
  // The point halfway along a cubic curve, where its four points weigh 1, 3, 3 and 1 eighths.
  const middle = (axis: 0 | 1) => (a[axis] + 3 * b[axis] + 3 * c[axis] + d[axis]) / 8;
  const labelStyle = `fill:${palette.ink};font-size:13px;text-anchor:middle;stroke:${palette.paper};stroke-width:6;paint-order:stroke`;
  const parts = [
    `<path d="M${pointText(a)} C${[b, c, d].map(pointText).join(' ')}" style="fill:none;stroke:${colour};stroke-width:2"/>`,
    edge.fromEnd === 'arrow' ? head(start) : '',
    (edge.toEnd ?? 'arrow') === 'arrow' ? head(end) : '',
    isText(edge.label) ? textElement(edge.label, middle(0), middle(1) - 6, labelStyle) : '',
  ];
  return { svg: parts.join(''), corners: [a, d, [middle(0), middle(1)]] };
}

/** From the stroke's own place. None when they can't be read. */
export function pointsOf({ points, pen }: InkStroke): readonly InkPoint[] {
  try {
    // Both the base64 and the point stream may throw. Caught here, a broken stroke costs only
    // itself and not the whole picture.
    return readPointStream(fromBase64(points), pen === true);
  } catch {
    return [];
  }
}

/** A round line; nothing for a stroke whose points can't be read. */
export function strokeShape(stroke: InkStroke, palette: Palette): Shape {
  const points = pointsOf(stroke).map(([x, y]): Corner => [stroke.x + x, stroke.y + y]);
  const [first] = points;
  // No corners either, so such a stroke doesn't stretch the picture.
  if (!first) return { svg: '', corners: [] };
  const isHighlighter = stroke.tool === 'highlighter';
  // A highlighter is four times as wide as its size: the fallback of 4 becomes 16. Only a
  // highlighter uses the stored opacity.
  const width = (isFiniteNumber(stroke.size) && stroke.size > 0 ? stroke.size : 4) * (isHighlighter ? 4 : 1);
  const opacity = isHighlighter ? clampNumber(isFiniteNumber(stroke.opacity) ? stroke.opacity : 0.4, 0, 1) : 1;
  const style = `fill:none;stroke:${colourOf(stroke.color) ?? palette.ink};stroke-width:${width};opacity:${opacity}`;
  // The first point comes again after "L", so a stroke of one point is still a line, which its
  // round caps show as a dot.
  const line = `M${pointText(first)} L${points.map(pointText).join(' ')}`;
  return {
    svg: `<path d="${line}" stroke-linecap="round" stroke-linejoin="round" style="${style}"/>`,
    corners: points.flatMap(([x, y]) => [-width / 2, width / 2].map((reach): Corner => [x + reach, y + reach])),
  };
}
