import type { Extension } from '@codemirror/state';
import { type EditorView, repositionTooltips, tooltips, ViewPlugin } from '@codemirror/view';

const margin = 8;

/** What can be seen of the window: the on-screen keyboard may cover the rest. */
function shownSpace({ dom }: EditorView) {
  const { clientWidth, clientHeight } = dom.ownerDocument.documentElement;
  const { offsetLeft = 0, offsetTop = 0, width = clientWidth, height = clientHeight } = window.visualViewport ?? {};
  return {
    left: offsetLeft + margin,
    top: offsetTop + margin,
    right: offsetLeft + Math.min(width, clientWidth) - margin,
    bottom: offsetTop + Math.min(height, clientHeight) - margin,
  };
}

const followKeyboard = ViewPlugin.define((view) => {
  const shown = window.visualViewport;
  const place = () => repositionTooltips(view);
  shown?.addEventListener('resize', place);
  return { destroy: () => shown?.removeEventListener('resize', place) };
});

/** Keeps what the editor shows beside the caret on the screen, and above the on-screen keyboard. */
export const popupSpace: Extension = [tooltips({ tooltipSpace: shownSpace }), followKeyboard];
