import { randomUUID } from 'node:crypto';
import {
  accessSync,
  close,
  closeSync,
  constants,
  fchmodSync,
  fchownSync,
  fstatSync,
  fsync,
  fsyncSync,
  open,
  openSync,
  renameSync,
  rmSync,
  type Stats,
  statSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join } from 'node:path';
import { errorCode } from './diskErrors';

const unfinished = /^\.orvu-[\da-f-]+\.tmp$/;
const anHour = 3_600_000;

/**
 * Changes a file in one step: the new bytes lie on the disk under another name first and then take the place of the old
 * ones. A crash at any moment leaves one or the other. `lastCheck` runs right before that step. Answers what the disk
 * says of exactly these bytes, whoever writes after them.
 */
export function replaceFile(place: string, bytes: Uint8Array, lastCheck?: () => void): Stats {
  const old = statSync(place, { throwIfNoEntry: false });
  if (old) mustBeWritable(place, old);
  const temporary = join(dirname(place), `.orvu-${randomUUID()}.tmp`);
  try {
    const file = openSync(temporary, 'wx');
    let written: Stats;
    try {
      writeFileSync(file, bytes);
      if (old) keepRights(file, old);
      fsyncSync(file);
      written = fstatSync(file);
    } finally {
      closeSync(file);
    }
    lastCheck?.();
    renameSync(temporary, place);
    settleNames(dirname(place));
    return written;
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
  const made = fstatSync(file);
  // Only the system's administrator may give files away, but whoever belongs to a group may give them to it.
  if (made.uid !== uid || made.gid !== gid) tryOwner(file, uid, gid) || tryOwner(file, made.uid, gid);
  fchmodSync(file, mode & 0o7777);
}

function tryOwner(file: number, uid: number, gid: number): boolean {
  try {
    fchownSync(file, uid, gid);
    return true;
  } catch (error) {
    if (errorCode(error) !== 'EPERM') throw error;
    return false;
  }
}

const unsettled = new Set<string>();
const settleMs = 100;

/** Has the disk keep which file has which name: a power cut soon after could bring the old one back. Nobody waits for it. */
function settleNames(folder: string): void {
  if (unsettled.size === 0) setTimeout(settle, settleMs);
  unsettled.add(folder);
}

function settle(): void {
  for (const folder of unsettled) {
    open(folder, 'r', (failed, file) => {
      if (!failed) fsync(file, () => close(file));
    });
  }
  unsettled.clear();
}
