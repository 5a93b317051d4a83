import type { Extension } from '@codemirror/state';
import type { AutosaveOptions } from '../autosave/AutosaveSession';
import { autosaveSession } from '../autosave/autosave';
import { spellcheckCompartment } from '../setup/compartments';

type MakeExtension = (path: string) => Extension;

const added: MakeExtension[] = [];

/** Gives every note editor that opens from now on one more extension, made for the note's path. */
export function addNoteExtension(extension: MakeExtension): void {
  added.push(extension);
}

/** What makes a text editor the editor of a note. The order counts: what comes first gets keys and changes first. */
export function noteExtensions(autosave: AutosaveOptions): Extension {
  return [spellcheckCompartment.of([]), autosaveSession(autosave), added.map((extension) => extension(autosave.path))];
}
