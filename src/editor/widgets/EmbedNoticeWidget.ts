import { WidgetType } from '@codemirror/view';
import { embedClass } from '../preview/previewClasses';

/** What stands where an embed can't be shown: "image not found: cat.png". */
export function noticeSpan(message: string, target: string): HTMLSpanElement {
  const notice = document.createElement('span');
  notice.className = embedClass.notice;
  notice.textContent = `${message}: ${target}`;
  return notice;
}

/** An embed that shows nothing but a notice. */
export class EmbedNoticeWidget extends WidgetType {
  constructor(
    private readonly kind: typeof embedClass.unresolved | typeof embedClass.missing,
    private readonly message: string,
    private readonly target: string,
    private readonly block: boolean,
  ) {
    super();
  }

  override eq(other: EmbedNoticeWidget): boolean {
    return (
      other.kind === this.kind &&
      other.message === this.message &&
      other.target === this.target &&
      other.block === this.block
    );
  }

  toDOM(): HTMLElement {
    const box = document.createElement(this.block ? 'div' : 'span');
    box.className = `${embedClass.embed} ${this.kind}`;
    box.dataset.target = this.target;
    box.append(noticeSpan(this.message, this.target));
    return box;
  }
}
