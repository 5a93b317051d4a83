import type { BaseViewConfig } from '../bridge/records/bases';
import { maxActiveViews } from '../state/stateLimits';
import { patchWorkspaceState, workspaceState } from '../state/workspaceState';

/** The name of the view that a base file showed last on this device. */
export function activeBaseView(path: string): string | null {
  const { activeView } = workspaceState().bases;
  return Object.hasOwn(activeView, path) ? (activeView[path] ?? null) : null;
}

/** Remembers which view a base file shows. The bases that were switched longest ago are forgotten. */
export function setActiveBaseView(path: string, name: string): void {
  if (activeBaseView(path) === name) return;
  const others = Object.entries(workspaceState().bases.activeView).filter(([other]) => other !== path);
  const entries = [...others, [path, name] as const].slice(-maxActiveViews);
  patchWorkspaceState({ bases: { activeView: Object.fromEntries(entries) } });
}

type Tabs = readonly Pick<BaseViewConfig, 'name'>[];

/** A view as it was last seen. Views have no ids. */
export interface SeenView {
  readonly index: number;
  /** Undefined for whatever stands at the index. */
  readonly name?: string | undefined;
  /** The names of all views at that time. */
  readonly known?: readonly string[];
}

/** A view as it stands now, to be followed from here on. */
export function seenView(tabs: Tabs, index: number): SeenView {
  return { index, name: tabs[index]?.name, known: tabs.map(({ name }) => name) };
}

/** Where a view stands after its base has changed: at its name's new place, or in place under a new name. -1: it's gone. */
export function followView({ index, name, known = [] }: SeenView, tabs: Tabs): number {
  const there = tabs[index]?.name;
  if (name === undefined || there === name) return index;
  const moved = tabs.findIndex((tab) => tab.name === name);
  if (moved >= 0) return moved;
  return there === undefined || known.includes(there) ? -1 : index;
}
