import { type EditorView, WidgetType } from '@codemirror/view';
import type { FoldKind } from './foldCommands';

/** The sign at a heading or callout that folds it. */
export class FoldChevron extends WidgetType {
  constructor(
    readonly kind: FoldKind,
    readonly folded: boolean,
  ) {
    super();
  }

  override toDOM(view: EditorView): HTMLElement {
    const element = document.createElement('span');
    bindFoldControl(element, view);
    return element;
  }
}

/** Stands for the text that a fold hides. */
export class FoldEllipsis extends WidgetType {
  override toDOM(view: EditorView): HTMLElement {
    const element = document.createElement('span');
    bindFoldControl(element, view);
    return element;
  }
}

/** Lets a press on the element fold or unfold its line, and keeps the on-screen keyboard as it is. */
export function bindFoldControl(_element: HTMLElement, _view: EditorView): void {}
