/** What a note is opened for. */
export interface NoteArrival {
  readonly path: string;
  /** The heading or block that a link named. */
  readonly anchor?: string;
  /** It was just made, and is to be written in there. Headings come before its start. */
  readonly writeAt?: 'start' | 'end';
  /** The second of its recording to listen from. */
  readonly seconds?: number;
}

let expected: NoteArrival | null = null;

/** Call it before the host is asked to open the note. */
export function expectNote(arrival: NoteArrival): void {
  expected = arrival;
}

/** What the note is opened for; null when somebody just wants to see it. */
export function noteArrival(path: string): NoteArrival | null {
  return expected?.path === path ? expected : null;
}

/**
 * For the note that opens now. Its arrival holds until somebody taps or types there, since a host may mount a note twice.
 * That of any other note is forgotten.
 */
export function takeNoteArrival(path: string): NoteArrival | null {
  expected = noteArrival(path);
  if (expected) for (const type of ['pointerdown', 'keydown']) addEventListener(type, forget, { capture: true });
  return expected;
}

function forget(): void {
  expected = null;
  for (const type of ['pointerdown', 'keydown']) removeEventListener(type, forget, { capture: true });
}
