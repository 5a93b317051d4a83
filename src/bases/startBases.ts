import { addNoteExtension } from '../editor/noteEditor/noteExtensions';
import { registerEmbedView } from '../editor/widgets/embedViews';
import { baseFenceView, followReadOnly, QueryViewWidget } from './baseEmbed';
import { queryTableView } from './queryTable';

/** Has notes show bases and queries. The views of a base load when the first one is drawn. */
export function startBases(): void {
  registerEmbedView(QueryViewWidget, { files: ['base'] });
  registerEmbedView(baseFenceView, { fences: ['base'] });
  registerEmbedView(queryTableView, { files: ['table'], fences: ['table'] });
  addNoteExtension(() => followReadOnly);
}
