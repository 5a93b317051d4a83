import { computed, type ReadonlySignal, signal } from '@preact/signals';

/** The files to choose from: any, pictures, tables in files of their own, or saved views. */
export type FileNeed = 'path' | 'image' | 'sheet' | 'base';

interface FilePick {
  readonly need: FileNeed;
  readonly resolve: (path: string | null) => void;
}

const pending = signal<FilePick | null>(null);

/** The question on the screen, or null. */
export const pendingFilePick: ReadonlySignal<FilePick | null> = pending;

export const filePickerOpen: ReadonlySignal<boolean> = computed(() => pending.value !== null);

/** Asks for a file of the vault and gives its path; null when the person thinks better of it or something newer asks. */
export function chooseFile(need: FileNeed): Promise<string | null> {
  answerFilePick(null);
  return new Promise((resolve) => {
    pending.value = { need, resolve };
  });
}

/** Answers the open question, if there is one. It is over by then: whoever waits may ask the next. */
export function answerFilePick(path: string | null): void {
  const pick = pending.peek();
  pending.value = null;
  pick?.resolve(path);
}

export function cancelFilePick(): void {
  answerFilePick(null);
}
