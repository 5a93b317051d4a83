import type { ExplorerNode } from '../../src/bridge/records/explorer';
import { movedLayout, prunedLayout } from '../../src/shared/fileLayout';
import { mergeChanges } from '../../src/shared/mergeChanges';
import { parseJsonObject } from '../../src/shared/parseJson';
import { baseName, dirName, isAtOrUnder, joinPath } from '../../src/shared/pathParts';
import { isPlainObject, isText } from '../../src/shared/recordRules';
import { isInside, isTracked } from '../core/vaultPath';
import { contentPage } from './contentPage';
import { callHost, hostSession } from './hostRoute';
import { followInList } from './listState';
import { saveNow } from './saving';

/** Icons, covers, pins and templates of files and folders. */
export const layoutPath = '.orvu/explorer.json';

/** Makes a folder where nothing is yet. */
export async function createFolder(path: string): Promise<void> {
  if (await callHost('exists', path)) throw new Error(`${path} exists already`);
  await callHost('createDir', path);
}

/** Renames a file or folder; a folder's own note is renamed with it. */
export async function renameItem({ p: path, fn: note }: Pick<ExplorerNode, 'p' | 'fn'>, name: string): Promise<void> {
  const target = joinPath(dirName(path), checkedName(name));
  const noteName = `${name}.md`;
  const isOtherNote = note !== undefined && baseName(note).toLowerCase() !== noteName.toLowerCase();
  if (isOtherNote && (await callHost('exists', joinPath(path, noteName)))) {
    throw new Error(`${baseName(path)} holds a note called ${noteName} already`);
  }
  await moveItem(path, target);
  if (note) await moveItem(joinPath(target, baseName(note)), joinPath(target, noteName));
}

/** Moves a file or folder, with its icons, covers and pins. */
export async function moveItem(from: string, to: string): Promise<void> {
  if (await holdsSharedFolder(from)) throw new Error("A shared folder can't be moved here");
  const unsaved = saveNow().find((path) => isAtOrUnder(path, from));
  if (unsaved) throw new Error(`${unsaved} has text that could not be saved, so it stays where it is`);
  const layout = await readObject(layoutPath);
  await callHost('movePath', from, to);
  followInList(from, to);
  if (layout) await writeLayout(movedLayout(layout, from, to));
}

/** Something that was deleted. */
interface Trashed {
  readonly path: string;
  /** Puts it where it was, with its icons, covers and pins. */
  readonly putBack: () => Promise<void>;
}

/** Puts a file or folder into the vault's trash. */
export async function trashItem(path: string): Promise<Trashed> {
  // What can't be saved stays in the page. On a full disk, deleting may help.
  saveNow();
  // Behind the list the page still holds what was open last, and would keep the last words of a deleted note in a copy.
  contentPage.peek()?.mount({ path: '', surface: 'folder', editable: false });
  const before = await readObject(layoutPath);
  const trashed = await callHost('trash', path);
  const after = before && prunedLayout(before, (other) => isAtOrUnder(other, path));
  if (after) await writeLayout(after);
  return {
    path: trashed,
    async putBack() {
      await callHost('movePath', trashed, path);
      if (before) await writeLayout(mergeChanges(after, (await readObject(layoutPath)) ?? {}, before));
    },
  };
}

async function writeLayout(layout: unknown): Promise<void> {
  await callHost('write', layoutPath, JSON.stringify(layout, null, 2), null);
}

/** A hidden file would be gone from every list. */
function checkedName(name: string): string {
  if (name.includes('/') || name === '.orvu' || !isTracked(name)) throw new Error(`“${name}” can't be a name`);
  return name;
}

async function holdsSharedFolder(path: string): Promise<boolean> {
  const { userId } = await hostSession();
  const spaces = (await readObject(`.orvu/users/${userId}/spaces.json`))?.spaces;
  const prefixes = Array.isArray(spaces) ? spaces.filter(isPlainObject).map(({ prefix }) => prefix) : [];
  return prefixes.filter(isText).some((prefix) => prefix === path || isInside(prefix, path));
}

/** Null for a file that is missing or holds something else: such a one is left alone. */
export async function readObject(path: string): Promise<Record<string, unknown> | null> {
  return (await callHost('exists', path)) ? parseJsonObject(await callHost('readText', path)) : null;
}
