import { valueTexts } from '../../bridge/frontmatterValues';
import { noteMeta, readMeta } from '../../bridge/indexLookups';
import type { PropertyValue } from '../../bridge/records/vault';
import { vaultStore } from '../../bridge/vaultStore';
import { refreshTree } from '../../bridge/vaultTree';
import { baseName, dirName, fileStem, splitExtension } from '../../shared/pathParts';
import { fileNameFromText } from '../../shared/text/fileTitles';
import { emptyBoard, newBaseText, newSheetText } from '../../shared/text/newFileTexts';
import { toast } from '../../shared/toast/toast';
import { withFallback } from '../../shared/withFallback';
import { selectedTreePath, setFolderExpanded } from '../explorer/treeState';
import { openNote } from '../navigate';
import { expectNote } from '../noteArrival';
import { nextTaskId } from '../tasks/taskIds';
import { tasksByPath } from '../tasks/taskMap';
import { fileOperation } from './fileOperation';
import { createAtFreePath, isTaken, uniquePath, writeIfMissing, writeNewFile } from './newFile';
import { newPageText } from './newPageText';
import { seedNoteText } from './seedNoteText';

/** Reads the tree again, with the folder that got a new item open. */
export function showNewItemIn(folder: string): void {
  refreshTree();
  if (folder !== '') setFolderExpanded(folder, true);
}

/** Makes a file and opens it. A name that is taken gets a number. */
function makeFile(folder: string, name: string, extension: string, text: (name: string) => string): void {
  fileOperation(() => {
    const stem = fileNameFromText(name);
    const path = writeNewFile(folder, stem, extension, text(stem));
    showNewItemIn(folder);
    if (extension === '.md') expectNote({ path, writeAt: 'start' });
    openNote(path);
    selectedTreePath.value = path;
  });
}

export function newNote(folder: string, name: string): void {
  makeFile(folder, name, '.md', (title) => seedNoteText(folder, title));
}

export function newBase(folder: string, name: string): void {
  makeFile(folder, name, '.base', () => newBaseText);
}

export function newCanvas(folder: string, name: string): void {
  makeFile(folder, name, '.canvas', () => vaultStore().canvasFormat(emptyBoard));
}

export function newSheet(folder: string, name: string): void {
  makeFile(folder, name, '.csv', () => newSheetText);
}

export function newPage(folder: string, name: string): void {
  makeFile(folder, name, '.html', () => newPageText(folder));
}

/** Half a note would stay behind with each try. */
function setPropertiesOrTrash(path: string, properties: Readonly<Record<string, PropertyValue>>): void {
  try {
    for (const [key, value] of Object.entries(properties)) vaultStore().propSet(path, key, value);
  } catch (error) {
    vaultStore().trash(path);
    throw error;
  }
}

/** A list together with what the note's template has put there. */
function withOwn(path: string, [key, value]: [string, PropertyValue]): [string, PropertyValue] {
  const own = Array.isArray(value) ? readMeta(path)?.frontmatter[key] : undefined;
  return [key, own && Array.isArray(value) ? [...new Set([...valueTexts(own), ...value])] : value];
}

/** Makes a note without opening it, and answers its path; null when it, or one of its properties, wasn't written. */
export function newNoteWithProperties(
  folder: string,
  properties: Readonly<Record<string, PropertyValue>>,
): string | null {
  return fileOperation(() => {
    try {
      const path = writeNewFile(folder, 'Untitled', '.md', seedNoteText(folder));
      setPropertiesOrTrash(path, Object.fromEntries(Object.entries(properties).map((entry) => withOwn(path, entry))));
      return path;
    } finally {
      showNewItemIn(folder);
    }
  });
}

export function newFolder(folder: string, name: string): void {
  fileOperation(() => {
    // Making a folder that is there already would not fail, and the tree may be old.
    const path = uniquePath(folder, fileNameFromText(name), '', { has: isTaken });
    vaultStore().createDir(path);
    showNewItemIn(folder);
    selectedTreePath.value = path;
    toast(`Made ${path}`, { label: 'Open', run: () => openNote(path) });
  });
}

/** Has the host draw a board of a note and what it is linked with, and opens it. */
export function newCanvasFromNote(note: string): void {
  fileOperation(() => {
    const request = JSON.stringify({ from_note: note, depth: 1 });
    const name = `${fileStem(note)} map`;
    const path = createAtFreePath(dirName(note), name, '.canvas', (free) =>
      vaultStore().canvasFromNotes(free, request, ''),
    );
    refreshTree();
    openNote(path);
  });
}

/** What must not be the same in the copy of a note. */
function ownProperties(path: string): Readonly<Record<string, PropertyValue>> {
  const isSynced = withFallback(() => noteMeta(path), null)?.frontmatter.event_uid !== undefined;
  return {
    ...(tasksByPath.peek().get(path)?.id && { id: nextTaskId(dirName(path)) }),
    // A sync would take both notes for the same event of the phone.
    ...(isSynced && { event_uid: null, readonly: null }),
  };
}

/**
 * Copies a file beside itself and opens the copy. That of a task is a task of its own, with its own history, and that of
 * one of the phone's events is an event of its own.
 */
export function duplicatePath(path: string): void {
  fileOperation(() => {
    const { stem, extension } = splitExtension(baseName(path));
    const copy = writeNewFile(dirName(path), `${stem} copy`, extension, vaultStore().read(path));
    setPropertiesOrTrash(copy, ownProperties(path));
    refreshTree();
    openNote(copy);
    toast(`Copied to ${copy}`);
  });
}

/** Makes an empty file where there is none, and answers whether it did. Fails with the host's text. */
export function ensureFileExists(path: string): boolean {
  if (vaultStore().exists(path) || !writeIfMissing(path, '')) return false;
  refreshTree();
  return true;
}
