import { errorText } from '../../bridge/hostErrors';
import type { ReconcileResult } from '../../bridge/records/vault';
import { vaultStore } from '../../bridge/vaultStore';
import type { AutosaveSession, SaveResult } from './AutosaveSession';
import { type FileVersion, readVersion } from './fileVersion';

/**
 * Brings editor and file together after the file has changed, or may have. "clean": nothing on the disk that the editor
 * lacks; the editor may still have more than the disk. With `mayWait` it can also mean that the session looks again shortly.
 */
export function reconcileWithDisk(session: AutosaveSession, mayWait = false): SaveResult {
  let disk: FileVersion;
  try {
    disk = readVersion(session.path, session.base);
  } catch (error) {
    return session.onUnreadable(error);
  }
  session.onFound();
  return reconcileWith(session, disk, mayWait);
}

/** Brings an editor together with a version of its file that has been read. Answers as `reconcileWithDisk` does. */
export function reconcileWith(session: AutosaveSession, disk: FileVersion, mayWait = false): SaveResult {
  if (disk === session.base && !session.isHalted) return { status: 'clean' };
  if (disk.text === session.text) {
    session.adopt(disk);
    return { status: 'clean' };
  }
  try {
    return mergeVersion(session, disk, mayWait);
  } catch (error) {
    return session.cannotReconcile(errorText(error));
  }
}

function mergeVersion(session: AutosaveSession, disk: FileVersion, mayWait: boolean): SaveResult {
  const live = session.hooks?.active() ? session.hooks : null;
  // The room knows the words of a save that came through by themselves, so it needs no other base.
  if (!live && disk.text !== session.saved) {
    if (mayWait && session.waitsForRoom()) return { status: 'clean' };
    if (!findAncestor(session, disk)) return mergeShared(session, disk) ?? session.onConflict(disk);
  }
  if (disk.text === session.saved) {
    session.base = disk;
    return { status: 'clean' };
  }
  if (live && session.knows(disk, live)) {
    session.moveBase(disk);
    return { status: 'clean' };
  }
  if (mayWait && live && session.waitsFor(disk, live)) return { status: 'clean' };
  return mergeShared(session, disk) ?? follow(session, disk, askHost(session, session.text, disk));
}

/**
 * A save that looked failed may have come through after all. Then the disk's text has grown from that one, as the editor's
 * has, and it becomes the base. False when this can't be told from the texts: a wrong base costs somebody words.
 */
function findAncestor(session: AutosaveSession, disk: FileVersion): boolean {
  const { base, tried } = session;
  const answers = tried.map((text) => (text === disk.text ? 'same' : askHost(session, text, disk).kind));
  const ancestor = tried[answers.indexOf('same')] ?? tried[answers.lastIndexOf('swap')];
  if (ancestor !== undefined) session.base = { ...base, text: ancestor };
  return ancestor !== undefined || !answers.includes('conflict');
}

function askHost({ path, base }: AutosaveSession, mine: string, disk: FileVersion): ReconcileResult {
  return vaultStore().reconcile(path, base.text, mine, disk.text, disk.savedAt > base.savedAt, 'external');
}

/** Merges what the disk brings into a text that others write, or have written. Null when the edits overlap, or nobody has. */
function mergeShared(session: AutosaveSession, disk: FileVersion): SaveResult | null {
  const { hooks, absentRoom, base, text } = session;
  const merged = hooks ? hooks.merge(base, text, disk.text) : absentRoom?.merge(base.text, text, disk.text);
  if (merged === null || merged === undefined) return null;
  session.apply(merged);
  if (session.text === disk.text) {
    session.adopt(disk);
    return { status: 'swapped' };
  }
  session.growFrom(disk);
  return { status: 'merged' };
}

function follow(session: AutosaveSession, disk: FileVersion, answer: ReconcileResult): SaveResult {
  switch (answer.kind) {
    case 'unchanged':
      session.moveBase(disk);
      return { status: 'clean' };
    case 'swap':
      session.apply(answer.theirs);
      session.adopt({ ...disk, text: answer.theirs });
      return { status: 'swapped' };
    case 'merged':
      session.apply(answer.merged, true);
      session.growFrom(disk);
      return { status: 'merged' };
    case 'conflict':
      return session.onConflict(disk);
    default:
      return session.cannotReconcile('the host answered something unknown');
  }
}
