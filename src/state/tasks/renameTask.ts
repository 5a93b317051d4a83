import { batch, signal } from '@preact/signals';
import { noteMeta, readMeta } from '../../bridge/indexLookups';
import { vaultStore } from '../../bridge/vaultStore';
import { offerToCopy } from '../../shared/copyToClipboard';
import { baseName, dirName, fileStem, movedPath, splitExtension } from '../../shared/pathParts';
import { taskTitleFromText } from '../../shared/text/fileTitles';
import { splitFrontmatter } from '../../shared/text/frontmatterText';
import { withFallback } from '../../shared/withFallback';
import { renamePath } from '../files/moveFiles';
import { isTaken, uniquePath } from '../files/newFile';
import { onPathMoved, preparePathMove } from '../files/pathMoves';
import { changeTasks, setTaskField } from './taskFields';
import { bumpTaskRevision, tasksByPath } from './taskMap';

/** The task whose title is being typed in its row or card. */
export const renamingTaskPath = signal<string | null>(null);

/** Whether a note is called by its property `title`, not by its file. */
function hasIndexedTitle(path: string): boolean {
  return withFallback(() => Boolean(noteMeta(path)?.title), false);
}

/** Takes a step that may move a file, and answers where the file is then. */
export function pathAfter(path: string, step: () => void): string {
  let current = path;
  const stopFollowing = onPathMoved((from, to) => {
    current = movedPath(current, from, to);
  });
  try {
    step();
  } finally {
    stopFollowing();
  }
  return current;
}

/** The free path beside a note that is closest to a title; its own counts as free. */
function pathForTitle(path: string, title: string): string {
  const { extension } = splitExtension(baseName(path));
  // A host that can't tell will refuse the move, too, and that is told.
  const has = (other: string) => withFallback(() => isTaken(other, path), false);
  return uniquePath(dirName(path), taskTitleFromText(title), extension || '.md', { has });
}

/** The text of a note whose first heading was its title, with the new one there. */
function withHeading(text: string, from: string, to: string): string {
  const start = text.length - (splitFrontmatter(text)?.body ?? text).length;
  const heading = /^#{1,6}[ \t]+(.*?)[ \t]*\r?$/m.exec(text.slice(start));
  if (heading?.[1] !== from) return text;
  const at = start + heading.index + heading[0].indexOf(from);
  return text.slice(0, at) + to + text.slice(at + from.length);
}

function renameHeading(path: string, from: string, to: string): void {
  changeTasks([path], () => {
    // An editor may hold the note.
    preparePathMove(path);
    // The hash first: taken after the text, it could be that of a newer version, which would be written over.
    const hash = readMeta(path)?.hash ?? null;
    const text = vaultStore().readText(path);
    const renamed = withHeading(text, from, to);
    if (renamed !== text) vaultStore().write(path, renamed, hash);
  });
}

/**
 * Changes what a task is called. Its file is called so, too, as far as it can be; where it can't, or where the note has a
 * title already, that has the words as they were typed. A first heading that was the title changes with it.
 */
export function renameTask(path: string, text: string): void {
  const title = text.trim();
  const before = tasksByPath.peek().get(path)?.title ?? fileStem(path);
  if (title === '' || title === before) return;
  batch(() => {
    const hasTitle = hasIndexedTitle(path);
    const target = hasTitle ? path : pathForTitle(path, title);
    if ((hasTitle || fileStem(target) !== title) && !setTaskField(path, 'title', title)) {
      offerToCopy(title);
      return;
    }
    const current = pathAfter(path, () => renamePath(path, baseName(target)));
    if (current === target) renameHeading(current, before, title);
    bumpTaskRevision();
  });
}
