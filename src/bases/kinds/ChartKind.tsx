/*
 * Covers the views that are not laid out row by row here: a chart, which the host renders to HTML
 * from its spec, and a notice for a type that has no renderer. A chart that fails also ends in a
 * notice.
 */
import { useEffect, useMemo } from 'preact/hooks';
import { hostHtml } from '../../bridge/hostHtml';
import { vaultStore } from '../../bridge/vaultStore';
import { loadDesignComponents } from '../../components/notePane/loadDesignComponents';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { HtmlContent } from '../../shared/html/HtmlContent';
import { resultOrFailure } from '../../shared/resultOrFailure';

/** A view as the chart that the host draws of it. */
export function ChartKind({ spec }: { readonly spec: string }) {
  // The outcome holds either `result` or `failure`, and the branch below tells them apart by key.
  // It is kept until `spec` changes, so other renders don't draw the chart again.
  const chart = useMemo(() => resultOrFailure(() => hostHtml(vaultStore().chartHtml(spec, ''))), [spec]);
  // Runs once per mount. `void` drops the returned value, as an effect may return nothing but a
  // cleanup function.
  useEffect(() => void loadDesignComponents(), []);
  if ('result' in chart) return <HtmlContent class="orvu-base-chart" html={chart.result} />;
  return <NoticeBlock icon="circle-alert" title="This chart did not render" body={chart.failure} />;
}

/** Stands for a layout that only another program can draw. */
export function UnknownKind({ id, owner }: { readonly id: string; readonly owner: string | null }) {
  const title = owner ? `${id} is a view owned by ${owner}` : `Unknown view type: ${id}`;
  const body = owner
    ? `This view is owned by ${owner}, and orvu does not host plugins, so it has no renderer. Its rows were still evaluated and its configuration round-trips untouched — switch views above, or open the notes directly.`
    : 'Nothing here owns this type, and no core view renders a faithful approximation of it. Its rows were still evaluated and its configuration round-trips untouched.';
  return <NoticeBlock icon="circle-alert" title={title} body={body} />;
}
