import { signal } from '@preact/signals';
import { type ComponentType, Fragment, h, type VNode } from 'preact';

/** The page that a part is drawn on. */
export interface NotePartProps {
  /** The note, or the folder of a folder's page. */
  readonly path: string;
  readonly isDir: boolean;
  readonly notePath: string;
}

/**
 * Where a part stands. On the ordinary page: "aboveText", first in the article. With the full head: "headerActions",
 * behind "Add cover"; "headerBar", at the end of that bar; "aboveTitle"; and "scroller", before the cover.
 */
export type NoteSlot = 'aboveText' | 'headerActions' | 'headerBar' | 'aboveTitle' | 'scroller';

/** Something that a feature adds to note pages. */
export interface NotePart {
  readonly slot: NoteSlot;
  /** Rendered on every page that has the slot; it answers null where it has nothing to show. */
  readonly Part: ComponentType<NotePartProps>;
  /** For the slot "scroller": attributes of the scrolling element, `style` as text. May read signals. */
  readonly attributes?: (page: NotePartProps) => Readonly<Record<string, string>>;
}

const parts = signal<readonly NotePart[]>([]);

/** Called by a feature's start function, or later: open pages follow. */
export function registerNotePart(part: NotePart): void {
  parts.value = [...parts.peek(), part];
}

/** The parts of one slot, in the order in which they were registered. */
export function NoteParts({ slot, ...page }: NotePartProps & { readonly slot: NoteSlot }): VNode {
  return h(Fragment, null, ...parts.value.map((part) => part.slot === slot && h(part.Part, page)));
}

/** What the parts set on the scrolling element of a page. */
export function scrollerAttributes(page: NotePartProps): Readonly<Record<string, string>> {
  return Object.fromEntries(parts.value.flatMap(({ attributes }) => Object.entries(attributes?.(page) ?? {})));
}
