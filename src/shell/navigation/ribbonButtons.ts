import { computed } from '@preact/signals';
import { filePathSet, folderPathSet } from '../../bridge/vaultTree';
import { mailApprovalsPending } from '../../mail/mailState';
import { todayIso } from '../../shared/dates/days';
import { toast } from '../../shared/toast/toast';
import { openDailyNote } from '../../state/dailyNotes';
import { sidebarState } from '../../state/desktopPanes';
import { currentSidebarView } from '../../state/explorer/treeState';
import { focusTimerState } from '../../state/focusTimer';
import { activeLeaf, type LeafKind } from '../../state/leaves';
import { openInPane } from '../../state/linkClicks';
import type { LinkClickIntent } from '../../state/navigate';
import { ribbonItemKey } from '../../state/ribbon';
import { openSearch } from '../../state/searchTabs';
import { preferences } from '../../state/settings/preferences';
import type { RibbonAction, RibbonItem } from '../../state/settings/ribbonSettings';
import { parseTaskListKey, taskListView } from '../../state/tasks/taskLists';
import { openTasksView } from '../../tasks/view/savedViews';
import { meetingState, voiceNoteState } from '../../voice/engine/voiceState';
import { meetingsNeedingAttention } from '../../voice/meetingIndex/meetings';
import { openSidebarMode } from './sidebarModes';
import { activeTasksTarget } from './taskNavigation';

/** An item of the ribbon, ready to be drawn. On the phone the host draws its own from the explorer's snapshot. */
export interface RibbonButton {
  readonly key: string;
  readonly icon: string;
  readonly label: string;
  /** Whether it can show as active. */
  readonly mode: boolean;
  readonly active: boolean;
  readonly hue: number | null;
  readonly badge?: 'live' | 'attention';
  readonly run: (options?: LinkClickIntent) => void;
  /** Whether running it shows something in the main pane. */
  readonly opensMain: boolean;
}

const ribbonActionTable: Readonly<Record<RibbonAction, Pick<RibbonButton, 'icon' | 'label' | 'mode'>>> = {
  files: { icon: 'folder-tree', label: 'Files', mode: true },
  search: { icon: 'search', label: 'Search', mode: false },
  recents: { icon: 'clock', label: 'Recents', mode: true },
  tasks: { icon: 'square-check', label: 'Tasks', mode: true },
  daily: { icon: 'notebook-pen', label: "Today's note", mode: false },
  calendar: { icon: 'calendar', label: 'Calendar', mode: true },
  email: { icon: 'mail', label: 'Email', mode: true },
  voice: { icon: 'audio-waveform', label: 'Voice', mode: true },
  pomodoro: { icon: 'alarm-clock', label: 'Pomodoro', mode: true },
  canvas: { icon: 'workflow', label: 'Canvas', mode: true },
  terminal: { icon: 'square-terminal', label: 'Sessions', mode: true },
};

/** The user's ribbon, in its order. */
export const ribbonButtons = computed(() => preferences.value.ribbonItems.map(resolveRibbonItem));

/** Whether the ribbon is shown. It goes with the sidebar. */
export const ribbonShown = computed(() => preferences.value.ribbon && sidebarState === 'open');

/** The button of an item of the ribbon. Read inside a signal's function, it follows what is open and what waits. */
export function resolveRibbonItem(item: RibbonItem): RibbonButton {
  const key = ribbonItemKey(item);
  if (item.kind === 'action') {
    const { id } = item;
    return {
      key,
      ...ribbonActionTable[id],
      active: currentSidebarView.value === id,
      hue: null,
      badge: ribbonBadge(id),
      run: (options) => runRibbonAction(id, options),
      opensMain: id !== 'recents' && id !== 'terminal',
    };
  }
  const place = { key, mode: true, opensMain: true };
  if (item.kind === 'path') {
    const { path, icon, label } = item;
    const run = (options?: LinkClickIntent) => {
      if (folderPathSet.peek().has(path) || filePathSet.peek().has(path)) openInPane(path, options);
      else toast(`${label} is no longer in the vault`);
    };
    return { ...place, icon, label, active: isOpen(path, 'note', 'table', 'folder'), hue: null, run };
  }
  const { taskViews, taskListColours } = preferences.value;
  const list = parseTaskListKey(item.target);
  const { icon, label, hue } = taskListView(list, taskViews);
  const active = activeTasksTarget.value === item.target;
  return { ...place, icon, label, active, hue: taskListColours ? hue : null, run: () => openTasksView(list) };
}

function isOpen(target: string, ...kinds: readonly LeafKind[]): boolean {
  const leaf = activeLeaf.value;
  return leaf?.target === target && kinds.includes(leaf.kind);
}

/** A press on the button of a mode that is all there folds the sidebar. */
export function runRibbonAction(id: RibbonAction, options: LinkClickIntent = {}): void {
  if (id === 'daily') void openDailyNote(todayIso(), 'newTab' in options ? { newTab: true } : {});
  else if (id === 'search') openSearch(undefined, options);
  else openSidebarMode(id, { ...options, toggle: true });
}

/** "live" while something runs, "attention" while something waits for the user. */
export function ribbonBadge(id: RibbonAction): RibbonButton['badge'] {
  if (id === 'pomodoro') return focusTimerState.value.status === 'running' ? 'live' : undefined;
  if (id === 'email') return mailApprovalsPending.value > 0 ? 'attention' : undefined;
  if (id !== 'voice') return undefined;
  const recordings = [meetingState.value, voiceNoteState.value];
  if (recordings.some(({ state }) => state === 'listening' || state === 'paused')) return 'live';
  return meetingsNeedingAttention.value.length > 0 ? 'attention' : undefined;
}
