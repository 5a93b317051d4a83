import type { EditorView } from '@codemirror/view';
import { computed, effect, type ReadonlySignal, untracked } from '@preact/signals';
import { vaultRevision } from '../../bridge/vaultChanges';
import { linkPreviewGen } from '../../state/linkPreviews';
import { preferences } from '../../state/settings/preferences';
import { taskRevision } from '../../state/tasks/taskMap';
import { today } from '../../state/today';
import { propertyTypeRevision } from '../../state/vault/revisions';
import { setDiagramRenderedCallback } from '../diagrams/diagramClient';
import { previewRevision, type RevisionKind, revisionKinds } from '../preview/revisionEffect';
import { clearChartCache } from './ChartWidget';

const numbers: Record<RevisionKind, number> = { vault: 0, links: 0, tasks: 0, diagrams: 0 };

/** A number for each kind that goes up with its changes. Widgets carry theirs, so that they are drawn anew. */
export const previewRevisions: Readonly<Record<RevisionKind, number>> = numbers;

const pending = new Set<RevisionKind>();
const views = new Set<EditorView>();

/** Has every open note hear of a change, together with all others of this moment. */
export function bumpPreviewRevision(kind: RevisionKind): void {
  if (pending.size === 0) queueMicrotask(flushPreviewRevisions);
  pending.add(kind);
}

function flushPreviewRevisions(): void {
  const changed = revisionKinds.filter((kind) => pending.has(kind));
  pending.clear();
  if (changed.length === 0) return;
  for (const kind of changed) numbers[kind]++;
  if (changed.includes('vault')) clearChartCache();
  const effects = changed.map((kind) => previewRevision.of(kind));
  for (const view of [...views]) view.dispatch({ effects });
}

const sources: readonly (readonly [RevisionKind, ReadonlySignal<unknown>])[] = [
  ['vault', vaultRevision],
  ['links', linkPreviewGen],
  ['tasks', taskRevision],
  ['tasks', propertyTypeRevision],
  ['tasks', today],
  ['tasks', computed(() => preferences.value.taskConvertButton)],
];

// Not where an editor is registered: the function would hold the editor for as long as the page lives.
setDiagramRenderedCallback(() => bumpPreviewRevision('diagrams'));

let stopWatching: readonly (() => void)[] = [];

/** From now on the editor hears of changes. */
export function registerPreviewView(view: EditorView): void {
  views.add(view);
  if (views.size > 1) return;
  stopWatching = sources.map(([kind, source]) => watch(source, () => bumpPreviewRevision(kind)));
}

export function unregisterPreviewView(view: EditorView): void {
  views.delete(view);
  if (views.size > 0) return;
  for (const stop of stopWatching) stop();
  stopWatching = [];
}

function watch(source: ReadonlySignal<unknown>, onChange: () => void): () => void {
  let known = source.peek();
  return effect(() => {
    const current = source.value;
    if (current === known) return;
    known = current;
    untracked(onChange);
  });
}
