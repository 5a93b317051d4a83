import { errorText } from '../../bridge/hostErrors';
import { noteMeta } from '../../bridge/indexLookups';
import { noteNameOf } from '../../bridge/noteNames';
import { vaultStore } from '../../bridge/vaultStore';
import { prompt } from '../../shared/dialog/dialogState';
import { baseName, dirName, joinPath } from '../../shared/pathParts';
import { setFrontmatterLine } from '../../shared/text/frontmatterText';
import { yamlScalar } from '../../shared/text/yamlScalar';
import { toast } from '../../shared/toast/toast';
import { isItemName, refuseName, renamePath, wouldHide } from '../../state/files/moveFiles';
import { editMeetingText } from '../note/editMeetingText';

const datePrefix = /^\d{4}-\d{2}-\d{2} /;

/** A note that has a `title` is shown by it, so that changes with the file's name. False when neither did. */
function rename(leafId: string | null, path: string, fileName: string, title: string): boolean {
  try {
    const isOtherFile = fileName.toLowerCase() !== baseName(path).toLowerCase();
    if (isOtherFile && vaultStore().exists(joinPath(dirName(path), fileName)))
      throw new Error(`There is a note called ${noteNameOf(fileName)} already`);
    if (noteMeta(path)?.frontmatter.title !== undefined)
      editMeetingText(leafId, path, (text) => setFrontmatterLine(text, 'title', yamlScalar(title), true));
  } catch (error) {
    toast(errorText(error), undefined, 'error');
    return false;
  }
  renamePath(path, fileName);
  return true;
}

/** From the title field: the file keeps its date, and loses what no name may hold. False when nothing was renamed. */
export function retitleMeeting(leafId: string, path: string, title: string): boolean {
  const name = title.replace(/[\\/:*?"<>|]/g, '').replace(/^[.\s]+/, '');
  if (name === '') return false;
  // A note without a `title` is shown by its file's name, so the date was in the field.
  const prefix = datePrefix.test(name) ? '' : (datePrefix.exec(baseName(path))?.[0] ?? '');
  return rename(leafId, path, `${prefix}${name}.md`, title);
}

/** From a row of a list: asks for the file's name, and takes it as it is typed. */
export async function renameMeeting(path: string): Promise<void> {
  const value = noteNameOf(path);
  const name = await prompt({ title: 'Rename meeting', label: 'Name', value, confirmLabel: 'Rename' });
  if (!name || name === value || !isItemName(name)) return;
  if (wouldHide(path, name.trim())) refuseName(name);
  else rename(null, path, `${name}.md`, name.replace(datePrefix, ''));
}
