import { dirName, joinPath } from '../bridge/paths';
import { vaultPath } from '../bridge/vaultTree';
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

/** Opens a terminal on the desktop. The phone has none, and its host is asked for nothing. */
export function openTerminal(_options: { readonly dir?: string; readonly harness?: string } = {}): null {
  return openTarget('terminal', null, 'Terminal');
}

/** The phone has no terminal tab to go to, so this is the same as opening one. */
export function goToTerminal(): null {
  return openTerminal();
}
