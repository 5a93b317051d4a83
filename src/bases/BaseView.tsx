import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks';
import { withoutKinds } from '../bridge/hostErrors';
import type { BaseDiagnostic, EvaluatedView } from '../bridge/records/bases';
import type { PropertySchema } from '../bridge/records/schema';
import { vaultRevision } from '../bridge/vaultChanges';
import { NoticeBlock } from '../shared/blocks/NoticeBlock';
import { IconButton } from '../shared/controls/IconButton';
import { TextButton } from '../shared/controls/TextButton';
import { Icon } from '../shared/icons/Icon';
import { closePopover, openPopoverId } from '../shared/popover/popoverState';
import { pluralize } from '../shared/text/countTexts';
import { toast } from '../shared/toast/toast';
import { withFallback } from '../shared/withFallback';
import { openNote } from '../state/navigate';
import { preferences } from '../state/settings/preferences';
import { taskPathSet } from '../state/tasks/taskMap';
import { taskSchema } from '../state/tasks/taskSchema';
import { schemaRevision } from '../state/vault/revisions';
import { vaultSchema } from '../state/vault/vaultSchema';
import { type SeenView, setActiveBaseView } from './activeView';
import { type BarState, viewName } from './bar/barState';
import { ViewBar } from './bar/ViewBar';
import { type BaseSpec, basePathOf, evaluateBase, viewSet } from './baseHost';
import { Diagnostics } from './Diagnostics';
import { andLeaves } from './filters/filterTree';
import { Layout } from './kinds/Layout';
import { effectiveViewKind } from './kinds/layouts';
import type { LayoutProps, OpenColumnPanel, SetViewKeys } from './layoutProps';
import { searchRows } from './searchRows';
import { firstView, selectView } from './selectView';
import { type BaseAlert, useBaseEdits, type WriteSource } from './useBaseEdits';
import { useStillRows } from './useStillRows';

/** What a base in a note may do with its source. */
export interface BaseSourceOptions {
  /** Makes source editable through the view. */
  readonly onSource?: WriteSource | undefined;
  /** Shows the source. */
  readonly onEditSource?: (() => void) | undefined;
}

interface BaseViewProps extends BaseSourceOptions {
  readonly spec: BaseSpec;
  /** The note that shows the base. */
  readonly thisPath?: string | null;
  readonly diagnosticsOpen?: boolean;
}

const noSchema: PropertySchema = { properties: {}, inference: { order: [], date_pattern: '', datetime_pattern: '' } };

/** A base: its bar, what the host has to say about it, and the rows of the selected view. */
export function BaseView({ spec, thisPath = null, diagnosticsOpen = true, onSource, onEditSource }: BaseViewProps) {
  const { answer, active, lost, onSelect } = useSelectedView(spec, thisPath);
  const edits = useBaseEdits(spec, thisPath, onSource);
  const { warn } = edits;
  useLayoutEffect(() => {
    if (lost === null) return;
    // The list of views, and the settings of any other one, stay open.
    if (openPopoverId.peek() !== 'base-views') closePopover();
    warn(`“${lost}” is no longer in this base`, 'It was removed elsewhere. Another view is shown.');
  }, [lost, warn]);
  const [query, setQuery] = useState<string | null>(null);
  const columnPanel = useRef<OpenColumnPanel | null>(null);
  const { view, onWrite } = useStillRows('result' in answer ? answer.result : null, active, edits.onWrite);
  const shown = useMemo(() => view && searchRows(view, query), [view, query]);

  const editSource = onEditSource && <TextButton icon="code-xml" label="Edit source" onClick={onEditSource} />;
  if ('failure' in answer) {
    return (
      <div class="orvu-base is-failed">
        <NoticeBlock
          icon="triangle-alert"
          title="This view did not run"
          body={withoutKinds(answer.failure)}
          actions={editSource}
        />
      </div>
    );
  }

  const { result } = answer;
  const tab = result.tabs[active];
  const findings = [...result.diagnostics, ...(view?.diagnostics ?? [])];
  const band = <Diagnostics items={findings} show={preferences.value.basesDiagnostics} defaultOpen={diagnosticsOpen} />;
  if (!view || !shown || !tab) {
    const body = (
      <>
        Legal, but there is nothing to draw. Add a <code>views:</code> entry.
      </>
    );
    return (
      <div class="orvu-base">
        {band}
        <NoticeBlock icon="circle-alert" title="This .base declares no view" body={body} actions={editSource} />
      </div>
    );
  }

  const path = basePathOf(spec);
  const editable = path !== null || onSource !== undefined;
  const isOfTasks = view.rows.length > 0 && view.rows.every(({ path }) => taskPathSet.value.has(path));
  const schema = withFallback(isOfTasks ? taskSchema : vaultSchema, noSchema);
  const onOps: BarState['onOps'] = (ops) => edits.onOps(ops, result);
  const evaluate: BarState['evaluate'] = (index) => {
    const other = evaluateBase(spec, thisPath, index);
    return 'result' in other ? other.result.views[0] : undefined;
  };
  const onNew: LayoutProps['onNew'] = (extra) => {
    const note = edits.onNew([...andLeaves(result.file_filters), ...andLeaves(tab.filters)], extra);
    const { rows, total } = (note !== null && evaluate(active)) || view;
    // Beyond the limit of a view nobody can tell.
    if (note === null || rows.length < total || rows.some(({ path }) => path === note)) return;
    toast(`“${viewName(tab)}” doesn't show this note yet: its filters ask for more`);
  };
  const onView: SetViewKeys = (pairs) => onOps(pairs.map(([key, value]) => viewSet(active, key, value)));
  const onColumn: OpenColumnPanel = (anchor, id) => columnPanel.current?.(anchor, id);
  return (
    <div class="orvu-base">
      <ViewBar
        {...{ editable, result, view, shown, active, tab, onSelect, schema, query, onEditSource, columnPanel }}
        {...{ evaluate, onOps }}
        onQuery={setQuery}
        onNew={() => onNew({})}
        onOpenBase={path !== null && thisPath !== null ? () => openNote(path) : undefined}
      />
      {edits.alert && <Alert alert={edits.alert} onDismiss={edits.dismiss} />}
      {band}
      <div key={active} class="orvu-base-body">
        {emptyNotice(view, shown, query, findings) ?? (
          <Layout {...{ tab, schema, onNew }} {...(editable && { onView, onColumn })} view={shown} onWrite={onWrite} />
        )}
      </div>
    </div>
  );
}

