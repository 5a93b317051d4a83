import type { Extension } from '@codemirror/state';

export interface StylerOptions {
  /** Asked at every use. */
  readonly enabled: () => boolean;
}

/** A bar over the selected text with its formats, and their keys. */
export function stylerExtension(_options: StylerOptions): Extension {
  return [];
}
