import type { HostOptions, Person, SetUpArea, TypedPush } from './host';
import type { NoteIndex } from './index/noteIndex';
import type { Vault } from './vault';

/** What the methods of every area work with. */
export interface HostContext {
  readonly vault: Vault;
  readonly index: NoteIndex;
  readonly options: HostOptions;
  /** Tells every open page. */
  readonly push: TypedPush;
  /** The page whose method is running. Ask before the first `await`. */
  readonly caller: () => Caller;
}

/** One open page as the areas see it. The same object while it is open, so it can be the key of a map. */
export interface Caller {
  readonly person: Person;
  readonly userId: string;
  readonly notSetUp: readonly SetUpArea[];
  /** Tells this page only. */
  readonly push: TypedPush;
  /** For each time that the page can't be reached any more, for a while or for good. */
  readonly onAway: (listener: () => void) => void;
}
