import type { VaultEntry } from '../../bridge/records/vault';
import { folderIconFor } from '../../shared/icons/folderIcon';
import { preferences } from '../settings/preferences';
import { builtinTypeIcon, typeIconForPath } from '../vault/noteTypes';
import { typePropertyUsable } from '../vault/reservedProperties';
import { fileIconOf } from './fileIcons';
import { folderTypeOf, iconOf, inheritedDefaultIcon } from './layoutEntries';

function folderGlyph({ path, name }: VaultEntry, expanded: boolean): string {
  const type = folderTypeOf(path);
  const ofType = type && typePropertyUsable() ? builtinTypeIcon(type) : null;
  const guessed = ofType ?? (preferences.value.folderIconAuto ? folderIconFor(name) : null);
  return guessed ?? (expanded ? 'folder-open' : 'folder');
}

function fileGlyph({ path, kind }: VaultEntry): string {
  const given = typeIconForPath(path) ?? (preferences.value.folderIconInherit ? inheritedDefaultIcon(path) : null);
  return given ?? fileIconOf(path, kind);
}

/** The icon value that a file or folder is listed with: its own, its type's, one from its folder or name, its kind's. */
export function treeIcon(entry: VaultEntry, expanded = false): string {
  return iconOf(entry.path) ?? (entry.is_dir ? folderGlyph(entry, expanded) : fileGlyph(entry));
}
