import { computed } from '@preact/signals';
import { contentPage } from './contentPage';
import { openPlace } from './openPlace';

/** A button of the edit bar: a glyph, or a short text where that says more. */
export interface EditCommand {
  /** As the page knows it. */
  readonly name: string;
  readonly label: string;
  readonly icon?: string;
  readonly text?: string;
  /** Makes sense in code, too. */
  readonly inCode?: boolean;
}

/** In groups, what is used most first. */
export const editCommands: readonly (readonly EditCommand[])[] = [
  [
    { name: 'undo', label: 'Undo', icon: 'undo', inCode: true },
    { name: 'redo', label: 'Redo', icon: 'redo', inCode: true },
  ],
  [
    { name: 'task', label: 'Task', icon: 'square-check' },
    { name: 'bullet', label: 'List', icon: 'list' },
    { name: 'ordered', label: 'Numbered list', text: '1.' },
    { name: 'outdent', label: 'Less indented', icon: 'outdent', inCode: true },
    { name: 'indent', label: 'More indented', icon: 'indent', inCode: true },
  ],
  [
    { name: 'bold', label: 'Bold', icon: 'bold' },
    { name: 'italic', label: 'Italic', icon: 'italic' },
    { name: 'highlight', label: 'Highlight', icon: 'highlighter' },
    { name: 'strike', label: 'Struck through', icon: 'strikethrough' },
    { name: 'code', label: 'Code', icon: 'code' },
    { name: 'link', label: 'Link', icon: 'link' },
  ],
  [
    { name: 'h1', label: 'Large heading', text: 'H1' },
    { name: 'h2', label: 'Heading', text: 'H2' },
    { name: 'h3', label: 'Small heading', text: 'H3' },
    { name: 'paragraph', label: 'Plain text', icon: 'type' },
    { name: 'quote', label: 'Quote', icon: 'quote' },
  ],
  [{ name: 'toggleFold', label: 'Fold here', icon: 'chevrons-down-up' }],
];

/** What kind of text can take commands now. A page without commands takes none. */
export const textPlace = computed<'note' | 'code' | null>(() => {
  const place = openPlace.value;
  if (place?.kind !== 'screen' || !contentPage.value?.command) return null;
  if (place.surface === 'code') return 'code';
  return place.surface === 'markdown' || place.surface === 'folder' ? 'note' : null;
});

export function runCommand(name: string): void {
  contentPage.peek()?.command?.(name);
}
