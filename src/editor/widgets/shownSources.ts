import type { EditorState, Extension, Range, Text } from '@codemirror/state';
import { Decoration, EditorView, ViewPlugin, WidgetType } from '@codemirror/view';
import { newElement } from '../../shared/html/newElement';
import type { TextRange } from '../text/lineRanges';
import type { BlockWidgetHost } from './BlockWidgetHost';

/** A construct whose source is shown for now. Below it stands its drawing, or the height that is left of it. */
export interface ShownSource extends TextRange {
  /** Of the drawing, in pixels; null for one that was never seen. */
  readonly height: number | null;
  /** What stays drawn below the source. A picture fits itself into the height that is left there. */
  readonly drawing: BlockWidgetHost | null;
}

/** Whether the filler has a height of its own, and not that of the drawing in it. */
const isFitted = ({ height, drawing }: ShownSource) => !drawing || (drawing.spec.isPicture && height !== null);

const usualLineHeight = 26;

/** Takes what is left of the height of a drawing below its source. */
class HeightFiller extends WidgetType {
  constructor(
    private readonly source: ShownSource,
    private readonly lines: number,
  ) {
    super();
  }

  override eq({ source: { height, drawing } }: HeightFiller): boolean {
    return height === this.source.height && drawing === this.source.drawing;
  }

  override get estimatedHeight(): number {
    const { height, drawing } = this.source;
    if (isFitted(this.source)) return fillerHeight(this.source, usualLineHeight * this.lines);
    return height ?? drawing?.estimatedHeight ?? -1;
  }

  toDOM(view: EditorView): HTMLElement {
    const element = newElement('div', { className: 'orvu-w-filler' });
    const { drawing } = this.source;
    if (isFitted(this.source)) setHeight(element, this.estimatedHeight);
    // The box of a drawing would remember its height here.
    if (drawing) element.append((drawing.spec.isPicture ? drawing.makeWidget(view) : drawing).toDOM(view));
    return element;
  }

  override ignoreEvent(event: Event): boolean {
    return this.source.drawing?.ignoreEvent(event) ?? false;
  }

  override destroy({ firstElementChild: box }: HTMLElement): void {
    if (box instanceof HTMLElement) this.source.drawing?.destroy(box);
  }
}

/** What is left for the filler where the source takes so many pixels. */
function fillerHeight({ height }: ShownSource, sourceHeight: number): number {
  return Math.max((height ?? 0) - sourceHeight, 0);
}

function setHeight({ style }: HTMLElement, height: number): void {
  style.setProperty('--filler-height', `${height}px`);
}

/**
 * The filler that keeps the height of a construct below its source. Null where text follows the construct in its line, or
 * nothing is to be kept.
 */
export function fillerOf({ doc }: EditorState, source: ShownSource): Range<Decoration> | null {
  const last = doc.lineAt(source.to);
  if (last.to !== source.to || (source.height === null && !source.drawing)) return null;
  const widget = new HeightFiller(source, last.number - doc.lineAt(source.from).number + 1);
  const position = fillerPosition(doc, source);
  return Decoration.widget({ widget, side: position > source.to ? -1 : 1, block: true }).range(position);
}

/**
 * Before the line below, if there is one. Whatever stands between the text of a line and its end makes the editor lose that
 * end as soon as somebody writes on the line.
 */
const fillerPosition = (doc: Text, { to }: ShownSource) => Math.min(to + 1, doc.length);

const fillerTheme = EditorView.baseTheme({ '.orvu-w-filler': { height: 'var(--filler-height, auto)' } });

/** Has each filler take just what its source leaves, before anyone sees it, and while someone writes in the source. */
export function fitFillers(sourcesOf: (state: EditorState) => readonly ShownSource[]): Extension {
  const fit = {
    /** What fillers should take that take something else. */
    read(view: EditorView) {
      const fillers = view.contentDOM.querySelectorAll<HTMLElement>(':scope > .orvu-w-filler');
      return Array.from(fillers).flatMap((filler) => {
        const position = view.posAtDOM(filler);
        const source = sourcesOf(view.state).find((shown) => fillerPosition(view.state.doc, shown) === position);
        const firstLine = source && lineAt(view, source.from);
        if (!firstLine || !isFitted(source)) return [];
        const box = filler.getBoundingClientRect();
        const height = fillerHeight(source, (box.top - firstLine.getBoundingClientRect().top) / view.scaleY);
        return Math.abs(height - box.height / view.scaleY) < 0.5 ? [] : { filler, height };
      });
    },
    write(wrong: readonly { filler: HTMLElement; height: number }[], view: EditorView) {
      for (const { filler, height } of wrong) setHeight(filler, height);
      // Has the editor learn the new heights in the same frame.
      if (wrong.length > 0) view.requestMeasure({ read() {} });
    },
  };
  return [
    ViewPlugin.define((view) => ({
      update({ state }) {
        if (sourcesOf(state).length > 0) view.requestMeasure(fit);
      },
    })),
    fillerTheme,
  ];
}

function lineAt(view: EditorView, position: number): Element | null {
  const { node } = view.domAtPos(position, 1);
  return (node instanceof Element ? node : node.parentElement)?.closest('.cm-line') ?? null;
}
