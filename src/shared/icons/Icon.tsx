import { classNames } from '../classNames';
import { iconImageUrl } from './iconCatalogue';
import type { IconFamily } from './iconFamilies';
import { reportMissingIcon, resolveGlyph } from './iconSprite';
import { cropStyle, type GlyphIcon, type ImageIcon, parseIconValue } from './iconValue';

interface IconProps {
  /** An icon value: the name of a glyph, an emoji or a picture of the vault. */
  readonly name: string;
  /** Side in pixels. A picture fills its container instead. */
  readonly size?: number;
  readonly class?: string;
}

/** Draws any icon value; nothing for one that can't be drawn. */
export function Icon({ name, size = 16, class: extraClass }: IconProps) {
  const icon = parseIconValue(name);
  if (icon?.kind === 'glyph') return drawGlyph(icon, name, size, extraClass);
  if (icon?.kind === 'emoji') return drawEmoji(icon.char, size, extraClass);
  if (icon?.kind === 'image') return <IconImage value={icon} class={extraClass} />;
  reportMissingIcon(name);
  return null;
}

function drawGlyph(icon: GlyphIcon, value: string, size: number, extraClass: string | undefined) {
  const glyph = resolveGlyph(icon, value);
  if (!glyph) return null;
  return (
    <svg
      class={classNames('orvu-icon', extraClass)}
      width={size}
      height={size}
      viewBox="0 0 24 24"
      aria-hidden="true"
      stroke-linecap="round"
      stroke-linejoin="round"
      {...paint(glyph.family)}
    >
      <use href={glyph.reference} />
    </svg>
  );
}

function paint({ paint, strokeWidth }: IconFamily) {
  return paint === 'fill'
    ? { fill: 'currentColor', stroke: 'none' }
    : { fill: 'none', stroke: 'currentColor', 'stroke-width': strokeWidth };
}

function drawEmoji(char: string, size: number, extraClass: string | undefined) {
  return (
    <svg class={classNames('orvu-icon', extraClass)} width={size} height={size} viewBox="0 0 24 24" aria-hidden="true">
      <text
        x="12"
        y="12"
        text-anchor="middle"
        dominant-baseline="central"
        font-size="19"
        fill="currentColor"
        stroke="none"
      >
        {char}
      </text>
    </svg>
  );
}

interface IconImageProps {
  readonly value: ImageIcon;
  /** Shown in place of the vault's picture, such as one that is still being chosen. */
  readonly src?: string;
  readonly class?: string | undefined;
}

/** A picture cut to its crop. It fills its container, and the stored file stays whole. */
export function IconImage({ value, src = iconImageUrl(value.file), class: extraClass }: IconImageProps) {
  return (
    <span class={classNames('orvu-icon-img', extraClass)}>
      <img src={src} alt="" draggable={false} style={cropStyle(value.crop)} />
    </span>
  );
}
