import type { EditorView } from '@codemirror/view';
import type { FileVersion } from './fileVersion';
import type { OpenedText } from './openText';

/** How autosave reaches the text that several people write together. Live editing fills this in for each editor it binds. */
export interface CoeditHooks {
  /** Whether others are reached at this moment. */
  active(): boolean;
  /** Whether the shared text has had exactly this content before; with `since`, after that one. */
  known(text: string, since?: string): boolean;
  /**
   * Fetches what the others have written up to now, and runs `onAnswered` when it is here or the text has become known. False,
   * and nothing runs, when there is nobody to ask. Of several who find the same text, the first is to merge it.
   */
  askOthers?(text: string, since: string | undefined, onAnswered: (isFirst: boolean) => void): boolean;
  /** Tells the others that this content is known. One that was only joined with another one is known when that is. */
  remember(text: string, joinedWith?: string): void;
  /** Joins the editor's text, or the last one that it had, with one that has grown from `base`. Null when they overlap. */
  merge(base: FileVersion, mine: string, theirs: string): string | null;
  /** Changes the shared text to this one. The editor has followed when this returns. */
  apply(text: string): void;
  /** Ends the current step of the shared undo history. */
  stopCapturing(): void;
}

/** The room of an editor that is bound to no shared text at the moment. */
export interface AbsentRoom {
  /** Whether the editor is about to be bound, again or for the first time. */
  isExpected(): boolean;
  /**
   * Joins two texts that have grown from one, and may have more in common that came through the room. Null when they overlap,
   * or nobody else has written in the editor.
   */
  merge(base: string, mine: string, theirs: string): string | null;
  /** The editor closes. True when another one has its text, and saves it. */
  takeOver(opened: OpenedText): boolean;
}

const absentRooms = new WeakMap<EditorView, AbsentRoom>();

export function setAbsentRoom(view: EditorView, room: AbsentRoom): void {
  absentRooms.set(view, room);
}

export function absentRoomOf(view: EditorView): AbsentRoom | undefined {
  return absentRooms.get(view);
}

const bindings = new WeakMap<EditorView, CoeditHooks>();

/** Binds an editor to a shared text, or with null to none. */
export function setCollabBinding(view: EditorView, hooks: CoeditHooks | null): void {
  if (hooks) bindings.set(view, hooks);
  else bindings.delete(view);
}

export function collabBindingOf(view: EditorView): CoeditHooks | undefined {
  return bindings.get(view);
}
