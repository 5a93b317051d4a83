/*
 * Hands a leaf on to the view that shows its text: the target becomes a path or a folder.
 */
import { CodeView } from '../components/code/CodeView';
import { FolderPage } from '../components/folderPage/FolderPage';
import { NoteEditorLeaf } from '../components/notePane/NoteEditorLeaf';
import type { ScreenProps } from './Screen';

export function NoteScreen({ leafId, target, initialView }: ScreenProps) {
  return <NoteEditorLeaf leafId={leafId} path={target} initialView={initialView} />;
}

export function FolderScreen({ leafId, target, initialView }: ScreenProps) {
  return <FolderPage leafId={leafId} folder={target} initialView={initialView} />;
}

/**
 * The leaf's id serves as the mount id here; shown and not focusable are fixed, whatever the leaf.
 */
export function CodeScreen({ leafId, target, initialView }: ScreenProps) {
  return <CodeView path={target} mountId={leafId} initialView={initialView} shown focusable={false} />;
}
