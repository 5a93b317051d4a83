import {
  accessSync,
  closeSync,
  constants,
  fchmodSync,
  fchownSync,
  fsyncSync,
  openSync,
  renameSync,
  rmSync,
  type Stats,
  statSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join } from 'node:path';
import { errorCode } from './diskErrors';

const unfinished = /^\.orvu-\d+-\d+\.tmp$/;
const anHour = 3_600_000;
let written = 0;

/**
 * Changes a file in one step: the new bytes lie on the disk under another name first and then take the place of the old
 * ones. A crash at any moment leaves one or the other. `lastCheck` runs right before that step.
 */
export function replaceFile(place: string, bytes: Uint8Array, lastCheck?: () => void): void {
  const old = statSync(place, { throwIfNoEntry: false });
  if (old) mustBeWritable(place, old);
  const temporary = join(dirname(place), `.orvu-${process.pid}-${written++}.tmp`);
  try {
    const file = openSync(temporary, 'wx');
    try {
      writeFileSync(file, bytes);
      if (old) keepRights(file, old);
      fsyncSync(file);
    } finally {
      closeSync(file);
    }
    lastCheck?.();
    renameSync(temporary, place);
  } catch (error) {
    rmSync(temporary, { force: true });
    throw error;
  }
}

/** Takes away what a crash left behind. Younger ones may belong to somebody who writes right now. */
export function removeUnfinished(folder: string, names: readonly string[]): void {
  for (const name of names) {
    if (!unfinished.test(name)) continue;
    const place = join(folder, name);
    try {
      if (Date.now() - statSync(place).mtimeMs > anHour) rmSync(place);
    } catch {
      // Hidden as it is, it may as well stay.
    }
  }
}

/** A file can be replaced in a writable folder even when it is locked itself; that isn't what its owner meant. */
function mustBeWritable(place: string, { mode }: Stats): void {
  accessSync(place, constants.W_OK);
  if ((mode & 0o222) === 0) throw Object.assign(new Error('write-protected'), { code: 'EACCES' });
}

function keepRights(file: number, { mode, uid, gid }: Stats): void {
  try {
    if (uid !== process.getuid?.() || gid !== process.getgid?.()) fchownSync(file, uid, gid);
  } catch (error) {
    // Only the system's administrator may give files away.
    if (errorCode(error) !== 'EPERM') throw error;
  }
  fchmodSync(file, mode & 0o7777);
}
