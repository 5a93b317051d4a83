import { Decoration, type Rect, WidgetType } from '@codemirror/view';
import { caretAt } from './markWidgets';

/**
 * An element around another one that holds text. The outer has no width and keeps the place in the line, the inner stands
 * where it likes. Of two marks with the same range, the one that includes its start is the outer.
 */
export function textInFrame(
  frameClass: string,
  textClass: string,
  reach: { readonly inclusiveEnd?: boolean } = {},
): readonly Decoration[] {
  return [
    Decoration.mark({ ...reach, class: frameClass, inclusiveStart: true }),
    Decoration.mark({ ...reach, class: textClass }),
  ];
}

/** Where text stands that is set aside: over what follows it, or in a line that has no other text. */
export type AsidePlace = 'over' | 'afterMark' | 'inLine';

const frames: Readonly<Record<AsidePlace, string>> = {
  over: 'orvu-aside',
  afterMark: 'orvu-aside mod-after-mark',
  inLine: 'orvu-aside mod-in-line',
};

const textClass = (isOpen: boolean) => (isOpen ? 'orvu-aside-text is-open' : 'orvu-aside-text');

/**
 * Source that takes no room where it is shown, as text that can be written on. The words behind it can't meanwhile: text
 * that stands elsewhere would end their line for the browser, which then rebuilds it while a keyboard composes.
 */
export function asideText(place: AsidePlace, isOpen: boolean): readonly Decoration[] {
  return textInFrame(frames[place], textClass(isOpen), { inclusiveEnd: true });
}

/** The same as a picture of the text. */
export class Aside extends WidgetType {
  constructor(
    private readonly text: string,
    private readonly place: AsidePlace,
    private readonly isOpen: boolean,
  ) {
    super();
  }

  override eq({ text, place, isOpen }: Aside): boolean {
    return text === this.text && place === this.place && isOpen === this.isOpen;
  }

  override toDOM(): HTMLElement {
    const element = document.createElement('span');
    element.className = frames[this.place];
    element.ariaHidden = 'true';
    const text = document.createElement('span');
    text.className = textClass(this.isOpen);
    text.append(this.text);
    element.append(text);
    return element;
  }

  override coordsAt(element: HTMLElement): Rect {
    return caretAt(element, 'left');
  }

  override ignoreEvent(): boolean {
    return false;
  }
}
