import { activeBaseView, followView, type SeenView, seenView } from './activeView';
import { type BaseAnswer, type BaseSpec, basePathOf, basePrefetcher } from './baseHost';

interface SelectedView {
  readonly answer: BaseAnswer;
  readonly active: number;
  /** The name of the view that was selected, once it's gone. */
  readonly lost: string | null;
  readonly seen: SeenView;
}

/** The view that a base opens with. A file opens at the one that it was left at. */
export function firstView(spec: BaseSpec): SeenView {
  const path = basePathOf(spec);
  return { index: 0, name: (path !== null && activeBaseView(path)) || undefined };
}

/** Has a view worked out. It is followed when others were added or moved around it. */
export function selectView(seen: SeenView, evaluate: (view: number) => BaseAnswer): SelectedView {
  const { index, name, known } = seen;
  const answer = evaluate(index);
  const tabs = 'result' in answer ? answer.result.tabs : [];
  if (tabs.length === 0) return { answer, active: 0, lost: null, seen };
  const place = followView(seen, tabs);
  const active = Math.min(place < 0 ? index : place, tabs.length - 1);
  return {
    answer: active === index ? answer : evaluate(active),
    active,
    lost: place < 0 && known ? (name ?? null) : null,
    seen: seenView(tabs, active),
  };
}

/** Asks for all that the view needs that a base in a note opens with. */
export function askForBase(spec: BaseSpec, notePath: string | null): void {
  selectView(firstView(spec), (view) => ({ result: basePrefetcher.prefetch(spec, notePath, view) }));
}
