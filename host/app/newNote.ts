import { prompt } from '../../src/shared/dialog/dialogState';
import { tellFailure } from './failures';
import { callHost } from './hostRoad';
import { openVisit } from './openPlace';
import { startTyping } from './typing';

/** Asks for a name, makes the note in the folder and opens it. */
export async function makeNote(folder: string): Promise<void> {
  const title = await prompt({ title: 'New note', label: 'Name', value: 'Untitled', confirmLabel: 'Create' });
  if (title === null) return;
  try {
    const text = await callHost<string>('seedFrontmatter', folder);
    openVisit({ target: await writeNew(folder, fileName(title), text), kind: 'note' });
    if (text === '') startTyping();
  } catch (error) {
    tellFailure(error);
  }
}

/** Answers the path: the name has a number when there is such a note already. */
async function writeNew(folder: string, name: string, text: string): Promise<string> {
  for (let number = 1; ; number++) {
    const path = `${folder && `${folder}/`}${name}${number > 1 ? ` ${number}` : ''}.md`;
    if (!(await callHost<boolean>('exists', path))) {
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
