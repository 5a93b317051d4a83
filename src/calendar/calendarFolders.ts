import { valueText } from '../bridge/frontmatterValues';
import { noteMetaBatch } from '../bridge/indexLookups';
import { vaultStore } from '../bridge/vaultStore';
import { folderPathSet, refreshTree, vaultFiles, vaultFolders } from '../bridge/vaultTree';
import { baseName, dirName, joinPath } from '../shared/pathParts';
import { fileStemFromText } from '../shared/text/fileTitles';
import { slugify } from '../shared/text/slugs';
import { remoteSpace, spaceForPath, spaces } from '../state/sharing/sharedFolders';
import { cacheUntilChange } from '../state/vault/cacheUntilChange';

const folderWithoutCalendar = 'local';
const surveyedNotes = 50;

export function eventsFolder(): string {
  return vaultStore().vaultConfig().eventsFolder.replace(/\/+$/, '');
}

/** The names that calendars were made with here, by folder. Their first event writes them down. */
const givenNames = new Map<string, string>();

/** What a calendar's folder says of it: the name that its events give, else the one that it was made with, else its own. */
const calendarNameAt = cacheUntilChange((folder) => {
  const notes = vaultFiles.value.filter(({ kind, path }) => kind === 'md' && dirName(path) === folder);
  const paths = notes.slice(0, surveyedNotes).map(({ path }) => path);
  const names = paths.length > 0 ? noteMetaBatch(paths).map((note) => note?.frontmatter.calendar) : [];
  const named = names.find((value) => value?.t === 'text' && value.v.trim() !== '');
  return named ? valueText(named).trim() : (givenNames.get(folder) ?? baseName(folder));
});

/** The letters and digits of any script, without accents: what makes two names the same. */
function lettersOf(name: string): string {
  return name
    .normalize('NFKD')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]/gu, '');
}

/** Those of some folders that hold a calendar. */
function foldersOfCalendars(paths: readonly string[]): string[] {
  const parent = eventsFolder();
  return paths.filter((path) => path !== '' && dirName(path) === parent && baseName(path) !== folderWithoutCalendar);
}

/**
 * Where the events of a calendar lie; those without one lie in "local". A folder is called by the calendar's short form.
 * Where that would leave letters out, as of a Japanese name, the name itself is taken: other calendars may be as short.
 * One that was renamed is still the calendar's.
 */
export function calendarFolder(name: string): string {
  const [short, own] = [slugify(name), fileStemFromText(name, '')];
  const parent = eventsFolder();
  if (own === '') return joinPath(parent, short || folderWithoutCalendar);
  const shortFolder = joinPath(parent, short);
  const isWhole = short !== '' && lettersOf(short) === lettersOf(name);
  if (isWhole && folderPathSet.value.has(shortFolder)) return shortFolder;
  const known = foldersOfCalendars(vaultFolders.value).find((folder) => calendarNameAt(folder) === name);
  return known ?? (isWhole ? shortFolder : joinPath(parent, own));
}

/** The calendars that have a folder. */
export function calendarsWithFolders(): string[] {
  return foldersOfCalendars(vaultFolders.value).map(calendarNameAt);
}

/** The names of the calendars whose folder is shared. */
export function sharedCalendars(): string[] {
  return foldersOfCalendars(spaces.value.map(({ prefix }) => prefix)).map(calendarNameAt);
}

/** Who shares a calendar; nobody when its folder isn't shared. */
export function calendarMembers(
  name: string,
): { readonly id: string; readonly name: string; readonly email: string }[] {
  const space = spaceForPath(calendarFolder(name));
  const members = (space && remoteSpace(space.vault_id)?.members) ?? [];
  return members.map(({ account_id, display_name, email }) => ({ id: account_id, name: display_name, email }));
}

/** Makes the folder of a new calendar and answers its path. Fails with a text for the user. */
export function addCalendarFolder(name: string): string {
  if (lettersOf(name) === '') throw new Error('Give the calendar a name.');
  const folder = calendarFolder(name);
  if (folderPathSet.peek().has(folder)) throw new Error(`A calendar called “${baseName(folder)}” already exists.`);
  givenNames.set(folder, name.trim());
  vaultStore().createDir(folder);
  refreshTree();
  return folder;
}
