import { askForFirstName } from '../../src/shared/dialog/askForName';
import { openVisit } from './currentRoute';
import { tellFailure } from './failures';
import { writeNewFile } from './newFile';
import { seedNoteText } from './noteSeed';
import { TypeAhead } from './TypeAhead';
import { openText } from './typing';

/** Asks for a name, makes the note in the folder and opens it. */
export async function makeNote(folder: string): Promise<void> {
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
    else typeAhead.giveUp();
  } catch (error) {
    typeAhead.giveUp();
    tellFailure(error);
  }
}
