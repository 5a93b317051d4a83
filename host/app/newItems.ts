import { askForFirstName } from '../../src/shared/dialog/askForName';
import type { MenuItem } from '../../src/shared/menu/menuState';
import { joinPath } from '../../src/shared/pathParts';
import { emptyBoard, newBaseText, newSheetText } from '../../src/shared/text/newFileTexts';
import { toast } from '../../src/shared/toast/toast';
import { openVisit } from './currentRoute';
import { tellFailure, telling } from './failures';
import { createFolder } from './fileChanges';
import { nodeAt } from './fileRows';
import { callHost } from './hostRoute';
import { writeNewFile } from './newFile';
import { seedNoteText } from './seedNoteText';
import { snapshot } from './snapshot';
import { TypeAhead } from './TypeAhead';
import { openText } from './typing';

interface FileKind {
  readonly label: string;
  readonly icon: string;
  readonly extension: string;
  readonly text: () => Promise<string>;
}

const fileKinds: readonly FileKind[] = [
  { label: 'New board', icon: 'workflow', extension: 'canvas', text: () => callHost('canvasFormat', emptyBoard) },
  { label: 'New sheet', icon: 'sheet', extension: 'csv', text: async () => newSheetText },
  { label: 'New base', icon: 'table', extension: 'base', text: async () => newBaseText },
];

/** What can be made in a folder; "" is the vault's root. Each asks for its name first. */
export function newItemEntries(folder: string): readonly MenuItem[] {
  return [
    { label: 'New note', icon: 'file-plus', run: () => void makeNote(folder) },
    { label: 'New folder', icon: 'folder-plus', run: telling(() => makeFolder(folder)) },
    ...fileKinds.map((kind) => ({ label: kind.label, icon: kind.icon, run: telling(() => makeFile(folder, kind)) })),
  ];
}

async function makeFolder(folder: string): Promise<void> {
  const isTaken = (name: string) => nodeAt(snapshot.peek()?.root ?? [], joinPath(folder, name)) !== undefined;
  const name = await askForFirstName('New folder', isTaken);
  if (name === null) return;
  const path = joinPath(folder, name);
  await createFolder(path);
  toast(`Made ${path}`, { label: 'Open', run: () => openVisit({ target: path, kind: 'folder' }) });
}

async function makeFile(folder: string, { label, extension, text }: FileKind): Promise<void> {
  const name = await askForFirstName(label);
  if (name === null) return;
  const path = await writeNewFile(folder, name, extension, await text());
  openVisit({ target: path, kind: 'note' });
}

/** Asks for a name, makes the note in the folder and opens it. */
async function makeNote(folder: string): Promise<void> {
  // It is there before the question, which gives the focus back to it.
  const typeAhead = new TypeAhead();
  const name = await askForFirstName('New note');
  if (name === null) {
    typeAhead.giveUp();
    return;
  }
  try {
    const text = await seedNoteText(folder, name);
    const path = await writeNewFile(folder, name, 'md', text);
    openVisit({ target: path, kind: 'note' });
    // Where a note begins with properties, its first line is no place to write.
    const editor = text === '' ? await openText(path) : null;
    if (editor) typeAhead.moveTo(editor);
    else typeAhead.end();
  } catch (error) {
    typeAhead.giveUp();
    tellFailure(error);
  }
}
