import { builtinIconSymbols } from './builtinIconSymbols';
import { glyphMarkup, renamedGlyph } from './iconCatalogue';
import { defaultIconFamily, type IconFamily, iconFamilyById } from './iconFamilies';
import { type GlyphIcon, parseIconValue } from './iconValue';

/** A glyph that stands in the sprite: what a `use` element refers to, and the family that says how to paint it. */
export interface ResolvedGlyph {
  readonly reference: string;
  readonly family: IconFamily;
}

const spriteId = 'orvu-icon-sprite';
const svgNamespace = 'http://www.w3.org/2000/svg';

let sprite: SVGSVGElement | null = null;
const symbolIds = new Set<string>();
const reportedValues = new Set<string>();

function spriteSymbolId(familyId: string, name: string): string {
  return `orvu-${familyId}-${name}`;
}

/** The hidden element that every icon refers to. A document that brings one already keeps it. */
function ensureIconSprite(): SVGSVGElement {
  sprite ??= presentSprite() ?? newSprite();
  return sprite;
}

function presentSprite(): SVGSVGElement | null {
  const present = document.querySelector<SVGSVGElement>(`svg#${spriteId}`);
  for (const symbol of present?.querySelectorAll('symbol') ?? []) symbolIds.add(symbol.id);
  return present;
}

function newSprite(): SVGSVGElement {
  const created = document.createElementNS(svgNamespace, 'svg');
  created.id = spriteId;
  created.setAttribute('aria-hidden', 'true');
  created.style.display = 'none';
  created.innerHTML = Object.entries(builtinIconSymbols).map(builtinSymbol).join('');
  // Before all notes: of two glyphs with the same id, the first is drawn.
  document.body.prepend(created);
  return created;
}

function builtinSymbol([name, markup]: readonly [string, string]): string {
  const id = spriteSymbolId(defaultIconFamily, name);
  symbolIds.add(id);
  return `<symbol id="${id}" viewBox="0 0 24 24">${markup}</symbol>`;
}

function ensureSpriteSymbol(family: IconFamily, name: string): boolean {
  const id = spriteSymbolId(family.id, name);
  if (symbolIds.has(id)) return true;
  const markup = glyphMarkup(family.id, name);
  if (markup === undefined) return false;
  const symbol = document.createElementNS(svgNamespace, 'symbol');
  symbol.id = id;
  symbol.setAttribute('viewBox', family.viewBox);
  if (family.id !== defaultIconFamily) paintSymbol(symbol, family);
  symbol.innerHTML = markup;
  ensureIconSprite().append(symbol);
  symbolIds.add(id);
  return true;
}

/** The style sheet paints icons as the default family wants it; glyphs of the others bring their own paint. */
function paintSymbol(symbol: SVGSymbolElement, { paint, strokeWidth }: IconFamily): void {
  symbol.setAttribute('fill', paint === 'fill' ? 'currentColor' : 'none');
  symbol.setAttribute('stroke', paint === 'fill' ? 'none' : 'currentColor');
  if (strokeWidth !== undefined) symbol.setAttribute('stroke-width', String(strokeWidth));
}

/** Makes sure that a glyph, or the one it was renamed to, stands in the sprite. Reports `value` when there is none. */
export function resolveGlyph(glyph: GlyphIcon, value: string): ResolvedGlyph | null {
  ensureIconSprite();
  const family = iconFamilyById(glyph.family);
  const name = family && drawableName(family, glyph.name);
  if (name) return { reference: `#${spriteSymbolId(family.id, name)}`, family };
  reportMissingIcon(value);
  return null;
}

function drawableName(family: IconFamily, name: string): string | undefined {
  if (ensureSpriteSymbol(family, name)) return name;
  const presentName = renamedGlyph(family.id, name);
  return presentName !== undefined && ensureSpriteSymbol(family, presentName) ? presentName : undefined;
}

/** Writes one console error for each icon value that can't be drawn. */
export function reportMissingIcon(value: string): void {
  if (reportedValues.has(value)) return;
  reportedValues.add(value);
  console.error(`Icon: no sprite symbol for "${value}"`);
}

/** A glyph as HTML text, for markup that is built as text. Empty for emoji, pictures and what can't be drawn. */
export function iconMarkup(value: string): string {
  const icon = parseIconValue(value);
  if (icon?.kind !== 'glyph') {
    reportMissingIcon(value);
    return '';
  }
  const glyph = resolveGlyph(icon, value);
  return glyph ? `<svg class="orvu-icon" aria-hidden="true"><use href="${glyph.reference}"></use></svg>` : '';
}
