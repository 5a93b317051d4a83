/*
 * Picks an icon name from a column's id: formulas share one, file fields have their own table, and
 * other columns go by their property type in the schema.
 */
import type { PropertySchema, PropertyType } from '../../bridge/records/schema';
import { propertyType } from '../../state/vault/propertyTypes';

const typeIcons: Readonly<Record<PropertyType, string>> = {
  text: 'text-align-start',
  number: 'hash',
  checkbox: 'square-check',
  date: 'calendar',
  datetime: 'calendar',
  list: 'list',
  multiselect: 'list',
  tags: 'tags',
  link: 'link',
  links: 'link',
  select: 'circle-chevron-down',
};

/**
 * Fields that are missing here, such as `file.name`, get the plain 'file' icon.
 */
const fileIcons: Readonly<Record<string, string>> = {
  'file.ctime': 'clock',
  'file.mtime': 'clock',
  'file.tags': 'tags',
  'file.folder': 'folder',
  'file.size': 'hash',
  'file.links': 'link',
  'file.backlinks': 'link',
  'file.embeds': 'link',
};

/** The glyph before a column's name. */
export function columnIcon(id: string, schema: PropertySchema): string {
  if (id.startsWith('formula.')) return 'sigma';
  if (id.startsWith('file.')) return fileIcons[id] ?? 'file';
  // A property whose type isn't known is drawn as text.
  return typeIcons[propertyType(id, schema) ?? 'text'];
}
