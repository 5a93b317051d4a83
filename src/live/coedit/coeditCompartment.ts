import { Compartment } from '@codemirror/state';

/** Part of every note editor: empty, until a session binds the editor to a shared text. */
export const coeditCompartment = new Compartment();
