import { signal } from '@preact/signals';

const drafts = signal<ReadonlyMap<string, string>>(new Map());

/** What was typed into a line for new tasks and not entered: it is there again when the line is. Follows changes. */
export function lineDraft(key: string): string {
  return drafts.value.get(key) ?? '';
}

export function setLineDraft(key: string, text: string): void {
  const others = [...drafts.peek()].filter(([other]) => other !== key);
  drafts.value = new Map(text === '' ? others : [...others, [key, text]]);
}
