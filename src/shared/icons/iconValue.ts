import { inRange } from '../recordRules';
import { defaultIconFamily, emojiFamily, iconFamilyById } from './iconFamilies';

/** Where the square cut out of a picture lies: its centre in fractions of width and height, its side as a fraction of
 *  the shorter side, and the picture's width divided by its height. */
export interface ImageCrop {
  readonly cx: number;
  readonly cy: number;
  readonly s: number;
  readonly a: number;
}

export interface GlyphIcon {
  readonly kind: 'glyph';
  readonly family: string;
  readonly name: string;
}

interface EmojiIcon {
  readonly kind: 'emoji';
  readonly char: string;
}

/** A picture of the vault's icon folder, by its file name there. */
export interface ImageIcon {
  readonly kind: 'image';
  readonly file: string;
  readonly crop: ImageCrop;
}

export type ParsedIcon = GlyphIcon | EmojiIcon | ImageIcon;

/** The vault folder that holds the pictures of image icons. */
export const iconImagesFolder = '.orvu/icons';

const imagePrefix = 'image:';
const smallestCrop = 0.05;

/**
 * Reads an icon value: "folder", "tb:folder", "emoji:🌱" or "image:hut.png#0.5,0.5,1,1.5". Null for any other text.
 */
export function parseIconValue(text: string): ParsedIcon | null {
  const colon = text.indexOf(':');
  if (colon < 0) return parseGlyph(defaultIconFamily, text);
  const rest = text.slice(colon + 1);
  if (text.startsWith(imagePrefix)) return parseImageIcon(rest);
  const family = text.slice(0, colon);
  if (family === emojiFamily) return rest === '' ? null : { kind: 'emoji', char: rest };
  return parseGlyph(family, rest);
}

function parseGlyph(family: string, name: string): GlyphIcon | null {
  return iconFamilyById(family) && /^[a-z0-9-]+$/.test(name) ? { kind: 'glyph', family, name } : null;
}

/** Reads what follows "image:". A crop out of range makes the whole value invalid. */
function parseImageIcon(text: string): ImageIcon | null {
  const hash = text.indexOf('#');
  const file = text.slice(0, hash);
  if (hash < 0 || !/^[\w.-]+$/.test(file) || file.includes('..')) return null;
  const numbers = text
    .slice(hash + 1)
    .split(',')
    .map(Number.parseFloat);
  const [cx = Number.NaN, cy = Number.NaN, s = Number.NaN, a = Number.NaN] = numbers;
  const fits =
    numbers.length === 4 &&
    inRange(cx, 0, 1) &&
    inRange(cy, 0, 1) &&
    inRange(s, smallestCrop, 1) &&
    inRange(a, 0.01, 100);
  return fits ? { kind: 'image', file, crop: { cx, cy, s, a } } : null;
}

/** The file that an image icon shows; null for every other value. */
export function iconImageFile(value: unknown): string | null {
  const icon = typeof value === 'string' ? parseIconValue(value) : null;
  return icon?.kind === 'image' ? icon.file : null;
}

/** The files that none of the icon values shows, in their order. */
export function unusedIconImages(files: readonly string[], values: Iterable<unknown>): string[] {
  const used = new Set(Array.from(values, iconImageFile));
  return files.filter((file) => !used.has(file));
}

/** The value of an image icon. Clamp the crop first. */
export function imageIconValue(file: string, { cx, cy, s, a }: ImageCrop): string {
  return `${imagePrefix}${file}#${[cx, cy, s, a].map(formatCropNumber).join(',')}`;
}

/** At most four decimals, in the shortest form: 0.5, 1, 0.3333. */
function formatCropNumber(number: number): string {
  return String(Math.round(number * 10000) / 10000);
}

/** The nearest crop whose square lies inside the picture. */
export function clampCrop({ cx, cy, s, a }: ImageCrop): ImageCrop {
  const side = clampOrCentre(s, smallestCrop, 1);
  const half = cropHalfExtents(side, a);
  return {
    cx: clampOrCentre(cx, half.x, 1 - half.x),
    cy: clampOrCentre(cy, half.y, 1 - half.y),
    s: side,
    a,
  };
}

/** Half the square's side, as a share of the picture's width and of its height. */
function cropHalfExtents(side: number, aspect: number): { readonly x: number; readonly y: number } {
  return aspect >= 1 ? { x: side / (2 * aspect), y: side / 2 } : { x: side / 2, y: (side * aspect) / 2 };
}

function clampOrCentre(value: number, low: number, high: number): number {
  return low > high ? (low + high) / 2 : Math.min(Math.max(value, low), high);
}

/** Size and place of the whole picture inside the square box that shows its crop. */
export function cropStyle({ cx, cy, s, a }: ImageCrop): { width: string; height: string; left: string; top: string } {
  const width = a >= 1 ? a / s : 1 / s;
  const height = a >= 1 ? 1 / s : 1 / (a * s);
  const percent = (share: number) => `${formatCropNumber(share * 100)}%`;
  return {
    width: percent(width),
    height: percent(height),
    left: `calc(50% - ${percent(cx * width)})`,
    top: `calc(50% - ${percent(cy * height)})`,
  };
}
