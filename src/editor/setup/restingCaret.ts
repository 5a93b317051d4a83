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
 * Lets the caret blink only while nobody writes. @codemirror/view 6.44.3 restarts the animation at each letter, and that
 * takes Chromium 156 nearly as long as all else that a letter needs. Remove once typing in `npm run bench` is as fast
 * without it.
 */
export const restingCaret = [
  blinkAtRest,
  EditorView.baseTheme({
    // CodeMirror names the animation at the element itself. What has passed by now counts as its first half second.
    '&.cm-focused > .cm-scroller > .cm-cursorLayer': { animationDelay: `-${restMs}ms` },
    '.cm-cursorLayer:not(.is-blinking)': { animationName: 'none !important' },
  }),
];
