import { batch } from '@preact/signals';
import { vaultStore } from '../../bridge/vaultStore';
import { localIsoTimestamp } from '../../shared/dates/dateStamps';
import { dirName, fileStem } from '../../shared/pathParts';
import { taskTitleFromText } from '../../shared/text/fileTitles';
import { setFrontmatterLine, splitFrontmatter } from '../../shared/text/frontmatterText';
import { yamlScalar } from '../../shared/text/yamlScalar';
import { showNewItemIn } from '../files/createFiles';
import { fileOperation } from '../files/fileOperation';
import { createAtFreePath } from '../files/newFile';
import { seedNoteText } from '../files/seedNoteText';
import { preferences } from '../settings/preferences';
import { invalidatePropertyTypes } from '../vault/revisions';
import { nextTaskId } from './taskIds';
import { bumpTaskRevision } from './taskMap';
import { initialStatus, taskVocabularyCached } from './taskVocabulary';

/** `stem` is what the file is called: where that isn't the title, the title stands in the note as it was typed. */
function newTaskText(folder: string, title: string, stem: string, id: string | null): string {
  const vocabulary = taskVocabularyCached();
  const priority = vocabulary.priority[Math.floor((vocabulary.priority.length - 1) / 2)];
  let text = seedNoteText(folder, title);
  if (stem !== title) text = setFrontmatterLine(text, 'title', yamlScalar(title), true);
  text = setFrontmatterLine(text, 'dateCreated', localIsoTimestamp(), false);
  for (const [key, value] of Object.entries({ priority, status: initialStatus(vocabulary), id }))
    if (value) text = setFrontmatterLine(text, key, yamlScalar(value), false);
  text = setFrontmatterLine(text, 'type', 'task', true);
  if (/^\s*#\s/.test(splitFrontmatter(text)?.body ?? text)) return text;
  return `${text}${text.endsWith('\n') ? '' : '\n'}\n# ${title}\n`;
}

/** Makes a task's note without opening it, and answers its path. A failure is the vault's error, and gives null. */
function writeNewTaskNote(folder: string, title: string, id: string | null): string | null {
  return fileOperation(() => {
    const path = createAtFreePath(folder, taskTitleFromText(title), '.md', (free) =>
      vaultStore().write(free, newTaskText(folder, title, fileStem(free), id), ''),
    );
    batch(() => {
      showNewItemIn(folder);
      invalidatePropertyTypes();
    });
    return path;
  });
}

/** Makes a task's note with the folder's next id. Everything that makes tasks does it by this. Null after a failure. */
export function createTaskNote(folder: string, title: string): string | null {
  const path = writeNewTaskNote(folder, title, nextTaskId(folder));
  if (path !== null) bumpTaskRevision([path]);
  return path;
}

/** Where tasks go that are made from lines of a note. The template may hold "{{folder}}" and "{{note}}". */
export function inlineTaskFolder(template: string, notePath: string, fallback: string): string {
  return (template.trim() === '' ? fallback : template)
    .replace(/\{\{(folder|note)\}\}/g, (_, name) => (name === 'folder' ? dirName(notePath) : fileStem(notePath)))
    .split('/')
    .map((segment) => segment.trim())
    .filter((segment) => !['', '.', '..'].includes(segment))
    .join('/');
}

/** Makes a task for a line of a note. */
export function quickCreateTaskInline(notePath: string, title: string): string | null {
  const { taskInlineFolder, taskFolder } = preferences.peek();
  return createTaskNote(inlineTaskFolder(taskInlineFolder, notePath, taskFolder), title);
}
