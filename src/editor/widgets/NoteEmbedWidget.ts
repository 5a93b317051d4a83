import { type EditorView, WidgetType } from '@codemirror/view';
import type { CleanHtml } from '../../shared/html/cleanHtml';

type RenderNote = (path: string) => CleanHtml;
type MountNote = (element: HTMLElement, path: string) => (() => void) | null;

/** A note inside a note: as an editor of its own where `mount` gives one, else as text to read. */
export class NoteEmbedWidget extends WidgetType {
  constructor(
    private readonly path: string,
    private readonly anchor: string | null,
    private readonly target: string,
    private readonly block: boolean,
    private readonly gen: number,
    private readonly render: RenderNote,
    private readonly mount: MountNote | null,
  ) {
    super();
  }

  override eq(other: NoteEmbedWidget): boolean {
    return (
      other.path === this.path &&
      other.anchor === this.anchor &&
      other.target === this.target &&
      other.block === this.block &&
      other.gen === this.gen &&
      (other.mount === null) === (this.mount === null)
    );
  }

  toDOM(_view: EditorView): HTMLElement {
    this.render(this.path);
    return document.createElement(this.block ? 'div' : 'span');
  }
}
