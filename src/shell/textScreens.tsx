import { folderNotePath } from '../bridge/paths';
import { CodeView } from '../components/code/CodeView';
import { NotePane } from '../components/notePane/NotePane';
import type { ScreenProps } from './Screen';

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
