import type { EditorState, Extension, Range, Text } from '@codemirror/state';
import { Decoration, EditorView, ViewPlugin, WidgetType } from '@codemirror/view';
import type { TextRange } from '../text/lineRanges';
import type { BlockWidgetHost } from './BlockWidgetHost';

/** A construct whose source is shown for now. What stands below the source takes the room that the drawing had. */
export interface KeptPlace extends TextRange {
  /** Of the drawing, in pixels; null for one that was never seen. */
  readonly height: number | null;
  /** What stays drawn below the source. */
  readonly drawing: BlockWidgetHost | null;
}

/** A drawing below its source may shrink to this part of its size: nobody could read a smaller one. */
const leastScale = 0.4;
const usualLineHeight = 26;

/** Fills a kept place below the source. */
class PlaceFiller extends WidgetType {
  constructor(
    private readonly place: KeptPlace,
    private readonly lines: number,
  ) {
    super();
  }

  override eq({ place: { height, drawing } }: PlaceFiller): boolean {
    return height === this.place.height && drawing === this.place.drawing;
  }

  override get estimatedHeight(): number {
    const { height, drawing } = this.place;
    if (height === null) return drawing?.estimatedHeight ?? 0;
    return roomFor(this.place, usualLineHeight * this.lines);
  }

  toDOM(view: EditorView): HTMLElement {
    const element = document.createElement('div');
    element.className = 'orvu-w-place';
    const { drawing } = this.place;
    if (drawing) element.append(drawing.toDOM(view));
    setRoom(element, this.place, this.estimatedHeight);
    return element;
  }

  override ignoreEvent(event: Event): boolean {
    return this.place.drawing?.ignoreEvent(event) ?? false;
  }

  override destroy({ firstElementChild: box }: HTMLElement): void {
    if (box instanceof HTMLElement) this.place.drawing?.destroy(box);
  }
}

/** What is left for the filler where the source takes so many pixels. */
function roomFor({ height, drawing }: KeptPlace, source: number): number {
  if (height === null) return 0;
  return Math.max(height - source, drawing ? height * leastScale : 0);
}

function setRoom({ style }: HTMLElement, { height }: KeptPlace, room: number): void {
  if (height === null) return;
  style.setProperty('--room', `${room}px`);
  style.setProperty('--scale', `${Math.min(1, room / height)}`);
}

/** Keeps a place with a filler. Null where text follows the construct in its line, or nothing is to be kept. */
export function fillerOf({ doc }: EditorState, place: KeptPlace): Range<Decoration> | null {
  const last = doc.lineAt(place.to);
  if (last.to !== place.to || (place.height === null && !place.drawing)) return null;
  const widget = new PlaceFiller(place, last.number - doc.lineAt(place.from).number + 1);
  const position = fillerPosition(doc, place);
  return Decoration.widget({ widget, side: position > place.to ? -1 : 1, block: true }).range(position);
}

/**
 * Before the line below, if there is one. Whatever stands between the text of a line and its end makes the editor lose that
 * end as soon as somebody writes on the line.
 */
const fillerPosition = (doc: Text, { to }: KeptPlace) => Math.min(to + 1, doc.length);

/** Has each filler take just what its source leaves, before anyone sees it, and while someone writes in the source. */
export function fitFillers(placesOf: (state: EditorState) => readonly KeptPlace[]): Extension {
  const fit = {
    /** What fillers should take that take something else. */
    read(view: EditorView) {
      const fillers = view.contentDOM.querySelectorAll<HTMLElement>(':scope > .orvu-w-place');
      return Array.from(fillers).flatMap((filler) => {
        const position = view.posAtDOM(filler);
        const place = placesOf(view.state).find((kept) => fillerPosition(view.state.doc, kept) === position);
        const source = place && lineAt(view, place.from);
        if (!source) return [];
        const { top, height } = filler.getBoundingClientRect();
        const room = roomFor(place, (top - source.getBoundingClientRect().top) / view.scaleY);
        return Math.abs(room - height / view.scaleY) < 0.5 ? [] : { filler, place, room };
      });
    },
    write(wrong: readonly { filler: HTMLElement; place: KeptPlace; room: number }[], view: EditorView) {
      for (const { filler, place, room } of wrong) setRoom(filler, place, room);
      // Has the editor learn the new heights in the same frame.
      if (wrong.length > 0) view.requestMeasure({ read() {} });
    },
  };
  return [
    ViewPlugin.define((view) => ({
      update({ state }) {
        if (placesOf(state).length > 0) view.requestMeasure(fit);
      },
    })),
    EditorView.baseTheme({
      '.orvu-w-place': { height: 'var(--room)', overflow: 'hidden' },
      '.orvu-w-place > *': { transform: 'scale(var(--scale))', transformOrigin: 'top' },
    }),
  ];
}

function lineAt(view: EditorView, position: number): Element | null {
  const { node } = view.domAtPos(position, 1);
  return (node instanceof Element ? node : node.parentElement)?.closest('.cm-line') ?? null;
}
