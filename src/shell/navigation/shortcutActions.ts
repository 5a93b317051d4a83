import { newVaultWindow } from '../../bridge/desktop/desktopOnly';
import { openShareFor } from '../../live/sharing/SharePopover';
import { dispatchMailKey, mailKeysEnabled } from '../../mail/mailKeys';
import { todayIso } from '../../shared/dates/days';
import type { AppShortcutAction, ShortcutEntry } from '../../shared/shortcuts/appShortcuts';
import { closeAgentTab, openAgentTab } from '../../state/agentTabs';
import { openDailyNote } from '../../state/dailyNotes';
import { desktopPanes } from '../../state/desktopPanes';
import { currentFolder } from '../../state/explorer/treeState';
import { activeLeaf, activePane, activePaneId, panes } from '../../state/leaves';
import { closeQuickSwitcher, openQuickSwitcher, quickSwitcherState } from '../../state/quickSwitcher/quickSwitcher';
import { openSearch } from '../../state/searchTabs';
import { openSettings, preferences } from '../../state/settings/preferences';
import { createTaskNote } from '../../state/tasks/createTask';
import { goToTerminal } from '../../state/terminals';
import { openSidebarMode } from './sidebarModes';

interface ShortcutAction {
  readonly run: () => unknown;
  /** Without it, always. */
  readonly enabled?: () => boolean;
}

const hasOtherPanes = () => panes.peek().length > 1;

const shortcutActions: Readonly<Record<AppShortcutAction, ShortcutAction>> = {
  quickSwitcher: { run: () => openQuickSwitcher('files') },
  commandPalette: { run: () => openQuickSwitcher('commands') },
  search: { run: () => openSearch() },
  paletteSearch: { run: () => openQuickSwitcher('search') },
  split: { run: () => desktopPanes.splitPane(preferences.peek().splitDirection) },
  splitOtherWay: { run: () => desktopPanes.splitPane(preferences.peek().splitDirection === 'down' ? 'right' : 'down') },
  closePane: { run: () => desktopPanes.closePane(activePaneId.peek()), enabled: hasOtherPanes },
  nextPane: { run: () => desktopPanes.focusPaneBy(1), enabled: hasOtherPanes },
  previousPane: { run: () => desktopPanes.focusPaneBy(-1), enabled: hasOtherPanes },
  toggleSidebar: { run: desktopPanes.toggleSidebar },
  toggleInspector: { run: desktopPanes.toggleInspector },
  goToTerminal: { run: goToTerminal },
  newAgentSession: { run: () => openAgentTab() },
  showInfo: { run: () => desktopPanes.showInspector('info') },
  showFormat: { run: () => desktopPanes.showInspector('format') },
  showStyle: { run: () => desktopPanes.showInspector('style') },
  historyBack: { run: () => desktopPanes.historyStep(-1) },
  historyForward: { run: () => desktopPanes.historyStep(1) },
  toggleReading: { run: desktopPanes.toggleReadingMode },
  newTask: { run: () => createTaskNote(currentFolder() || preferences.peek().taskFolder, 'New task') },
  dailyNote: { run: () => openDailyNote(todayIso()) },
  openEmail: { run: () => openSidebarMode('email') },
  share: { run: shareActiveLeaf },
  closeTab: { run: closeActiveTab },
  newWindow: { run: () => newVaultWindow() },
  settings: { run: () => openSettings(null) },
  closePalette: { run: closeQuickSwitcher, enabled: () => quickSwitcherState.peek() !== null },
};

/** What an entry of the shortcut table does, and when. Nothing binds the whole table to keys on the phone. */
export function shortcutAction(entry: ShortcutEntry): ShortcutAction {
  if (entry.group !== 'Email') return shortcutActions[entry.action];
  return { run: () => dispatchMailKey(entry.action), enabled: mailKeysEnabled };
}

function shareActiveLeaf(): void {
  const leaf = activeLeaf.peek();
  if (leaf?.target && (leaf.kind === 'note' || leaf.kind === 'folder')) openShareFor(leaf.target);
}

function closeActiveTab(): void {
  const pane = activePane.peek();
  if (pane) void closeAgentTab(pane.id, pane.activeLeafId);
}
