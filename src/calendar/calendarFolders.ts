import { vaultStore } from '../bridge/vaultStore';
import { folderPathSet, refreshTree, vaultFolders } from '../bridge/vaultTree';
import { type IsoDate, monthGridRange } from '../shared/dates/days';
import { baseName, dirName, joinPath } from '../shared/pathParts';
import { slugify } from '../shared/text/slugs';
import { preferences } from '../state/settings/preferences';
import { remoteSpace, spaceForPath, spaces } from '../state/sharing/sharedFolders';
import { hiddenCalendars } from './calendarState';
import { enabledSystemCalendars } from './calendarSync';
import { calendarItemsSource } from './itemSources';

function eventsFolder(): string {
  return vaultStore().vaultConfig().eventsFolder.replace(/\/+$/, '');
}

/** Where the events of a calendar lie; those without one lie in "local". */
export function calendarFolder(name: string): string {
  return joinPath(eventsFolder(), slugify(name) || 'local');
}

function namesInEventsFolder(paths: readonly string[]): string[] {
  const parent = eventsFolder();
  return paths.filter((path) => path !== '' && dirName(path) === parent).map(baseName);
}

/** The names of the folders right below the events folder. */
export function calendarFolderNames(): string[] {
  return namesInEventsFolder(vaultFolders.value);
}

/** Those of them that are shared folders themselves. */
export function sharedCalendarFolders(): string[] {
  return namesInEventsFolder(spaces.value.map(({ prefix }) => prefix));
}

/** Who shares a calendar; nobody when its folder isn't shared. */
export function calendarMembers(
  name: string,
): { readonly id: string; readonly name: string; readonly email: string }[] {
  const space = spaceForPath(calendarFolder(name));
  const members = (space && remoteSpace(space.vault_id)?.members) ?? [];
  return members.map(({ account_id, display_name, email }) => ({ id: account_id, name: display_name, email }));
}

/** The calendars of the events that the month around a day shows. */
function shownCalendars(day: IsoDate): string[] {
  const { from, to } = monthGridRange(day, preferences.value.weekStart);
  return calendarItemsSource(from, to).flatMap(({ kind, calendar }) =>
    kind === 'event' && calendar ? [calendar] : [],
  );
}

/** The names, and each folder that none of them stands for; sorted. */
function withFolders(names: readonly string[], folders: readonly string[]): string[] {
  const all = [...new Set(names)];
  for (const folder of folders) if (!all.some((name) => slugify(name) === slugify(folder))) all.push(folder);
  return all.sort((a, b) => a.localeCompare(b));
}

/** The vault's own calendars around a day, for the host's chooser. Hidden ones stay listed. */
export function calendarNames(day: IsoDate): string[] {
  const systemTitles = new Set(enabledSystemCalendars.value.map(({ title }) => title));
  const names = [...hiddenCalendars.value, ...shownCalendars(day)].filter((name) => !systemTitles.has(name));
  return withFolders(names, sharedCalendarFolders());
}

/** The calendars that a new event can go into. */
export function offeredCalendars(day: IsoDate): string[] {
  const writable = enabledSystemCalendars.value.filter(({ writable }) => writable).map(({ title }) => title);
  return withFolders([...shownCalendars(day), ...writable], calendarFolderNames());
}

/** Makes the folder of a new calendar and answers its path. Fails with a text for the user. */
export function addCalendarFolder(name: string): string {
  const slug = slugify(name);
  if (!slug) throw new Error('Give the calendar a name.');
  const folder = calendarFolder(slug);
  if (folderPathSet.peek().has(folder)) throw new Error(`A calendar called “${slug}” already exists.`);
  vaultStore().createDir(folder);
  refreshTree();
  return folder;
}
