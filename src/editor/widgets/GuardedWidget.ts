import { type EditorView, type Rect, WidgetType } from '@codemirror/view';
import { errorText, withoutKinds } from '../../bridge/hostErrors';
import { newElement } from '../../shared/html/newElement';
import { embedClass } from '../preview/previewClasses';
import { TextStandIn } from '../text/KeyedWidget';

/** Says in a widget's place what went wrong in it. */
function failureNotice(error: unknown): HTMLElement {
  const className = `${embedClass.embed} ${embedClass.missing} ${embedClass.notice}`;
  return newElement('span', { className }, withoutKinds(errorText(error)));
}

class FailedWidget extends TextStandIn {
  constructor(private readonly error: unknown) {
    super([errorText(error)]);
  }

  toDOM(): HTMLElement {
    return failureNotice(this.error);
  }
}

/**
 * Keeps what goes wrong in a widget inside it: the text around it can still be written on. Every widget of a note is
 * drawn by one of these.
 */
export class GuardedWidget extends WidgetType {
  private readonly inner: WidgetType;

  constructor(make: () => WidgetType) {
    super();
    this.inner = guard(make, (error) => new FailedWidget(error));
  }

  override eq({ inner }: GuardedWidget): boolean {
    // Classes are compared first, so an inner `eq` only ever sees its own kind, and a failed
    // widget never equals one that works.
    return inner.constructor === this.inner.constructor && guard(() => this.inner.eq(inner), no);
  }

  toDOM(view: EditorView): HTMLElement {
    // After a failure here the inner widget stays, so its `destroy` may later get a notice that it
    // didn't draw.
    return guard(() => this.inner.toDOM(view), failureNotice);
  }

  override updateDOM(element: HTMLElement, view: EditorView, from: this): boolean {
    const { inner } = from;
    return inner.constructor === this.inner.constructor && guard(() => this.inner.updateDOM(element, view, inner), no);
  }

  override get estimatedHeight(): number {
    return guard(
      () => this.inner.estimatedHeight,
      () => -1,
    );
  }

  override coordsAt(element: HTMLElement, position: number, side: number): Rect | null {
    return guard(
      () => this.inner.coordsAt(element, position, side),
      () => null,
    );
  }

  override ignoreEvent(event: Event): boolean {
    return guard(() => this.inner.ignoreEvent(event), no);
  }

  override destroy(element: HTMLElement): void {
    guard(() => this.inner.destroy(element), no);
  }
}

const no = () => false;

function guard<Result>(run: () => Result, onError: (error: unknown) => Result): Result;
function guard(run: () => void, onError: () => unknown): void;
/**
 * Catches only what is thrown while `run` is running: a promise that rejects later, or an error in
 * `onError`, gets past it.
 */
function guard(run: () => unknown, onError: (error: unknown) => unknown): unknown {
  try {
    return run();
  } catch (error) {
    console.error('orvu: a widget failed', error);
    return onError(error);
  }
}
