import type { FoundType } from '../../state/vault/propertyTypes';

/** The glyph before a property of each type. */
export const propertyTypeIcons: Readonly<Record<FoundType, string>> = {
  text: 'type',
  number: 'hash',
  checkbox: 'square-check',
  date: 'calendar',
  datetime: 'clock',
  list: 'list',
  tags: 'tags',
  link: 'link',
  links: 'link-2',
  select: 'chevrons-up-down',
  multiselect: 'list-checks',
  object: 'braces',
  objects: 'list-tree',
};
