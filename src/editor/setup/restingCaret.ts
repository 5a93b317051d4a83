import { EditorView, ViewPlugin } from '@codemirror/view';

const restMs = 500;

const blinkAtRest = ViewPlugin.define((view) => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let blinking: Element | null = null;
  const rest = () => {
    blinking = view.scrollDOM.querySelector('.cm-cursorLayer');
    blinking?.classList.add('is-blinking');
  };
  const stir = () => {
    blinking?.classList.remove('is-blinking');
    blinking = null;
    clearTimeout(timer);
    timer = setTimeout(rest, restMs);
  };
  stir();
  return {
    update({ docChanged, selectionSet }) {
      if (docChanged || selectionSet) stir();
    },
    destroy: () => clearTimeout(timer),
  };
});

/**
 * Lets the caret blink only while nobody writes. The package starts the blinking anew at each letter, and that takes the
 * browser nearly as long as all else that a letter needs.
 */
export const restingCaret = [
  blinkAtRest,
  EditorView.baseTheme({
    // The package names the animation at the element itself. What has passed by now counts as its first half second.
    '&.cm-focused > .cm-scroller > .cm-cursorLayer': { animationDelay: `-${restMs}ms` },
    '.cm-cursorLayer:not(.is-blinking)': { animationName: 'none !important' },
  }),
];
