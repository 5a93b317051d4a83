/*
 * Builds the text a new note starts with out of two parts: the folder's seed properties, with its
 * type written in, and the template that applies there. Both are read from the vault with
 * fallbacks, and the merge comes last.
 */
import { vaultStore } from '../../bridge/vaultStore';
import { joinPath } from '../../shared/pathParts';
import { mergeSeedAndTemplate, setFrontmatterLine } from '../../shared/text/frontmatterText';
import { yamlScalar } from '../../shared/text/yamlScalar';
import { withFallback } from '../../shared/withFallback';
import { effectiveFolderTemplate, effectiveFolderType } from '../explorer/layoutEntries';
import { preferences } from '../settings/preferences';
import { cleanFolderPath } from '../sharing/sharedFolderRules';
import { reservedTypeKey, typePropertyUsable } from '../vault/reservedProperties';

function seedOf(folder: string): string {
  const seed = withFallback(() => vaultStore().seedFrontmatter(folder), '');
  const type = effectiveFolderType(folder);
  if (type === undefined || !typePropertyUsable()) return seed;
  return setFrontmatterLine(seed, reservedTypeKey, yamlScalar(type), true);
}

function templateOf(folder: string, title: string): string {
  // An empty string set for the folder is kept by `??`, so it gives no template instead of the
  // default.
  const name = effectiveFolderTemplate(folder) ?? preferences.peek().defaultTemplate;
  if (!name) return '';
  const store = vaultStore();
  const read = (file: string) =>
    withFallback(() => store.readText(joinPath(cleanFolderPath(store.templatesDir()), file)), null);
  // "Daily" is tried as it stands, then as "Daily.md"; an empty file counts as found.
  const text = read(name) ?? read(`${name}.md`) ?? '';
  return text.includes('{{') ? withFallback(() => store.expandTemplate(text, title), text) : text;
}

/** What a new note in a folder begins with: the vault's properties, the folder's type and its template. */
export function seedNoteText(folder: string, title = 'Untitled'): string {
  return mergeSeedAndTemplate(seedOf(folder), templateOf(folder, title));
}
