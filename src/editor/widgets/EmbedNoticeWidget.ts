import type { EditorView } from '@codemirror/view';
import { newElement } from '../../shared/html/newElement';
import { embedClass } from '../preview/previewClasses';
import { SourceWidget } from './SourceWidget';

/** What stands where an embed can't be shown: "image not found: cat.png". */
export function noticeSpan(message: string, target: string): HTMLSpanElement {
  return newElement('span', { className: embedClass.notice }, `${message}: ${target}`);
}

/** Turns the box of a file that doesn't load into a notice. */
export function showMissing(box: HTMLElement, message: string, name: string, view: EditorView): void {
  box.className = `${embedClass.embed} ${embedClass.missing}`;
  box.replaceChildren(noticeSpan(message, name));
  view.requestMeasure();
}

/** An embed that leads to nothing. */
export class EmbedNoticeWidget extends SourceWidget {
  constructor(
    private readonly kind: typeof embedClass.unresolved | typeof embedClass.missing,
    private readonly message: string,
    private readonly target: string,
    private readonly block: boolean,
  ) {
    super([kind, message, target, block]);
  }

  toDOM(): HTMLElement {
    const className = `${embedClass.embed} ${this.kind}`;
    const box = newElement(this.block ? 'div' : 'span', { className }, noticeSpan(this.message, this.target));
    box.dataset.target = this.target;
    return box;
  }
}
