import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { SeededRandom } from '../../tests/support/seededRandom';
import { noteText, picture, pictureNames, word } from './noteText';

const notesInFolder = 40;
const foldersInFolder = 8;

/** Fills an empty folder with notes in nested folders, the same ones each time. Gives their paths. */
export function makeVault(folder: string, noteCount: number): readonly string[] {
  const random = new SeededRandom(noteCount);
  const names = Array.from(
    { length: noteCount },
    (_, index) => `${capitalised(word(random))} ${word(random)} ${index + 1}`,
  );
  for (const name of pictureNames) writeFileSync(join(folder, name), picture);
  return names.map((name, index) => {
    const inside = folderPath(Math.floor(index / notesInFolder));
    if (index % notesInFolder === 0) mkdirSync(join(folder, inside), { recursive: true });
    const links = names.slice(Math.max(0, index - 20), index + 20);
    const path = join(inside, `${name}.md`);
    writeFileSync(join(folder, path), noteText(random, name, links, 200 + random.below(1500)));
    return path;
  });
}

/** Each folder lies in an earlier one, and few at the top. */
function folderPath(index: number): string {
  const name = `Folder ${index + 1}`;
  return index < foldersInFolder ? name : join(folderPath(Math.floor(index / foldersInFolder) - 1), name);
}

function capitalised(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}
