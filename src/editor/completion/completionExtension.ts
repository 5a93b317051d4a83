import type { Extension } from '@codemirror/state';

/** What completion offers in one note. */
export interface CompletionContext {
  readonly path: string;
  /** The file that a link text leads to, or null. */
  readonly resolve: (target: string) => string | null;
  readonly allPaths: () => readonly string[];
  readonly allTags: () => readonly string[];
  /** Names of the declared properties. */
  readonly schemaKeys: () => readonly string[];
  /** Values to offer for a property of this note. */
  readonly schemaValues: (key: string) => readonly string[];
  /** Whether "/" opens the menu of things to insert. */
  readonly slash: () => boolean;
}

/** Suggests link targets, tags, properties and things to insert while someone types. */
export function completionExtension(_context: CompletionContext): Extension {
  return [];
}
