import { type EditorView, WidgetType } from '@codemirror/view';

export interface ImageSize {
  readonly w: number;
  readonly h: number | null;
}

/** The size that an embed names in place of a caption: "320", "320x200". Null for any other text. */
export function parseImageSize(_text: string): ImageSize | null {
  return null;
}

export class ImageWidget extends WidgetType {
  constructor(
    private readonly src: string,
    private readonly alt: string,
    private readonly width: number | null,
    private readonly height: number | null,
    private readonly name: string,
    private readonly block: boolean,
  ) {
    super();
  }

  override eq(other: ImageWidget): boolean {
    return (
      other.src === this.src &&
      other.alt === this.alt &&
      other.width === this.width &&
      other.height === this.height &&
      other.name === this.name &&
      other.block === this.block
    );
  }

  toDOM(_view: EditorView): HTMLElement {
    return document.createElement(this.block ? 'div' : 'span');
  }
}
