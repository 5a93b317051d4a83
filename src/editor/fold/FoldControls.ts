import { type EditorView, type Rect, WidgetType } from '@codemirror/view';
import { newElement } from '../../shared/html/newElement';
import { actOnPress, iconElement } from '../../shared/icons/iconButton';
import { KeyedWidget } from '../text/KeyedWidget';
import { type FoldKind, toggleFoldAt } from './foldCommands';

/** An Arabic heading may stand in an English app, so only its own line tells which way it runs. */
const lineDirection = (element: HTMLElement) => getComputedStyle(element.parentElement ?? element).direction;

/** Folded, the sign points to where the text is. */
function pointTo(element: HTMLElement, direction: string): void {
  element.dir = direction;
}

/** The sign at a heading or callout that folds it. */
export class FoldChevron extends KeyedWidget {
  constructor(
    readonly kind: FoldKind,
    readonly folded: boolean,
  ) {
    super([kind, folded]);
  }

  override toDOM(view: EditorView): HTMLElement {
    const className = `orvu-fold orvu-fold-${this.kind}`;
    const element = newElement('span', { className, role: 'button' }, iconElement('chevron-down'));
    this.show(element, view);
    bindFoldControl(element, view);
    return element;
  }

  /** The element stays, and so the sign turns. */
  override updateDOM(element: HTMLElement, view: EditorView, { kind }: FoldChevron): boolean {
    if (kind !== this.kind) return false;
    this.show(element, view);
    return true;
  }

  private show(element: HTMLElement, view: EditorView): void {
    element.dataset.folded = String(this.folded);
    element.ariaExpanded = String(!this.folded);
    element.ariaLabel = this.folded ? 'Unfold' : 'Fold';
    if (this.folded) view.requestMeasure({ read: () => lineDirection(element), write: (dir) => pointTo(element, dir) });
  }

  /** Where the text begins: behind a heading's sign, which hangs in the rail, and before a callout's. */
  override coordsAt(element: HTMLElement): Rect {
    const { left, right, top, bottom } = element.getBoundingClientRect();
    const isLeft = (this.kind === 'callout') === (lineDirection(element) === 'ltr');
    const edge = isLeft ? left : right;
    return { left: edge, right: edge, top, bottom };
  }
}

/** Stands for the text that a fold hides. */
export class FoldEllipsis extends WidgetType {
  override eq(): boolean {
    return true;
  }

  override toDOM(view: EditorView): HTMLElement {
    const element = newElement('span', { className: 'orvu-fold-ellipsis', role: 'button', ariaLabel: 'Unfold' }, '…');
    bindFoldControl(element, view);
    return element;
  }
}

/** Lets a press on the element fold or unfold its line. The focus and the on-screen keyboard stay as they are. */
function bindFoldControl(element: HTMLElement, view: EditorView): void {
  const toggle = () => toggleFoldAt(view, view.state.doc.lineAt(view.posAtDOM(element)).from);
  actOnPress(element, toggle);
  // What a finger does would otherwise reach the text as a press of the mouse.
  element.addEventListener('pointerdown', (event) => {
    if (event.pointerType === 'touch') event.preventDefault();
  });
  element.addEventListener('pointerup', (event) => {
    if (event.pointerType !== 'touch') return;
    event.preventDefault();
    toggle();
  });
}
