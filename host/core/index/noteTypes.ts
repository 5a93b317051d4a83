import { baseName } from '../../../src/shared/pathParts';
import { copyMark } from '../files/conflictCopies';
import { isText } from '../properties/propertyValues';
import type { IndexedFile } from './noteIndex';

/** The text in `type`, which says what a note is. */
export function typeOf({ meta }: Pick<IndexedFile, 'meta'>): string | null {
  const { type } = meta.frontmatter;
  return type && isText(type) && type.v !== '' ? type.v : null;
}

/** A conflict copy of a task's note is another version of it, not one more task. */
export function isTask(note: Pick<IndexedFile, 'meta'>): boolean {
  const { path, tags } = note.meta;
  return (typeOf(note) === 'task' || tags.includes('task')) && !copyMark.test(baseName(path));
}
