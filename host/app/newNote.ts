import { prompt } from '../../src/shared/dialog/dialogState';
import { tellFailure } from './failures';
import { callHost } from './hostRoute';
import { safeFileName, writeNewFile } from './newFile';
import { openVisit } from './openPlace';
import { TypeAhead } from './TypeAhead';
import { openText } from './typing';

/** Asks for a name, makes the note in the folder and opens it. */
export async function makeNote(folder: string): Promise<void> {
  // It is there before the question, which gives the focus back to it.
  const typeAhead = new TypeAhead();
  const title = await prompt({ title: 'New note', label: 'Name', value: 'Untitled', confirmLabel: 'Create' });
  if (title === null) {
    typeAhead.giveUp();
    return;
  }
  try {
    const text = await callHost('seedFrontmatter', folder);
    const path = await writeNewFile(folder, safeFileName(title), 'md', text);
    openVisit({ target: path, kind: 'note' });
    // Where a note begins with properties, its first line is no place to write.
    const editor = text === '' ? await openText(path) : null;
    if (editor) typeAhead.moveTo(editor);
    else typeAhead.giveUp();
  } catch (error) {
    typeAhead.giveUp();
    tellFailure(error);
  }
}
