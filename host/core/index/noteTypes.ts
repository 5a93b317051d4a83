import { isText } from '../properties/propertyValues';
import type { IndexedFile } from './noteIndex';

/** The text in `type`, which says what a note is. */
export function typeOf({ meta }: Pick<IndexedFile, 'meta'>): string | null {
  const { type } = meta.frontmatter;
  return type && isText(type) && type.v !== '' ? type.v : null;
}

export function isTask(note: Pick<IndexedFile, 'meta'>): boolean {
  return typeOf(note) === 'task' || note.meta.tags.includes('task');
}
