import { h, render } from 'preact';
import { errorText } from '../bridge/hostErrors';
import { type EmbedView, registerEmbedView } from '../editor/widgets/embedViews';
import { boardPrefetcher } from './store/boardPrefetcher';

/** The box has its height at once, so the note doesn't move when the board's script arrives. */
const CanvasEmbedWidget: EmbedView = {
  isLive: true,
  prefetch: ({ path }) => path !== null && boardPrefetcher.prefetch(path),
  draw(element, { path, anchor }) {
    let isShown = true;
    element.classList.add('orvu-canvas-embed');
    import('./board/CanvasBoard').then(
      ({ CanvasBoard }) => {
        if (isShown && path !== null) render(h(CanvasBoard, { path, mode: 'embed', anchor }), element);
      },
      (error: unknown) => {
        element.textContent = errorText(error);
      },
    );
    return () => {
      isShown = false;
      render(null, element);
    };
  },
};

/** Called once by the start-up list: notes show the boards that they embed. */
export function startBoardEmbeds(): void {
  registerEmbedView(CanvasEmbedWidget, { files: ['canvas'] });
}
