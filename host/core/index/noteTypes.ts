import { isText } from '../properties/propertyValues';
import type { IndexedFile } from './noteIndex';

/** The text in `type`, which says what a note is. */
export function typeOf({ meta }: IndexedFile): string | null {
  const { type } = meta.frontmatter;
  return type && isText(type) && type.v !== '' ? type.v : null;
}

export function isTask(note: IndexedFile): boolean {
  return typeOf(note) === 'task' || note.meta.tags.includes('task');
}
