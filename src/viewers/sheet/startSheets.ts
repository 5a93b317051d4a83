/*
 * Draws sheet files as read-only embeds in notes and boards. Registering does not load the module
 * that mounts them: the first draw imports it, and later draws reuse the kept module and mount at
 * once. Each draw returns a function that ends it.
 */
import { render } from 'preact';
import { embedHead } from '../../bases/embeds/embedHead';
import { errorText } from '../../bridge/hostErrors';
import { widgetClass } from '../../editor/preview/previewClasses';
import { type EmbedView, registerEmbedView } from '../../editor/widgets/embedViews';
import { newElement } from '../../shared/html/newElement';
import { bookPrefetcher } from './sheetBook';

let screens: typeof import('./sheetEmbed') | null = null;

const SheetEmbedWidget: EmbedView = {
  isLive: true,
  prefetch: ({ path }) => path !== null && bookPrefetcher.prefetch(path),
  draw(element, { path, notePath }) {
    if (path === null) return () => {};
    let host: HTMLElement | undefined;
    let isEnded = false;
    const show = (loaded: typeof import('./sheetEmbed')) => {
      screens = loaded;
      // The import may finish after the embed has ended. The module is kept for later draws, but a
      // host mounted now would never be unmounted.
      if (isEnded) return;
      host = loaded.mountSheetHost(path, { readOnly: true, maxRows: 50 });
      element.append(host);
    };
    const fail = (error: unknown) =>
      element.append(newElement('div', { className: widgetClass.viewNote }, `view failed: ${errorText(error)}`));
    element.classList.add('is-sheet');
    // A card on a board names its file itself.
    if (notePath !== null) element.append(embedHead('sheet', path, path));
    if (screens) show(screens);
    else import('./sheetEmbed').then(show, fail);
    return () => {
      isEnded = true;
      // There is no host yet if the import is still running; isEnded then prevents the late mount.
      if (host) render(null, host);
    };
  },
};

/** Has notes and boards show sheets. The view loads when the first one is drawn. */
export function startSheets(): void {
  registerEmbedView(SheetEmbedWidget, { files: ['csv', 'tsv', 'xlsx', 'xlsm', 'xls', 'xlsb', 'ods'] });
}
