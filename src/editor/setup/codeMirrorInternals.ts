import type { EditorView, ViewUpdate } from '@codemirror/view';

/* What @codemirror/view 6.44.3 keeps to itself. Where a member is missing, the editor stays as it is. */

/** Heights of the text. CodeMirror draws what lies between them, and some more. */
export interface Heights {
  readonly visibleTop: number;
  readonly visibleBottom: number;
}

interface InputState {
  /** By how much the text is shifted while an iPhone scrolls on after the finger has gone: that can't be scrolled then. */
  readonly contentOffset?: { readonly offset: number } | null;
  offsetContentBy?(pixels: number, scroller: Element | null): void;
}

/** The text beside the document into which Android's keyboards write, and the part of the document that it stands for. */
interface KeyboardText {
  readonly editContext: { readonly text: string };
  readonly from: number;
  to: number;
  /** What the keyboard has just written, until the document has it. Else it is taken back. */
  pendingContextChange: unknown;
  /** Is `drifted` once others have written meanwhile: the text then stays as it is until the word is composed. */
  readonly composing: { readonly drifted: boolean; editorBase: number } | null;
  update(update: ViewUpdate): void;
}

/** The getters by which CodeMirror finds what to draw, to be laid over. Null where it has none. */
export function heightsOf(view: EditorView): Heights | null {
  const { viewState = null } = view as unknown as { readonly viewState?: Heights };
  return 'visibleTop' in Object.getPrototypeOf(viewState ?? {}) ? viewState : null;
}

/**
 * Lines that were never drawn have guessed heights: whoever scrolls up to them would see the text leap. Where the page around
 * it scrolls, CodeMirror holds the text only for a moment after a wheel has turned, and finds here that one always has just
 * now. A text that is drawn in another one is held by that.
 */
export function patchScrollAnchoring(view: EditorView): void {
  const { inputState } = view as unknown as { readonly inputState?: InputState };
  if (!inputState) return;
  let lastWheelEvent = 0;
  Object.defineProperty(inputState, 'lastWheelEvent', {
    get: () => (view.dom.parentElement?.closest('.cm-editor') ? lastWheelEvent : Date.now()),
    set: (time: number) => (lastWheelEvent = time),
  });
  // It shifts by the last pixels only, and scrolls by all of them afterwards. Remove once it doesn't.
  const shift = inputState.offsetContentBy;
  inputState.offsetContentBy = (pixels, scroller) => {
    shift?.call(inputState, pixels, scroller);
    view.scrollDOM.style.setProperty('--scroll-offset', `${-(inputState.contentOffset?.offset ?? pixels)}px`);
  };
}

/**
 * Where Chromium rewrites more than a line by itself, CodeMirror reads the text back from the DOM, and would glue the line
 * behind a block widget to it: its line tiles don't say that they are blocks. Remove once "a text that Chromium has
 * rewritten …" in livePreviewWidgets.test.ts passes without it.
 */
export function keepLineBreaks({ contentDOM }: EditorView): void {
  const line: unknown = Reflect.get(contentDOM.querySelector('.cm-line') ?? {}, 'cmTile');
  if (line instanceof Object) Reflect.set(Object.getPrototypeOf(line), 'isBlock', () => true);
}

/**
 * Once others have written while a word is composed, CodeMirror takes each further letter back from the keyboard's text, and
 * what stands right before the word for its beginning: letters would double. Remove once "a word goes on …" in
 * androidKeyboard.test.ts passes without it.
 */
export function patchComposing(view: EditorView): void {
  const { observer } = view as unknown as { readonly observer?: { readonly editContext?: KeyboardText | null } };
  const keyboard = observer?.editContext;
  if (!keyboard) return;
  const follow = keyboard.update;
  keyboard.update = (update) => {
    const start = keyboard.composing?.editorBase ?? 0;
    const isOwn = update.docChanged && keyboard.pendingContextChange !== null;
    follow.call(keyboard, update);
    if (!keyboard.composing?.drifted) return;
    keyboard.to = keyboard.from + keyboard.editContext.text.length;
    if (isOwn) keyboard.pendingContextChange = null;
    else keyboard.composing.editorBase = update.changes.mapPos(start, 1);
  };
}
