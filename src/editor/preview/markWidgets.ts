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

/** Stands for text that nobody sees. */
export class HiddenText extends WidgetType {
  override toDOM(): HTMLElement {
    return textElement('orvu-hidden', '');
  }

  override ignoreEvent(): boolean {
    return false;
  }
}

/** Stands for a mark of the source. `decorationCache` has one for each look. */
class MarkWidget extends WidgetType {
  constructor(
    private readonly draw: () => HTMLElement,
    private readonly caretEdge: 'left' | 'right' = 'right',
  ) {
    super();
  }

  override toDOM(): HTMLElement {
    return this.draw();
  }

  /** The caret stands at one edge of the element, as high as the text around it. */
  override coordsAt(element: HTMLElement): Rect {
    const { [this.caretEdge]: edge, top, bottom } = element.getBoundingClientRect();
    return { left: edge, right: edge, top, bottom };
  }

  override ignoreEvent(): boolean {
    return false;
  }
}

/** "#", ">" and fences, which hang before the text of their line. */
export function railMarker(text: string): WidgetType {
  return new MarkWidget(() => markElement('orvu-mk-rail', text));
}

/** "**", "[[" and other marks within a line. */
export function inlineMark(text: string, side: MarkSide): WidgetType {
  const draw = () => {
    const element = markElement('orvu-mk-in', text);
    element.dataset.mk = side;
    return element;
  };
  return new MarkWidget(draw, side === 'open' ? 'right' : 'left');
}

/** What hangs before a list item: its dot or number, and the mark that makes it an item. */
export function listGlyph(glyph: string, source: string): WidgetType {
  return new MarkWidget(() => {
    const element = textElement('orvu-li-mark', '');
    if (glyph) element.append(textElement('orvu-li-mark-glyph', glyph));
    element.append(markElement('orvu-li-mark-src', source));
    return element;
  });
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
