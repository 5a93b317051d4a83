import type { EditorView, Rect } from '@codemirror/view';
import { newElement } from '../../shared/html/newElement';
import { actOnPress } from '../../shared/icons/iconButton';
import { KeyedWidget, TextStandIn } from '../text/KeyedWidget';
import { footnoteIndex, footnoteKey } from './footnotes';

/*
 * Each of these is an element without width in the line, which gives the caret its place, and within it the text that is
 * seen, which stands aside and takes no room.
 */

/** Whether a mark stands before or behind the text that it marks. */
export type MarkSide = 'open' | 'close';

function markElement(className: string, text: string): HTMLElement {
  return newElement('span', { className, ariaHidden: 'true' }, '', newElement('span', {}, text));
}

/** The caret stands at one edge of the element, as high as the text around it. */
function caretAt(element: HTMLElement, edge: 'left' | 'right'): Rect {
  const rect = element.getBoundingClientRect();
  return { left: rect[edge], right: rect[edge], top: rect.top, bottom: rect.bottom };
}

/** Stands for text that nobody sees. */
export class HiddenText extends TextStandIn {
  constructor() {
    super([]);
  }

  override toDOM(): HTMLElement {
    return newElement('span', { className: 'orvu-hidden' }, '');
  }
}

/** "#", ">" and fences, which hang before the text of their line. */
export class RailMarker extends TextStandIn {
  constructor(readonly text: string) {
    super([text]);
  }

  override toDOM(): HTMLElement {
    return markElement('orvu-mk-rail', this.text);
  }

  override coordsAt(element: HTMLElement): Rect {
    return caretAt(element, 'right');
  }
}

/** "**", "[[" and other marks within a line. */
export class InlineMark extends TextStandIn {
  constructor(
    readonly text: string,
    readonly side: MarkSide,
  ) {
    super([text, side]);
  }

  override toDOM(): HTMLElement {
    const element = markElement('orvu-mk-in', this.text);
    element.dataset.mk = this.side;
    return element;
  }

  override coordsAt(element: HTMLElement): Rect {
    return caretAt(element, this.side === 'open' ? 'right' : 'left');
  }
}

/** What hangs before a list item: its dot or number, and the mark that makes it an item. */
export class ListGlyph extends TextStandIn {
  constructor(
    readonly glyph: string,
    readonly source: string,
  ) {
    super([glyph, source]);
  }

  override toDOM(): HTMLElement {
    const element = newElement('span', { className: 'orvu-li-mark' }, '');
    if (this.glyph) element.append(newElement('span', { className: 'orvu-li-mark-glyph' }, this.glyph));
    element.append(markElement('orvu-li-mark-src', this.source));
    return element;
  }

  override coordsAt(element: HTMLElement): Rect {
    return caretAt(element, 'right');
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
    const className = `orvu-fn-ref${this.definition === null ? ' is-missing' : ''}`;
    const title = this.definition ?? 'No definition';
    const element = newElement('sup', { className, role: 'link', title }, this.id);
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
