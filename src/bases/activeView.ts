import { maxActiveViews } from '../state/stateLimits';
import { patchWorkspaceState, workspaceState } from '../state/workspaceState';

/** The name of the view that a base file showed last on this device. */
export function activeBaseView(path: string): string | null {
  const { activeView } = workspaceState().bases;
  return Object.hasOwn(activeView, path) ? (activeView[path] ?? null) : null;
}

/** Remembers it. The bases that were switched longest ago are forgotten. */
export function setActiveBaseView(path: string, name: string): void {
  if (activeBaseView(path) === name) return;
  const others = Object.entries(workspaceState().bases.activeView).filter(([other]) => other !== path);
  const entries = [...others, [path, name] as const].slice(-maxActiveViews);
  patchWorkspaceState({ bases: { activeView: Object.fromEntries(entries) } });
}
