import { errorText } from '../../bridge/hostErrors';
import type { ReconcileResult } from '../../bridge/records/vault';
import { vaultStore } from '../../bridge/vaultStore';
import { rebaseChanges } from '../../shared/text/rebaseChanges';
import type { AutosaveSession, SaveResult } from './AutosaveSession';
import type { CoeditHooks } from './coeditHooks';
import { type FileVersion, readVersion } from './openText';

/**
 * Brings editor and file together after the file has changed, or may have. "clean": nothing on the disk that the editor
 * lacks; the editor may still have more than the disk.
 */
export function reconcileWithDisk(session: AutosaveSession): SaveResult {
  const { base, text: mine } = session;
  let disk: FileVersion;
  try {
    disk = readVersion(session.path, base);
  } catch (error) {
    return session.onUnreadable(error);
  }
  if (disk === base && !session.isHalted) return { status: 'clean' };
  if (disk.text === mine) {
    session.adopt(disk);
    return { status: 'clean' };
  }
  if (disk.text === base.text) {
    session.base = disk;
    return { status: 'clean' };
  }
  const live = session.hooks?.active() ? session.hooks : null;
  if (live?.known(disk.text)) {
    session.moveBase(disk);
    return { status: 'clean' };
  }

  let answer: ReconcileResult;
  try {
    const diskIsNewer = disk.savedAt > base.savedAt;
    answer = vaultStore().reconcile(session.path, base.text, mine, disk.text, diskIsNewer, 'external');
  } catch (error) {
    return session.cannotReconcile(errorText(error));
  }
  const joined = live && answer.kind !== 'unchanged' ? joinLive(session, disk, live) : null;
  return joined ?? follow(session, disk, answer);
}

/** The same for a text that others write, too: they get what the disk brings. Null when the edits overlap. */
function joinLive(session: AutosaveSession, disk: FileVersion, live: CoeditHooks): SaveResult | null {
  const changes = rebaseChanges(session.base.text, session.text, disk.text);
  if (!changes) return null;
  live.apply(changes);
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
      session.apply(answer.theirs, 'disk');
      session.adopt({ ...disk, text: answer.theirs });
      return { status: 'swapped' };
    case 'merged':
      session.apply(answer.merged, 'edit');
      session.growFrom(disk);
      return { status: 'merged' };
    case 'conflict':
      return session.onConflict(disk);
    default:
      return session.cannotReconcile('the host answered something unknown');
  }
}
