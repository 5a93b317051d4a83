import { computed } from '@preact/signals';
import { contentPage } from './contentPage';
import { currentRoute } from './currentRoute';
import { nodeAt } from './fileRows';
import { pictureQuestion } from './pictureChoice';
import { snapshot } from './snapshot';
import { startNextLine, startTyping } from './typing';

/** A button of the edit bar, or an entry of the menu. */
export interface EditCommand {
  /** As the page knows it. */
  readonly name: string;
  readonly label: string;
  readonly icon: string;
  /** Makes whole lines something, which a second press takes away. */
  readonly ofLines?: true;
  /** For what the app does itself, in place of a command of the page. */
  readonly run?: () => void;
}

type Groups = readonly (readonly EditCommand[])[];

const history: readonly EditCommand[] = [
  { name: 'undo', label: 'Undo', icon: 'undo' },
  { name: 'redo', label: 'Redo', icon: 'redo' },
];
const indentation: readonly EditCommand[] = [
  { name: 'outdent', label: 'Less indented', icon: 'outdent' },
  { name: 'indent', label: 'More indented', icon: 'indent' },
];
const search: readonly EditCommand[] = [{ name: 'find', label: 'Find', icon: 'search' }];

/** What is used most comes first: on a phone the rest has to be scrolled to. */
const groupsOfNotes: Groups = [
  history,
  [
    { name: 'bold', label: 'Bold', icon: 'bold' },
    { name: 'italic', label: 'Italic', icon: 'italic' },
  ],
  [
    { name: 'task', label: 'Task', icon: 'list-todo', ofLines: true },
    { name: 'bullet', label: 'List', icon: 'list', ofLines: true },
    ...indentation,
    { name: 'ordered', label: 'Numbered list', icon: 'list-ordered', ofLines: true },
  ],
  [
    { name: 'link', label: 'Link', icon: 'link' },
    { name: 'picture', label: 'Picture', icon: 'image', run: askForPicture },
  ],
  [
    { name: 'highlight', label: 'Highlight', icon: 'highlighter' },
    { name: 'strike', label: 'Strikethrough', icon: 'strikethrough' },
    { name: 'code', label: 'Code', icon: 'code' },
  ],
  [
    { name: 'h1', label: 'Heading 1', icon: 'heading-1', ofLines: true },
    { name: 'h2', label: 'Heading 2', icon: 'heading-2', ofLines: true },
    { name: 'h3', label: 'Heading 3', icon: 'heading-3', ofLines: true },
    { name: 'quote', label: 'Quote', icon: 'quote', ofLines: true },
  ],
  [{ name: 'toggleFold', label: 'Fold or unfold here', icon: 'fold-vertical' }],
  search,
];

const groupsOfCode: Groups = [history, indentation, search];

/** They don't change the text, and so are there for whoever reads, too. */
const folds: readonly EditCommand[] = [
  { name: 'foldHeadings', label: 'Fold headings', icon: 'heading' },
  { name: 'foldCallouts', label: 'Fold callouts', icon: 'circle-alert' },
  { name: 'unfoldAll', label: 'Unfold everything', icon: 'unfold-vertical' },
];

const openSurface = computed(() => {
  const route = currentRoute.value;
  return route?.kind === 'screen' ? route.surface : null;
});

const isNote = computed(() => openSurface.value === 'markdown' || openSurface.value === 'folder');

/** For whoever writes, in groups. None unless a text is open. */
export const editCommands = computed<Groups>(() => {
  if (isNote.value) return groupsOfNotes;
  return openSurface.value === 'code' ? groupsOfCode : [];
});

/** For the whole of an open text. A folder may have none yet. */
export const textCommands = computed<readonly EditCommand[]>(() => {
  const isFolderAlone =
    openSurface.value === 'folder' && !nodeAt(snapshot.value?.root ?? [], currentRoute.value?.path ?? '')?.fn;
  if (isFolderAlone) return [];
  if (isNote.value) return [...search, ...folds];
  return openSurface.value === 'code' ? search : [];
});

function askForPicture(): void {
  const use = (path: string) => {
    // The dialog hands the focus back as it goes, and only then can the text keep it.
    requestAnimationFrame(startTyping);
    if (!contentPage.peek()?.insertFile(path, true)) throw new Error(`There is no place for ${path} at the caret`);
    // Beside the caret stands the link, and not the picture.
    startNextLine();
  };
  pictureQuestion.value = { title: 'Picture', use };
}

export function runCommand({ name, ofLines, run }: EditCommand): void {
  if (run) {
    run();
    return;
  }
  const page = contentPage.peek();
  // It does nothing where the lines are so already.
  if (page?.command(name) === false && ofLines) page.command('paragraph');
}
