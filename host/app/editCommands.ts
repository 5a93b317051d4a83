import { computed } from '@preact/signals';
import { contentPage } from './contentPage';
import { openPlace } from './openPlace';

/** A button of the edit bar. */
export interface EditCommand {
  /** As the page knows it. */
  readonly name: string;
  readonly label: string;
  readonly icon: string;
}

/** In groups, what is used most first. */
export const editCommands: readonly (readonly EditCommand[])[] = [
  [
    { name: 'undo', label: 'Undo', icon: 'undo' },
    { name: 'redo', label: 'Redo', icon: 'redo' },
  ],
  [
    { name: 'outdent', label: 'Less indented', icon: 'outdent' },
    { name: 'indent', label: 'More indented', icon: 'indent' },
  ],
  [{ name: 'find', label: 'Find', icon: 'search' }],
];

const textSurfaces = ['markdown', 'folder', 'code'];

/** Whether a text is open, which takes commands. */
export const hasText = computed(() => {
  const place = openPlace.value;
  return place?.kind === 'screen' && textSurfaces.includes(place.surface);
});

export function runCommand(name: string): void {
  contentPage.peek()?.command(name);
}
