import { Compartment } from '@codemirror/state';

/** Whether the text can be changed: the read-only and the editable flag. */
export const editableCompartment = new Compartment();

/** The language that the text is read as. */
export const languageCompartment = new Compartment();

/** What the caller of `createEditor` brought along. */
export const extensionsCompartment = new Compartment();

/** The editor's own undo history with its keys. Empty while several people write and a shared history undoes. */
export const historyCompartment = new Compartment();

/** How the system's keyboard helps in a note: spelling, corrections, capitals. */
export const spellcheckCompartment = new Compartment();
