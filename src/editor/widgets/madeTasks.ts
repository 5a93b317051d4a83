import { invertedEffects } from '@codemirror/commands';
import { type Extension, StateEffect } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { vaultStore } from '../../bridge/vaultStore';
import { refreshTree } from '../../bridge/vaultTree';
import { withFallback } from '../../shared/withFallback';
import { fileOperation } from '../../state/files/fileOperation';
import { moveToTrash } from '../../state/files/moveFiles';
import { writeIfMissing } from '../../state/files/newFile';

interface TaskNote {
  readonly path: string;
  readonly text: string;
  readonly isMade: boolean;
}

const taskNoteEffect = StateEffect.define<TaskNote>();

/** Goes with the edit that puts the link to a new task's note into a line. */
export function madeTask(path: string): StateEffect<unknown> {
  // Without its text, the note stays where the edit is undone.
  const text = withFallback(() => vaultStore().readText(path), '');
  return taskNoteEffect.of({ path, text, isMade: true });
}

function follow({ path, text, isMade }: TaskNote): void {
  fileOperation(() => {
    if (isMade) {
      if (writeIfMissing(path, text)) refreshTree();
    } else if (vaultStore().exists(path) && vaultStore().readText(path) === text) moveToTrash(path);
  });
}

/** Undoing the edit that made a task's note takes the note back, too, unless it was written in since. Redoing makes it again. */
export const madeTasks: Extension = [
  invertedEffects.of(({ effects }) =>
    effects.flatMap((effect) =>
      effect.is(taskNoteEffect) ? [taskNoteEffect.of({ ...effect.value, isMade: !effect.value.isMade })] : [],
    ),
  ),
  EditorView.updateListener.of(({ transactions }) => {
    for (const tr of transactions) {
      if (!tr.isUserEvent('undo') && !tr.isUserEvent('redo')) continue;
      for (const effect of tr.effects) if (effect.is(taskNoteEffect)) follow(effect.value);
    }
  }),
];
