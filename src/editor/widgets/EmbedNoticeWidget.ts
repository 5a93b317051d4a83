import type { EditorView } from '@codemirror/view';
import { embedClass } from '../preview/previewClasses';
import { SourceWidget } from './SourceWidget';

/** What stands where an embed can't be shown: "image not found: cat.png". */
export function noticeSpan(message: string, target: string): HTMLSpanElement {
  const notice = document.createElement('span');
  notice.className = embedClass.notice;
  notice.textContent = `${message}: ${target}`;
  return notice;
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
    const box = document.createElement(this.block ? 'div' : 'span');
    box.className = `${embedClass.embed} ${this.kind}`;
    box.dataset.target = this.target;
    box.append(noticeSpan(this.message, this.target));
    return box;
  }
}