/** The selected view, worked out anew whenever the vault or its schema has changed. */
function useSelectedView(spec: BaseSpec, thisPath: string | null) {
  const path = basePathOf(spec);
  const seen = useRef<SeenView | null>(null);
  const [picks, setPicks] = useState(0);
  const [notes, schema] = [vaultRevision.value, schemaRevision.value];
  // biome-ignore lint/correctness/useExhaustiveDependencies: the others say when the answer is old
  const selected = useMemo(() => {
    const found = selectView(seen.current ?? firstView(spec), (view) => evaluateBase(spec, thisPath, view));
    seen.current = found.seen;
    return found;
  }, [spec, thisPath, picks, notes, schema]);

  const onSelect = (index: number, name?: string) => {
    const { answer } = selected;
    const selectedName = name ?? ('result' in answer ? answer.result.tabs[index]?.name : undefined);
    seen.current = { index, name: selectedName };
    setPicks(picks + 1);
    if (path !== null && selectedName !== undefined) setActiveBaseView(path, selectedName);
  };
  return { ...selected, onSelect };
}

function Alert({ alert, onDismiss }: { readonly alert: BaseAlert; readonly onDismiss: () => void }) {
  return (
    <div class={`orvu-base-alert mod-${alert.tone}`} role="alert">
      <Icon name="triangle-alert" />
      <p>
        <strong>{alert.title}</strong>
        {withoutKinds(alert.body)}
      </p>
      <IconButton icon="x" label="Dismiss" onClick={onDismiss} />
    </div>
  );
}

/** Why there is no row to show; null when there is one. */
function emptyNotice(
  view: EvaluatedView,
  shown: EvaluatedView,
  query: string | null,
  findings: readonly BaseDiagnostic[],
) {
  if (view.total === 0) {
    const body = findings.some(({ code }) => code === 'base_expression')
      ? 'A filter or formula did not parse, so it matched nothing. The diagnostic above says which.'
      : 'The query ran and no note matched it. Loosen a filter, or add a note that does.';
    return <NoticeBlock icon="search-x" title="Nothing matches this view" body={body} />;
  }
  if (view.columns.length === 0 && effectiveViewKind(view.kind).kind === 'table') {
    return <NoticeBlock icon="columns-3" title="This view shows no property" body="Choose some under Properties." />;
  }
  if (shown === view || shown.rows.length > 0) return null;
  const body = `Search reads every cell the view shows. Clear it to see all ${pluralize(view.rows.length, 'row')} again.`;
  return <NoticeBlock icon="search-x" title={`Nothing in this view matches “${query}”`} body={body} />;
}
