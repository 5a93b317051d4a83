import { failure } from '../core/failures';

/** What went wrong on the disk, in words for people who never heard of error codes. */
const reasons: Readonly<Record<string, string>> = {
  EACCES: 'there is no permission',
  EPERM: 'there is no permission',
  EROFS: 'the disk is read-only',
  ENOSPC: 'the disk is full',
  EDQUOT: 'the space on this disk is used up',
  ENAMETOOLONG: 'the name is too long',
  EISDIR: 'it is a folder',
  ENOTDIR: 'a part of its path is a file, not a folder',
  EEXIST: 'a part of its path is a file, not a folder',
  ENOENT: 'it is not there any more',
  EXDEV: 'the new place is on another disk',
  EIO: 'the disk reports an error',
};

/** Does something with a file. What fails names the file, what was tried, and why it didn't work. */
export function withDiskErrors<T>(path: string, tried: string, work: () => T): T {
  try {
    return work();
  } catch (error) {
    const code = errorCode(error);
    if (!code) throw error;
    throw failure(`${reasons[code] ?? `the disk says ${code}`}, so ${path || 'the vault'} can't be ${tried}`);
  }
}

/** The system's code of a failed file operation. */
export function errorCode(error: unknown): string | undefined {
  return error instanceof Error && 'code' in error && typeof error.code === 'string' ? error.code : undefined;
}
