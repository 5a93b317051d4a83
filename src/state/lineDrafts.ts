import { signal } from '@preact/signals';
import { patchWorkspaceState, workspaceState } from './workspaceState';

type Drafts = Readonly<Record<string, string>>;

/** Null until one is changed. */
const changed = signal<Drafts | null>(null);

const currentDrafts = (): Drafts => changed.value ?? workspaceState().lineDrafts ?? {};

/**
 * What was typed into a line for something new, and not entered: it is there again when the line is, also after the app
 * was closed. Follows changes.
 */
export function lineDraft(key: string): string {
  return currentDrafts()[key] ?? '';
}

export function setLineDraft(key: string, text: string): void {
  const others = Object.entries(currentDrafts()).filter(([other]) => other !== key);
  const drafts: Drafts = Object.fromEntries(text === '' ? others : [...others, [key, text]]);
  changed.value = drafts;
  patchWorkspaceState({ lineDrafts: Object.keys(drafts).length > 0 ? drafts : undefined });
}
