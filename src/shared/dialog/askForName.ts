import { baseName, splitExtension } from '../pathParts';
import { fileNameFromText } from '../text/fileTitles';
import { prompt } from './dialogState';

interface RenamedItem {
  readonly name: string;
  readonly isFolder: boolean;
  /** Whether something else beside it has a name. */
  readonly isTaken: (name: string) => boolean;
}

/** Whether a text can be the name of a file or folder at all. The host may refuse more. */
export function isItemName(name: string): boolean {
  return !name.includes('/') && !['', '.', '..'].includes(name);
}

/** What a link would take for something else. */
const linkSign = /[#[\]|]/;

/** Why an item can't get a new name, as a sentence for the user; null when it can. What its old name has, it may keep. */
export function nameRefusal(path: string, name: string): string | null {
  const old = baseName(path);
  // A hidden file would be gone from every list.
  if (!isItemName(name) || (name.startsWith('.') && !old.startsWith('.'))) return `“${name}” can't be a name`;
  const [sign] = linkSign.exec(name) ?? [];
  return sign && !linkSign.test(old) ? `“${name}” can't be a name: no link can hold “${sign}”` : null;
}

/** Asks for another name of a file or folder. A file keeps its extension. Null when the name is to stay as it is. */
export async function askForNewName({ name, isFolder, isTaken }: RenamedItem): Promise<string | null> {
  const { stem, extension } = isFolder ? { stem: name, extension: '' } : splitExtension(name);
  const whole = (typed: string) =>
    typed.toLowerCase().endsWith(extension.toLowerCase()) ? typed : `${typed}${extension}`;
  const refuse = (typed: string) => {
    const wanted = whole(typed);
    return nameRefusal(name, typed) ?? (wanted !== name && isTaken(wanted) ? `${wanted} exists already` : null);
  };
  const typed = await prompt({ title: 'Rename', label: 'Name', value: stem, confirmLabel: 'Rename', refuse });
  return typed === null || whole(typed) === name ? null : whole(typed);
}

/** Asks what a new file or folder is to be called. Null when it isn't to be made. */
export async function askForFirstName(title: string, isTaken?: RenamedItem['isTaken']): Promise<string | null> {
  const refuse = (typed: string) => {
    const name = fileNameFromText(typed);
    return isTaken?.(name) ? `${name} exists already` : null;
  };
  const typed = await prompt({ title, label: 'Name', value: 'Untitled', confirmLabel: 'Create', refuse });
  return typed === null ? null : fileNameFromText(typed);
}
