import type { EditorState, Extension, Range, Text } from '@codemirror/state';
import { Decoration, EditorView, ViewPlugin, WidgetType } from '@codemirror/view';
import type { TextRange } from '../text/lineRanges';
import type { BlockWidgetHost } from './BlockWidgetHost';

/** A construct whose source is shown for now. Below it stands its drawing, or what is left of the room that it had. */
export interface KeptPlace extends TextRange {
  /** Of the drawing, in pixels; null for one that was never seen. */
  readonly height: number | null;
  /** What stays drawn below the source. */
  readonly drawing: BlockWidgetHost | null;
}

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
    if (drawing) return height ?? drawing.estimatedHeight;
    return roomFor(this.place, usualLineHeight * this.lines);
  }

  toDOM(view: EditorView): HTMLElement {
    const element = document.createElement('div');
    element.className = 'orvu-w-place';
    const { drawing } = this.place;
    if (drawing) element.append(drawing.toDOM(view));
    else setRoom(element, this.estimatedHeight);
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
function roomFor({ height }: KeptPlace, source: number): number {
  return Math.max((height ?? 0) - source, 0);
}

function setRoom({ style }: HTMLElement, room: number): void {
  style.setProperty('--room', `${room}px`);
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

const placeTheme = EditorView.baseTheme({ '.orvu-w-place': { height: 'var(--room, auto)' } });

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
        if (!source || place.drawing) return [];
        const { top, height } = filler.getBoundingClientRect();
        const room = roomFor(place, (top - source.getBoundingClientRect().top) / view.scaleY);
        return Math.abs(room - height / view.scaleY) < 0.5 ? [] : { filler, room };
      });
    },
    write(wrong: readonly { filler: HTMLElement; room: number }[], view: EditorView) {
      for (const { filler, room } of wrong) setRoom(filler, room);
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
    placeTheme,
  ];
}

function lineAt(view: EditorView, position: number): Element | null {
  const { node } = view.domAtPos(position, 1);
  return (node instanceof Element ? node : node.parentElement)?.closest('.cm-line') ?? null;
}
