import { batch, signal } from '@preact/signals';
import { noteMeta } from '../../bridge/indexLookups';
import { baseName, splitExtension } from '../../shared/pathParts';
import { taskTitleFromText } from '../../shared/text/fileTitles';
import { renamePath } from '../files/moveFiles';
import { askIndex } from '../vault/askIndex';
import { setTaskField } from './taskFields';
import { bumpTaskRevision, tasksByPath } from './taskMap';

/** The task whose title is being typed in its row or card. */
export const renamingTaskPath = signal<string | null>(null);

/** Whether a note is called by its property `title`, not by its file. */
export function hasIndexedTitle(path: string): boolean {
  return askIndex(() => Boolean(noteMeta(path)?.title), false);
}

/** Changes what a task is called by: its title, or else its file's name. A blank text, or one with "/", does nothing. */
export function renameTask(path: string, text: string): void {
  const title = text.trim();
  if (title === '' || title.includes('/')) return;
  if (tasksByPath.peek().has(path) && hasIndexedTitle(path)) {
    setTaskField(path, 'title', title);
    return;
  }
  const { stem, extension } = splitExtension(baseName(path));
  if (title === stem) return;
  batch(() => {
    renamePath(path, taskTitleFromText(title) + (extension || '.md'));
    bumpTaskRevision();
  });
}
