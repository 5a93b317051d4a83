import { type EditorView, type Rect, WidgetType } from '@codemirror/view';
import { actOnPress } from '../../shared/icons/iconButton';
import { KeyedWidget } from '../text/KeyedWidget';
import { footnoteIndex, footnoteKey } from './footnotes';

/*
 * Each of these is an element without width in the line, which gives the caret its place, and within it the text that is
 * seen, which stands aside and takes no room.
 */

/** Whether a mark stands before or behind the text that it marks. */
export type MarkSide = 'open' | 'close';

function textElement(className: string, text: string): HTMLElement {
  const element = document.createElement('span');
  element.className = className;
  element.append(text);
  return element;
}

function markElement(className: string, text: string): HTMLElement {
  const element = textElement(className, '');
  element.ariaHidden = 'true';
  const inner = document.createElement('span');
  inner.append(text);
  element.append(inner);
  return element;
}

/** The caret stands at one edge of the element, as high as the text around it. */
function caretAt(element: HTMLElement, edge: 'left' | 'right'): Rect {
  const rect = element.getBoundingClientRect();
  return { left: rect[edge], right: rect[edge], top: rect.top, bottom: rect.bottom };
}

/** Stands for text that nobody sees. */
export class HiddenText extends WidgetType {
  override eq(): boolean {
    return true;
  }

  override toDOM(): HTMLElement {
    return textElement('orvu-hidden', '');
  }

  override ignoreEvent(): boolean {
    return false;
  }
}

/** "#", ">" and fences, which hang before the text of their line. */
export class RailMarker extends WidgetType {
  constructor(readonly text: string) {
    super();
  }

  override eq({ text }: RailMarker): boolean {
    return text === this.text;
  }

  override toDOM(): HTMLElement {
    return markElement('orvu-mk-rail', this.text);
  }

  override coordsAt(element: HTMLElement): Rect {
    return caretAt(element, 'right');
  }

  override ignoreEvent(): boolean {
    return false;
  }
}

/** "**", "[[" and other marks within a line. */
export class InlineMark extends WidgetType {
  constructor(
    readonly text: string,
    readonly side: MarkSide,
  ) {
    super();
  }

  override eq({ text, side }: InlineMark): boolean {
    return text === this.text && side === this.side;
  }

  override toDOM(): HTMLElement {
    const element = markElement('orvu-mk-in', this.text);
    element.dataset.mk = this.side;
    return element;
  }

  override coordsAt(element: HTMLElement): Rect {
    return caretAt(element, this.side === 'open' ? 'right' : 'left');
  }

  override ignoreEvent(): boolean {
    return false;
  }
}

/** What hangs before a list item: its dot or number, and the mark that makes it an item. */
export class ListGlyph extends WidgetType {
  constructor(
    readonly glyph: string,
    readonly source: string,
  ) {
    super();
  }

  override eq({ glyph, source }: ListGlyph): boolean {
    return glyph === this.glyph && source === this.source;
  }

  override toDOM(): HTMLElement {
    const element = textElement('orvu-li-mark', '');
    if (this.glyph) element.append(textElement('orvu-li-mark-glyph', this.glyph));
    element.append(markElement('orvu-li-mark-src', this.source));
    return element;
  }

  override coordsAt(element: HTMLElement): Rect {
    return caretAt(element, 'right');
  }

  override ignoreEvent(): boolean {
    return false;
  }
}

/** A small raised number that leads to its footnote. */
export class FootnoteRef extends KeyedWidget {
  constructor(
    readonly id: string,
    /** The footnote's text; null when the note has none of this name. */
    readonly definition: string | null,
  ) {
    super([id, definition]);
  }

  override toDOM(view: EditorView): HTMLElement {
    const element = document.createElement('sup');
    element.className = `orvu-fn-ref${this.definition === null ? ' is-missing' : ''}`;
    element.role = 'link';
    element.title = this.definition ?? 'No definition';
    element.append(this.id);
    actOnPress(element, () => showFootnote(view, this.id));
    return element;
  }
}

function showFootnote(view: EditorView, id: string): void {
  const { doc } = view.state;
  const place = footnoteIndex(doc).get(footnoteKey(id));
  if (!place) return;
  const anchor = doc.line(place.line).from + place.textFrom;
  view.dispatch({ selection: { anchor }, scrollIntoView: true, userEvent: 'select' });
  view.focus();
}
