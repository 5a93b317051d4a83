import { noteWritten } from '../bridge/vaultChanges';
import { addNoteExtension } from '../editor/noteEditor/noteExtensions';
import { registerEmbedView } from '../editor/widgets/embedViews';
import { today } from '../state/today';
import { baseFenceView, followReadOnly, QueryViewWidget } from './embeds/baseEmbed';
import { queryTableView } from './embeds/queryTable';

/** Views and queries may ask for today, so their answers are old when the next day begins. */
function followToday(): void {
  let known = today.peek();
  today.subscribe((day) => {
    if (day === known) return;
    known = day;
    noteWritten();
  });
}

/** Has notes show bases and queries. The views of a base load when the first one is drawn. */
export function startBases(): void {
  registerEmbedView(QueryViewWidget, { files: ['base'] });
  registerEmbedView(baseFenceView, { fences: ['base'] });
  registerEmbedView(queryTableView, { files: ['table'], fences: ['table'] });
  addNoteExtension(() => followReadOnly);
  followToday();
}
