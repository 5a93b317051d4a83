/** What a note is opened for. */
export interface NoteArrival {
  readonly path: string;
  /** The heading or block that a link named. */
  readonly anchor?: string;
  /** It was just made, and is to be written in there. Headings come before its start. */
  readonly writeAt?: 'start' | 'end';
}

let expected: NoteArrival | null = null;

/** Call it before the host is asked to open the note. */
export function expectNote(arrival: NoteArrival): void {
  expected = arrival;
}

/** What the note is opened for that opens now; null when somebody just wants to see it. Forgotten by this. */
export function takeNoteArrival(path: string): NoteArrival | null {
  const arrival = expected?.path === path ? expected : null;
  expected = null;
  return arrival;
}
