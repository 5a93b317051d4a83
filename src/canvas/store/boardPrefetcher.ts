import { readVersion } from '../../editor/autosave/fileVersion';
import { Prefetcher } from '../../state/vault/Prefetcher';

/** What the file of a board holds as the board is opened. Notes prefetch those that come into sight next. */
export const boardPrefetcher = new Prefetcher((path: string) => readVersion(path));
