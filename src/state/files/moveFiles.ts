import { errorText, withoutKinds } from '../../bridge/hostErrors';
import { noteNameOf } from '../../bridge/noteNames';
import { folderNotePath } from '../../bridge/paths';
import { finishSharedFolderMove, moveSharedFolder } from '../../bridge/services/account';
import { vaultStore } from '../../bridge/vaultStore';
import { folderPathSet, refreshTree } from '../../bridge/vaultTree';
import { askForNewName, isItemName } from '../../shared/dialog/askForName';
import { baseName, dirName, isAtOrUnder, joinPath, movedPath } from '../../shared/pathParts';
import { toast, toastError, toastIfFails } from '../../shared/toast/toast';
import { folderNoteOf } from '../explorer/folderListing';
import { forgetLayoutPaths } from '../explorer/layoutPaths';
import { selectedTreePath } from '../explorer/treeState';
import { refreshSharing } from '../sharing/refreshSharing';
import { planSharedFolderMoves } from '../sharing/sharedFolderRules';
import { spaceAtPrefix, spaces } from '../sharing/sharedFolders';
import { fileOperation } from './fileOperation';
import { isTaken } from './newFile';
import { notifyPathMoved, notifyPathTrashed, preparePathMove } from './pathMoves';

/** The path that an item gets in a folder. Null when it lies there already, or the folder lies in it. */
export function moveTargetPath(path: string, folder: string): string | null {
  const name = baseName(path);
  return name === '' || isAtOrUnder(folder, path) || folder === dirName(path) ? null : joinPath(folder, name);
}

/** Moves a file or folder, but never over another. */
function moveTo(from: string, to: string): void {
  if (isTaken(to, from)) throw new Error(`${to} exists already`);
  vaultStore().movePath(from, to);
}

function move(from: string, to: string): void {
  moveTo(from, to);
  notifyPathMoved(from, to);
}

function toastSharingFailure(error: unknown): void {
  toastError(errorText(error).replace(/^[a-z][a-z0-9_]*: /, ''));
}

async function moveShared(from: string, to: string, moveFiles: () => boolean): Promise<boolean> {
  const ticket: unknown = await moveSharedFolder(from, to);
  const hasMoved = moveFiles();
  if (ticket !== null) await finishSharedFolderMove(ticket, hasMoved).catch(toastSharingFailure);
  await refreshSharing();
  return hasMoved;
}

interface PlannedMoveOptions {
  readonly onFailed?: (() => void) | undefined;
  /** Whether it takes another back, as a toast has offered. */
  readonly isUndo?: boolean;
}

/**
 * Runs the steps of a move once what is open there is saved, unless shared folders stand against it. False when it failed,
 * which the user has been told then.
 */
function plannedMove(
  from: string,
  to: string,
  steps: () => void,
  { onFailed, isUndo = false }: PlannedMoveOptions,
): boolean | Promise<boolean> {
  const work = () => {
    preparePathMove(from);
    steps();
  };
  const moveFiles = () => {
    const hasMoved = isUndo ? toastIfFails(work) : fileOperation(work) !== null;
    if (!hasMoved) onFailed?.();
    return hasMoved;
  };
  const plan = planSharedFolderMoves(spaces.peek(), from, to, (path) => folderPathSet.peek().has(path));
  if ('refused' in plan) {
    toastError(plan.refused);
    onFailed?.();
    return false;
  }
  if (plan.moves.length === 0) return moveFiles();
  return moveShared(from, to, moveFiles).catch((error) => {
    toastSharingFailure(error);
    onFailed?.();
    return false;
  });
}

/** Moves a file or folder, and offers the way back; "" is the vault's root. False when that failed. */
export function moveIntoFolder(path: string, folder: string, isUndo = false): boolean | Promise<boolean> {
  const target = moveTargetPath(path, folder);
  if (target === null) return true;
  const steps = () => {
    move(path, target);
    refreshTree();
    const moveBack = () => moveIntoFolder(target, dirName(path), true);
    toast(`Moved ${baseName(path)} to ${folder || 'the vault root'}`, { label: 'Undo', run: moveBack });
  };
  return plannedMove(path, target, steps, { isUndo });
}

/**
 * Renames a file or folder; a folder's own note is renamed with it. What is no name, or no new one, does nothing.
 * The user is told of a failure, with the name that was typed, before `onFailed` is called.
 */
export function renamePath(path: string, newName: string, onFailed?: () => void): void {
  const name = newName.trim();
  if (!isItemName(name) || name === baseName(path)) return;
  const target = joinPath(dirName(path), name);
  const steps = () => {
    // Only now: saving may just have made the note.
    const note = spaceAtPrefix(path) ? null : folderNoteOf(path);
    const renamedNote = folderNotePath(target);
    if (note && renamedNote && isTaken(joinPath(path, baseName(renamedNote)), note))
      throw new Error(`${baseName(path)} holds a note called ${baseName(renamedNote)} already`);
    try {
      move(path, target);
    } catch (error) {
      throw new Error(`“${noteNameOf(name)}” was not written: ${withoutKinds(errorText(error))}`);
    }
    try {
      if (note && renamedNote) move(movedPath(note, path, target), renamedNote);
    } finally {
      refreshTree();
    }
    selectedTreePath.value = target;
  };
  void plannedMove(path, target, steps, { onFailed });
}

/** Asks for a new name of a file or folder, and gives it that. */
export async function askToRename(path: string): Promise<void> {
  const isFolder = folderPathSet.peek().has(path);
  const isTakenBeside = (name: string) => isTaken(joinPath(dirName(path), name), path);
  const name = await askForNewName({ name: baseName(path), isFolder, isTaken: isTakenBeside });
  if (name !== null) renamePath(path, name);
}

/** Something that was deleted. */
interface Trashed {
  readonly path: string;
  /** Puts it where it was, with its icon, cover and pins. */
  readonly putBack: () => void;
}

/** Puts a file or folder into the vault's trash, with what was typed last. Throws a refusal. */
export function moveToTrash(path: string): Trashed {
  preparePathMove(path);
  const trashed = vaultStore().trash(path);
  const recallLayout = forgetLayoutPaths(path);
  notifyPathTrashed(path);
  refreshTree();
  const putBack = () => {
    moveTo(trashed, path);
    refreshTree();
    recallLayout();
  };
  return { path: trashed, putBack };
}

/** Puts a file or folder into the vault's trash, and tells the user how it went. No list shows the trash, so the way back is offered at once. */
export function trashPath(path: string): void {
  fileOperation(() => {
    const { path: trashed, putBack } = moveToTrash(path);
    toast(`Moved ${baseName(path)} to ${trashed}`, { label: 'Undo', run: () => toastIfFails(putBack) });
  });
}
