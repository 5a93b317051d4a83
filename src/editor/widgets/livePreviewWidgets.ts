import type { Extension } from '@codemirror/state';
import type { CleanHtml } from '../../shared/html/cleanHtml';
import type { PreviewOptions } from '../preview/livePreview';
import { blockWidgets } from './blockWidgets';
import { inlineWidgets } from './inlineWidgets';
import { prefetchNearby } from './prefetchNearby';
import { widgetReader } from './scanWidgets';
import { widgetPointer } from './widgetPointer';

export interface WidgetOptions extends PreviewOptions {
  /** A note as HTML. Fails with the host's text. */
  readonly renderNote: (path: string) => CleanHtml;
  /** Puts an editor of the note into an embed and answers what ends it; null where embeds are only read. */
  readonly mountEmbed: (element: HTMLElement, path: string) => (() => void) | null;
}

/** Draws tables, pictures, embeds and other whole constructs in place of their source, until the selection touches it. */
export function livePreviewWidgets(options: WidgetOptions): Extension {
  const read = widgetReader(options);
  return [blockWidgets(read), inlineWidgets(read), widgetPointer(options), prefetchNearby(options, read)];
}
