import { useLayoutEffect, useState } from 'preact/hooks';
import { folderNotePath } from '../../bridge/paths';
import { stopAll } from '../../shared/stopAll';
import { onPathMoved, onPathTrashed } from '../../state/files/pathMoves';
import { NoteEditorLeaf } from '../notePane/NoteEditorLeaf';
import { FolderItems } from './FolderItems';

interface FolderPageProps {
  readonly leafId: string;
  readonly folder: string;
  /** What `viewState` answered when the page was left. */
  readonly initialView: unknown;
}

/** The page of a folder: the note that has its name, and its items below. The vault itself has none. */
export function FolderPage({ leafId, folder, initialView }: FolderPageProps) {
  const path = folderNotePath(folder);
  const [notesGone, setNotesGone] = useState(0);
  // When the note alone is renamed or deleted, the page stays, and begins a new one.
  useLayoutEffect(() => {
    const onGone = (gone: string) => {
      if (gone === path) setNotesGone((count) => count + 1);
    };
    return stopAll([onPathMoved(onGone), onPathTrashed(onGone)]);
  }, [path]);
  if (path === null) return null;
  return (
    <NoteEditorLeaf
      key={notesGone}
      leafId={leafId}
      path={path}
      folder={folder}
      initialView={initialView}
      below={<FolderItems dir={folder} />}
    />
  );
}
