import { BoundedCache } from '../../shared/boundedCache';

const fileLimit = 20;

/** By path, the last versions that closed editors of shared notes had on the disk, newest first. */
export const pastVersions = new BoundedCache<string, readonly string[]>(fileLimit);
