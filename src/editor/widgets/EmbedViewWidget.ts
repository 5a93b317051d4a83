import { type EditorView, ViewPlugin, type ViewUpdate } from '@codemirror/view';
import { widgetClass } from '../preview/previewClasses';
import { hasRevisionEffect } from '../preview/revisionEffect';
import { type Embed, type EmbedView, embedViewOf } from './embedViews';
import { previewRevisions } from './previewRevisions';
import { SourceWidget } from './SourceWidget';

interface DrawnView {
  readonly editor: EditorView;
  readonly end: () => void;
}

/** By element, since an equal widget may take an element over. */
const drawnViews = new WeakMap<HTMLElement, DrawnView>();

const mostKept = 20;

/**
 * The views that were scrolled out of sight stay drawn for whoever scrolls back: on a phone, a saved view takes several
 * frames. That ends when the vault changes or somebody writes, since each of them would be worked out anew.
 */
class KeptViews {
  private readonly kept = new Map<HTMLElement, EmbedViewWidget>();
  private isOver = false;

  constructor(private readonly editor: EditorView) {}

  update({ focusChanged, transactions }: ViewUpdate): void {
    if (focusChanged || hasRevisionEffect(transactions)) this.endAll();
  }

  destroy(): void {
    this.isOver = true;
    this.endAll();
  }

  keep(element: HTMLElement, widget: EmbedViewWidget): void {
    const { dom } = this.editor;
    // What is being typed in a cell is written when its view ends.
    if (this.isOver || dom.contains(dom.ownerDocument.activeElement)) {
      endView(element);
      return;
    }
    this.kept.set(element, widget);
    const [oldest] = this.kept.keys();
    if (oldest && this.kept.size > mostKept) this.end(oldest);
  }

  take(widget: EmbedViewWidget): HTMLElement | null {
    for (const [element, known] of this.kept) {
      if (known.eq(widget) && this.kept.delete(element)) return element;
    }
    return null;
  }

  private end(element: HTMLElement): void {
    this.kept.delete(element);
    endView(element);
  }

  private endAll(): void {
    for (const element of this.kept.keys()) this.end(element);
  }
}

/** Has an editor keep the views of features that were scrolled out of sight. */
export const keptViews = ViewPlugin.fromClass(KeptViews);

function endView(element: HTMLElement): void {
  drawnViews.get(element)?.end();
  drawnViews.delete(element);
}

/** A file or fence that a feature shows in a note. */
export class EmbedViewWidget extends SourceWidget {
  constructor(
    private readonly view: EmbedView,
    private readonly embed: Embed,
  ) {
    const { kind, path, text, anchor, notePath } = embed;
    super([view, kind, path, text, anchor, notePath, view.isLive || previewRevisions.vault]);
  }

  toDOM(editor: EditorView): HTMLElement {
    const known = editor.plugin(keptViews)?.take(this);
    if (known) return known;
    const element = document.createElement('div');
    element.className = widgetClass.view;
    drawnViews.set(element, { editor, end: this.view.draw(element, this.embed, editor) });
    return element;
  }

  override updateDOM(element: HTMLElement, editor: EditorView, from: this): boolean {
    return from.view === this.view && (this.view.redraw?.(element, this.embed, editor) ?? false);
  }

  override ignoreEvent(event: Event): boolean {
    return this.view.keepsEvent?.(event) ?? true;
  }

  override destroy(element: HTMLElement): void {
    const kept = drawnViews.get(element)?.editor.plugin(keptViews);
    if (kept) kept.keep(element, this);
    else endView(element);
  }
}

/** Makes the widget of a fence with this word, where a feature shows such fences. */
export function fenceViewWidget(word: string): ((text: string, notePath: string) => EmbedViewWidget) | null {
  const view = embedViewOf({ kind: word, path: null });
  if (!view) return null;
  return (text, notePath) => new EmbedViewWidget(view, { kind: word, path: null, text, anchor: null, notePath });
}
