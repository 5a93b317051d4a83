import { type EditorView, WidgetType } from '@codemirror/view';

abstract class MediaWidget extends WidgetType {
  constructor(
    protected readonly src: string,
    protected readonly name: string,
  ) {
    super();
  }

  override eq(other: MediaWidget): boolean {
    return other.src === this.src && other.name === this.name;
  }

  /** The player has its own use for taps and keys. */
  override ignoreEvent(): boolean {
    return true;
  }
}

/** A sound with a small player. */
export class AudioWidget extends MediaWidget {
  toDOM(_view: EditorView): HTMLElement {
    return document.createElement('div');
  }
}

export class VideoWidget extends MediaWidget {
  toDOM(_view: EditorView): HTMLElement {
    return document.createElement('div');
  }
}
