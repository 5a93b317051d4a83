import type { EditorView, Panel } from '@codemirror/view';

/** The find-and-replace bar over an editor. */
export class FindPanel implements Panel {
  readonly dom = document.createElement('div');
  readonly top = true;

  constructor(readonly view: EditorView) {
    this.dom.className = 'orvu-find';
  }
}

export function createFindPanel(view: EditorView): Panel {
  return new FindPanel(view);
}
