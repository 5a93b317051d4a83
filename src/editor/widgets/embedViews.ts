import type { EditorView } from '@codemirror/view';

/** What a feature is to show: a file, or the text of a fence in a note. */
export interface Embed {
  /** The file's extension or the fence's word, in lower case. */
  readonly kind: string;
  /** The file's path; null for a fence. */
  readonly path: string | null;
  /** Of a fence. */
  readonly text: string;
  /** The place in the file that is shown first. */
  readonly anchor: string | null;
  /** The note that holds it; null on a board. */
  readonly notePath: string | null;
}

export interface EmbedView {
  /** Whether it hears of changed files itself. Any other is drawn anew when the vault has changed. */
  readonly isLive: boolean;
  /** Asks the host, in a pause, what drawing will ask it. `Prefetcher` keeps the answers. */
  readonly prefetch?: (embed: Embed) => void;
  /** Draws into an empty element and answers what ends it. `editor` is the one around it, if any. */
  readonly draw: (element: HTMLElement, embed: Embed, editor: EditorView | null) => () => void;
  /** Shows a changed fence in the element that showed it before. False when it has to be drawn anew. */
  readonly redraw?: (element: HTMLElement, embed: Embed, editor: EditorView | null) => boolean;
  /** Whether the editor around it leaves an event alone. Without it, all of them. */
  readonly keepsEvent?: (event: Event) => boolean;
}

const fileViews = new Map<string, EmbedView>();
const fenceViews = new Map<string, EmbedView>();

/** Called by the start function of a feature: it shows files of these extensions, and fences of these words. */
export function registerEmbedView(
  view: EmbedView,
  kinds: { files?: readonly string[]; fences?: readonly string[] },
): void {
  for (const extension of kinds.files ?? []) fileViews.set(extension, view);
  for (const word of kinds.fences ?? []) fenceViews.set(word, view);
}

/** Who shows this, or null when nobody does. */
export function embedViewOf({ path, kind }: Pick<Embed, 'path' | 'kind'>): EmbedView | null {
  return (path === null ? fenceViews : fileViews).get(kind) ?? null;
}
