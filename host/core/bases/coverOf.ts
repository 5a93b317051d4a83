import type { BaseCell, CoverRef } from '../../../src/bridge/records/bases';
import { decodeLinkPath, wikilinkTargetOf } from '../../../src/shared/text/linkText';
import type { NoteIndex } from '../index/noteIndex';
import { isLink, itemsOf } from './cellValues';

/** The cover that a value names: an address, a colour, or a file of the vault, named in the note `from`. Of a list, the first. */
export function coverOf(cell: BaseCell, index: NoteIndex, from: string): CoverRef | null {
  const [value = null] = itemsOf(cell);
  if (isLink(value)) return fileCover(value.resolved ?? null);
  if (typeof value !== 'string') return null;
  const text = value.trim();
  if (/^https?:\/\//i.test(text)) return { kind: 'remote', url: text };
  if (/^#(?:[\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i.test(text)) return { kind: 'colour', value: text };
  return fileCover(index.find(wikilinkTargetOf(text), from) ?? index.find(decodeLinkPath(text), from));
}

function fileCover(path: string | null): CoverRef | null {
  return path === null ? null : { kind: 'file', path };
}
