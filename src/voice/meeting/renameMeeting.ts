import { errorText } from '../../bridge/hostErrors';
import { noteMeta } from '../../bridge/indexLookups';
import { noteNameOf } from '../../bridge/noteNames';
import { isItemName, nameRefusal } from '../../shared/dialog/askForName';
import { prompt } from '../../shared/dialog/dialogState';
import { baseName, dirName, joinPath } from '../../shared/pathParts';
import { setFrontmatterLine } from '../../shared/text/frontmatterText';
import { yamlScalar } from '../../shared/text/yamlScalar';
import { toastError } from '../../shared/toast/toast';
import { renamePath } from '../../state/files/moveFiles';
import { isTaken } from '../../state/files/newFile';
import { editMeetingText } from '../note/editMeetingText';

const datePrefix = /^\d{4}-\d{2}-\d{2} /;

/** Gives the note's `title`, if it has one, a new value. Answers what takes that back while nothing else has changed. */
function writeTitle(path: string, title: string): () => void {
  if (noteMeta(path)?.frontmatter.title === undefined) return () => {};
  let [before, after] = ['', ''];
  editMeetingText(path, (text) => {
    [before, after] = [text, setFrontmatterLine(text, 'title', yamlScalar(title), true)];
    return after;
  });
  return () => {
    try {
      editMeetingText(path, (text) => (text === after ? before : text));
    } catch {
      // The user has been told that the renaming failed, and a second message would take the place of that one.
    }
  };
}

/** A note that has a `title` is shown by it, so that changes with the file's name. False when neither did. */
function rename(path: string, fileName: string, title: string): boolean {
  try {
    if (isTaken(joinPath(dirName(path), fileName), path))
      throw new Error(`There is a note called ${noteNameOf(fileName)} already`);
    const restoreTitle = writeTitle(path, title);
    let hasFailed = false;
    renamePath(path, fileName, () => {
      hasFailed = true;
      restoreTitle();
    });
    return !hasFailed;
  } catch (error) {
    toastError(errorText(error));
    return false;
  }
}

/** Renames a meeting by its title field: the file keeps its date. False when nothing was renamed. */
export function retitleMeeting(path: string, title: string): boolean {
  const name = title.replace(/[\\/:*?"<>|#[\]]/g, '').replace(/^[.\s]+/, '');
  if (name === '') return false;
  // A note without a `title` is shown by its file's name, so the date was in the field.
  const prefix = datePrefix.test(name) ? '' : (datePrefix.exec(baseName(path))?.[0] ?? '');
  return rename(path, `${prefix}${name}.md`, title);
}

/** Renames a meeting from a row of a list: asks for the file's name, and takes it as it is typed. */
export async function renameMeeting(path: string): Promise<void> {
  const value = noteNameOf(path);
  const name = await prompt({ title: 'Rename meeting', label: 'Name', value, confirmLabel: 'Rename' });
  if (!name || name === value || !isItemName(name)) return;
  const refusal = nameRefusal(path, name.trim());
  if (refusal !== null) toastError(refusal);
  else rename(path, `${name}.md`, name.replace(datePrefix, ''));
}
