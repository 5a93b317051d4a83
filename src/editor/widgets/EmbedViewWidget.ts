import type { EditorView } from '@codemirror/view';
import { newElement } from '../../shared/html/newElement';
import { widgetClass } from '../preview/previewClasses';
import { type Embed, type EmbedView, embedViewOf } from './embedViews';
import { previewRevisions } from './previewRevisions';
import { SourceWidget } from './SourceWidget';

/** What ends a view. By element, since an equal widget may take an element over. */
const endings = new WeakMap<HTMLElement, () => void>();

/** A file or fence that a feature shows in a note. */
export class EmbedViewWidget extends SourceWidget {
  constructor(
    private readonly view: EmbedView,
    private readonly embed: Embed,
  ) {
    const { kind, path, text, anchor, notePath } = embed;
    super([view, kind, path, text, anchor, notePath, view.isLive || previewRevisions.vault]);
  }

  override prefetch(): void {
    this.view.prefetch?.(this.embed);
  }

  toDOM(editor: EditorView): HTMLElement {
    const element = newElement('div', { className: widgetClass.view });
    endings.set(element, this.view.draw(element, this.embed, editor));
    return element;
  }

  override updateDOM(element: HTMLElement, editor: EditorView, from: this): boolean {
    return from.view === this.view && (this.view.redraw?.(element, this.embed, editor) ?? false);
  }

  override ignoreEvent(event: Event): boolean {
    return this.view.keepsEvent?.(event) ?? true;
  }

  override destroy(element: HTMLElement): void {
    endings.get(element)?.();
    endings.delete(element);
  }
}

/** Makes the widget of a fence with this word, where a feature shows such fences. */
export function fenceViewWidget(word: string): ((text: string, notePath: string) => EmbedViewWidget) | null {
  const view = embedViewOf({ kind: word, path: null });
  if (!view) return null;
  return (text, notePath) => new EmbedViewWidget(view, { kind: word, path: null, text, anchor: null, notePath });
}
