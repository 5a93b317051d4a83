import { activePane, type Leaf, type LeafKind, leaves, panes } from './leaves';
import { patchWorkspaceState, workspaceState } from './workspaceState';
import type { WorkspaceState } from './workspaceStateFormat';

/** A leaf, and where it stands. */
export interface Tab {
  readonly leaf: Leaf;
  readonly paneId: string;
  readonly index: number;
  /** Whether its pane shows it. */
  readonly isShown: boolean;
}

/** The open tabs of a kind, pane by pane. The host of a phone mounts none of agents or terminals. */
export function tabsOfKind(kind: LeafKind): Tab[] {
  return panes.peek().flatMap(({ id: paneId, leafIds, activeLeafId }) =>
    leafIds.flatMap((leafId, index) => {
      const leaf = leaves.peek().get(leafId);
      return leaf?.kind === kind ? [{ leaf, paneId, index, isShown: leafId === activeLeafId }] : [];
    }),
  );
}

/** The active pane's tabs first, and of each pane the one that it shows; all others keep their order. */
export function nearestFirst(tabs: readonly Tab[]): Tab[] {
  const paneIds = [activePane.peek()?.id, ...panes.peek().map(({ id }) => id)];
  return [...tabs].sort(
    (a, b) => paneIds.indexOf(a.paneId) - paneIds.indexOf(b.paneId) || Number(b.isShown) - Number(a.isShown),
  );
}

/** Remembers a list of tabs for the next start, unless it is the remembered one. */
export function persistTabs<Name extends 'agentTabs' | 'terminalTabs'>(name: Name, tabs: WorkspaceState[Name]): void {
  if (JSON.stringify(tabs) !== JSON.stringify(workspaceState()[name])) patchWorkspaceState({ [name]: tabs });
}
