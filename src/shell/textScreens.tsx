import { folderNotePath } from '../bridge/paths';
import { CodeView } from '../components/code/CodeView';
import { NotePane } from '../components/notePane/NotePane';
import type { ScreenProps } from './Screen';

// What `orvuContent` does with the open text. It comes with the screens: see `editorScript`.
export { flushEditor } from '../editor/autosave/autosave';
export { keepMine } from '../editor/autosave/keepMine';
export { renderDiagrams } from '../editor/diagrams/keptDiagrams';
export { keepCursorInView } from '../editor/noteEditor/keepCursorInView';
export { warmUpNote } from '../editor/noteEditor/warmUpNote';
export { command } from './editorCommands';
export { insertFile } from './insertFile';
export { revealHeading, viewState } from './noteView';

export function NoteScreen({ leafId, target, initialView }: ScreenProps) {
  return <NotePane key={target} leafId={leafId} path={target} initialView={initialView} />;
}

/** The page of a folder is the note that has its name. The vault itself has none. */
export function FolderScreen({ leafId, target, initialView }: ScreenProps) {
  const path = folderNotePath(target);
  return path && <NotePane key={path} leafId={leafId} path={path} folder={target} initialView={initialView} />;
}

export function CodeScreen({ leafId, target }: ScreenProps) {
  return <CodeView path={target} mountId={leafId} shown focusable={false} />;
}
