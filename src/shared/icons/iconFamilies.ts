/** One set of icons, and how its drawings are painted. */
export interface IconFamily {
  readonly id: string;
  readonly label: string;
  readonly catalogueFile: string;
  readonly tagsFile?: string;
  /** Former names of glyphs that were renamed. */
  readonly aliasFile?: string;
  readonly viewBox: string;
  readonly paint: 'stroke' | 'fill';
  readonly strokeWidth?: number;
}

export const defaultIconFamily = 'lu';
export const emojiFamily = 'emoji';

/** The icon picker's choice of every family at once. */
export const iconFamilyAll = 'all';

/** All families, in the order of the icon picker. */
export const iconFamilies: readonly IconFamily[] = [
  {
    id: defaultIconFamily,
    label: 'Lucide',
    catalogueFile: 'icons.json',
    tagsFile: 'icon-tags-lu.json',
    aliasFile: 'icon-aliases-lu.json',
    viewBox: '0 0 24 24',
    paint: 'stroke',
    strokeWidth: 1.5,
  },
  {
    id: 'tb',
    label: 'Tabler',
    catalogueFile: 'icons-tb.json',
    tagsFile: 'icon-tags-tb.json',
    viewBox: '0 0 24 24',
    paint: 'stroke',
    strokeWidth: 2,
  },
  {
    id: 'ph',
    label: 'Phosphor',
    catalogueFile: 'icons-ph.json',
    tagsFile: 'icon-tags-ph.json',
    viewBox: '0 0 256 256',
    paint: 'fill',
  },
  { id: emojiFamily, label: 'Emoji', catalogueFile: 'emoji.json', viewBox: '0 0 24 24', paint: 'fill' },
];

export function iconFamilyById(id: string): IconFamily | undefined {
  return iconFamilies.find((family) => family.id === id);
}

/** True for what the icon picker may be set to: a family, or all of them. */
export function isIconFamilyChoice(id: string): boolean {
  return id === iconFamilyAll || iconFamilyById(id) !== undefined;
}
