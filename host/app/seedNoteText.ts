import { dirName, joinPath } from '../../src/shared/pathParts';
import { isPlainObject, isText } from '../../src/shared/recordRules';
import { mergeSeedAndTemplate, setFrontmatterLine } from '../../src/shared/text/frontmatterText';
import { yamlScalar } from '../../src/shared/text/yamlScalar';
import { layoutPath, readObject } from './fileChanges';
import { callHost } from './hostRoute';

/** What a new note in a folder begins with, here as on the folder's page: its properties, its type and its template. */
export async function seedNoteText(folder: string, title: string): Promise<string> {
  const [seed, layout, settings] = await Promise.all([
    callHost('seedFrontmatter', folder),
    readObject(layoutPath),
    readObject('.orvu/preferences.json'),
  ]);
  const type = nearest(layout?.folderType, folder);
  const template = nearest(layout?.folderTemplate, folder) ?? settings?.defaultTemplate;
  return mergeSeedAndTemplate(
    isText(type) ? setFrontmatterLine(seed, 'type', yamlScalar(type), true) : seed,
    isText(template) && template ? await templateText(template, title) : '',
  );
}

async function templateText(name: string, title: string): Promise<string> {
  const path = joinPath((await callHost('templatesDir')).replace(/^\/+|\/+$/g, ''), name);
  const found = (await callHost('exists', path)) ? path : `${path}.md`;
  if (!(await callHost('exists', found))) return '';
  const text = await callHost('readText', found);
  return text.includes('{{') ? callHost('expandTemplate', text, title) : text;
}

/** The entry of a folder, else of the nearest folder above it. */
function nearest(entries: unknown, folder: string): unknown {
  if (!isPlainObject(entries)) return undefined;
  if (Object.hasOwn(entries, folder)) return entries[folder];
  return folder === '' ? undefined : nearest(entries, dirName(folder));
}
