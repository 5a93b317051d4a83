import type { Extension } from '@codemirror/state';
import { type EditorView, ViewPlugin } from '@codemirror/view';
import { cancelHoverPeek, endHover, hoverPreviewWanted, scheduleHoverPeek } from '../../state/peeks/hoverPeeks';
import { linkAtPointer } from './linkTargetAt';

class LinkHover {
  /** The latest move, while a frame is awaited to look at it. */
  private move: MouseEvent | null = null;
  private frame = 0;
  private shownTarget: string | null = null;
  private readonly view: EditorView;

  constructor(view: EditorView) {
    this.view = view;
  }

  moved(event: MouseEvent): void {
    if (!this.move) this.frame = requestAnimationFrame(() => this.look());
    this.move = event;
  }

  left(): void {
    cancelAnimationFrame(this.frame);
    this.move = null;
    this.shownTarget = null;
    endHover();
  }

  destroy(): void {
    cancelAnimationFrame(this.frame);
    if (this.shownTarget !== null) cancelHoverPeek();
  }

  private look(): void {
    const link = this.move && this.view.dom.isConnected ? linkAtPointer(this.move) : null;
    this.move = null;
    if (!link) this.left();
    else if (link.target !== this.shownTarget) {
      this.shownTarget = link.target;
      scheduleHoverPeek(link.kind, link.target, link.rect);
    }
  }
}

/** Opens a peek of the link that the mouse rests on. The events go on to whoever else wants them. */
export function editorHoverPreview(): Extension {
  return ViewPlugin.fromClass(LinkHover, {
    eventObservers: {
      // Not "mousemove", which a browser also sends for a tap.
      pointermove(event) {
        if (event.pointerType !== 'touch' && hoverPreviewWanted(event.metaKey || event.ctrlKey)) this.moved(event);
        else this.left();
      },
      mouseleave() {
        this.left();
      },
    },
  });
}
