import { canvasPattern } from '../bridge/fileKind';
import { confirm } from '../shared/dialog/dialogState';
import { linkAnchor, linkTargetPath } from '../shared/text/linkText';
import { queueCanvasFocusFromLink } from './boardFocus';
import { fileOperation } from './files/fileOperation';
import { createNoteFromLink } from './files/linkedNotes';
import { openFile } from './navigate';
import { expectNote } from './noteArrival';
import { openUrl } from './openUrl';
import { linkedFolder, resolveLinkTarget } from './vault/linkTargets';

/** How a link of a note is followed. */
export interface LinkNavigation {
  /** The target doesn't exist yet. */
  readonly create: boolean;
  /** The target is a web address. */
  readonly external: boolean;
  /** Keys that were held. */
  readonly mods: { readonly mod: boolean; readonly alt: boolean; readonly shift: boolean };
}

async function offerToCreate(target: string, from?: string): Promise<void> {
  const body = `${linkTargetPath(target, from)} does not exist yet. Create it?`;
  if (await confirm({ title: 'Create note', body, confirmLabel: 'Create' })) {
    fileOperation(() => createNoteFromLink(target, from));
  }
}

/** Opens what a link names that stands in the note `from`. */
export function followNoteLink(target: string, { create, external }: LinkNavigation, from?: string): void {
  if (external) {
    openUrl(target);
    return;
  }
  const folder = create ? linkedFolder(target, from) : null;
  if (folder !== null) {
    openFile(folder, { kind: 'folder' });
    return;
  }
  if (create) {
    void offerToCreate(target, from);
    return;
  }
  const path = resolveLinkTarget(target, from) ?? linkTargetPath(target, from);
  queueCanvasFocusFromLink(target, path);
  const anchor = linkAnchor(target);
  // The "#" may be part of the path.
  const namesPlace = anchor !== '' && !linkAnchor(path).startsWith(anchor);
  if (namesPlace && !canvasPattern.test(path)) expectNote({ path, anchor });
  openFile(path);
}
