import type { HostOptions } from './host';
import type { NoteIndex } from './index/noteIndex';
import type { Vault } from './vault';

/** What the methods of every area work with. */
export interface HostContext {
  readonly vault: Vault;
  readonly index: NoteIndex;
  readonly options: HostOptions;
}
