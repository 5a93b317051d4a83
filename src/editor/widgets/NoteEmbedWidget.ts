import type { EditorView } from '@codemirror/view';
import { errorText, withoutKinds } from '../../bridge/hostErrors';
import type { CleanHtml } from '../../shared/html/cleanHtml';
import { showHtml } from '../../shared/html/HtmlContent';
import { newElement } from '../../shared/html/newElement';
import { fillDiagrams } from '../diagrams/fillDiagram';
import { embedClass, widgetClass } from '../preview/previewClasses';
import { noticeSpan } from './EmbedNoticeWidget';
import { sliceEmbedSection } from './embedSection';
import { SourceWidget } from './SourceWidget';

type RenderNote = (path: string) => CleanHtml;
type MountNote = (element: HTMLElement, path: string) => (() => void) | null;

/** What ends the editor in an embed. By element, since an equal widget may take an element over. */
const releases = new WeakMap<HTMLElement, () => void>();

/** A note inside a note: as an editor of its own where `mount` gives one, else as text to read. */
export class NoteEmbedWidget extends SourceWidget {
  constructor(
    private readonly path: string,
    private readonly anchor: string | null,
    private readonly target: string,
    private readonly block: boolean,
    gen: number,
    private readonly render: RenderNote,
    private readonly mount: MountNote | null,
  ) {
    super([path, anchor, target, block, gen, mount === null]);
  }

  override prefetch(): void {
    this.render(this.path);
  }

  toDOM(view: EditorView): HTMLElement {
    const box = newElement(this.block ? 'div' : 'span', { className: embedClass.embed });
    box.dataset.target = this.target;
    box.dataset.path = this.path;
    if (!this.mountEditor(box)) this.showRendered(box);
    view.requestMeasure();
    return box;
  }

  private mountEditor(box: HTMLElement): boolean {
    if (!this.mount) return false;
    box.classList.add(widgetClass.embedLive);
    box.contentEditable = 'false';
    const release = this.mount(box, this.path);
    if (release) {
      releases.set(box, release);
      return true;
    }
    box.classList.remove(widgetClass.embedLive);
    box.removeAttribute('contenteditable');
    return false;
  }

  private showRendered(box: HTMLElement): void {
    try {
      const html = this.render(this.path);
      // Until CodeMirror takes the box back, nothing in it loads: the pictures of other sections never do.
      document.implementation.createHTMLDocument('').adoptNode(box);
      showHtml(box, html);
    } catch (error) {
      this.showNotice(box, withoutKinds(errorText(error)));
      return;
    }
    const section = this.anchor && sliceEmbedSection(box, this.anchor);
    if (section) box.replaceChildren(...section);
    else if (this.anchor) this.showNotice(box, 'embed anchor not found');
    fillDiagrams(box);
  }

  private showNotice(box: HTMLElement, message: string): void {
    box.classList.add(embedClass.missing);
    box.replaceChildren(noticeSpan(message, this.target));
  }

  /** The editor inside has its own use for taps and keys, also for those on the notes that it shows in turn. */
  override ignoreEvent({ target, currentTarget: asking }: Event): boolean {
    const live = target instanceof Element ? target.closest(`.${widgetClass.embedLive}`) : null;
    return live !== null && !(asking instanceof Node && live.contains(asking));
  }

  override destroy(box: HTMLElement): void {
    releases.get(box)?.();
    releases.delete(box);
  }
}
