import { WidgetType } from '@codemirror/view';

/** A web address by the name of its page, in a line or as a card of its own. */
export class UrlChipWidget extends WidgetType {
  constructor(
    private readonly url: string,
    private readonly card: boolean,
    private readonly linkGen: number,
  ) {
    super();
  }

  override eq(other: UrlChipWidget): boolean {
    return other.url === this.url && other.card === this.card && other.linkGen === this.linkGen;
  }

  toDOM(): HTMLElement {
    return document.createElement('a');
  }
}
