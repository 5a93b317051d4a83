import { vaultPath } from '../bridge/vaultTree';
import { dirName, joinPath } from '../shared/pathParts';
import { desktopPanes } from './desktopPanes';
import { nearestFirst, persistTabs, tabsOfKind } from './desktopTabs';
import { activeDocumentPath } from './leaves';
import { openTarget } from './navigate';
import { userState } from './userState';
import { workspaceState } from './workspaceState';

/** What a terminal can run, the preferred first. */
const terminalHarnesses: readonly string[] = ['omp', 'claude', 'codex', 'opencode', 'gemini', 'shell'];

/** What a new terminal runs, of all that is installed: what ran last, if it can. */
export function chosenHarness(available: readonly string[]): string | null {
  const { harness } = workspaceState().terminal;
  const remembered = terminalHarnesses.includes(harness) ? harness : 'omp';
  return [remembered, ...terminalHarnesses].find((name) => available.includes(name)) ?? available[0] ?? null;
}

/** The absolute folder in which a terminal starts; null without a vault. */
export function terminalWorkingFolder(dir: string | null): string | null {
  const root = vaultPath();
  const folder = dir ?? (userState().terminal.cwdMode === 'vault' ? '' : dirName(activeDocumentPath.peek() ?? ''));
  return root !== null && folder ? joinPath(root, folder) : root;
}

interface TerminalTabState {
  readonly cwd: string;
  /** What was open when the terminal was asked for. */
  readonly notePath: string | null;
  /** Null leaves the choice to `chosenHarness`. */
  readonly harness: string | null;
  /** Null until the desktop has started it. */
  readonly session: string | null;
}

/** The states of terminals, by leaf id. On a phone it stays empty. */
export const terminalTabStates = new Map<string, TerminalTabState>();

interface TerminalOptions {
  readonly dir?: string;
  readonly harness?: string;
  readonly pane?: string;
}

/** Opens a terminal on the desktop and answers its leaf id. The phone has none, and its host is asked for nothing. */
export function openTerminal({ dir, harness, pane }: TerminalOptions = {}): string | null {
  const cwd = terminalWorkingFolder(dir ?? null);
  if (cwd === null) return null;
  const notePath = activeDocumentPath.peek();
  const leafId = openTarget('terminal', null, 'Terminal', pane);
  if (leafId === null) return null;
  terminalTabStates.set(leafId, { cwd, notePath, harness: harness ?? null, session: null });
  persistTerminalTabs();
  return leafId;
}

/** Goes to the nearest terminal, among a pane's hidden ones to the newest. Where there is none, one is opened. */
export function goToTerminal(): string | null {
  const [tab] = nearestFirst(tabsOfKind('terminal').reverse());
  if (!tab) return openTerminal();
  desktopPanes.activateLeaf(tab.paneId, tab.leaf.id);
  return tab.leaf.id;
}

/** Remembers the open terminals for the next start. */
export function persistTerminalTabs(): void {
  const tabs = tabsOfKind('terminal').flatMap(({ leaf: { id: leafId, title }, paneId, index }) => {
    const state = terminalTabStates.get(leafId);
    if (!state) return [];
    return { leafId, paneId, index, cwd: state.cwd, notePath: state.notePath, session: state.session, title };
  });
  persistTabs('terminalTabs', tabs);
}
