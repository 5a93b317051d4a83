import { basePattern, isHtmlPath } from '../../bridge/fileKind';
import { refreshTree } from '../../bridge/vaultTree';
import { dirName, fileStem } from '../../shared/pathParts';
import { linkTargetPath } from '../../shared/text/linkText';
import { newBaseText } from '../../shared/text/newFileTexts';
import { openNote } from '../navigate';
import { expectNote } from '../noteArrival';
import { writeIfMissing } from './newFile';
import { newPageText } from './newPageText';
import { seedNoteText } from './seedNoteText';

function starterText(path: string): string {
  if (basePattern.test(path)) return newBaseText;
  if (isHtmlPath(path)) return newPageText(dirName(path));
  const title = fileStem(path);
  const seed = seedNoteText(dirName(path), title);
  return `${seed}${seed === '' || seed.endsWith('\n') ? '' : '\n'}# ${title}\n`;
}

/** Makes the file that a link in the note `from` names and opens it; one that is there by now is only opened. Fails with the host's text. */
export function createNoteFromLink(link: string, from?: string): void {
  const path = linkTargetPath(link, from);
  if (writeIfMissing(path, starterText(path))) expectNote({ path, writeAt: 'end' });
  refreshTree();
  openNote(path);
}
