import { prompt } from '../../src/shared/dialog/dialogState';
import { tellFailure } from './failures';
import { callHost } from './hostRoute';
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
    const path = await writeNew(folder, fileName(title), text);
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

/** Answers the path: the name has a number when there is such a note already. */
async function writeNew(folder: string, name: string, text: string): Promise<string> {
  for (let number = 1; ; number++) {
    const path = `${folder && `${folder}/`}${name}${number > 1 ? ` ${number}` : ''}.md`;
    if (!(await callHost('exists', path))) {
      await callHost('write', path, text, '');
      return path;
    }
  }
}

/** Without what file systems and links can't take. */
function fileName(title: string): string {
  const name = title
    .replace(/[\\/:*?"<>|#^[\]\s]+/g, ' ')
    .replace(/^[.\s]+/, '')
    .trim();
  return name || 'Untitled';
}
