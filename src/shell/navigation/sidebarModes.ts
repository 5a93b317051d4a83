import { canvasPattern } from '../../bridge/fileKind';
import { openCalendar } from '../../calendar/calendarState';
import { recentCanvases } from '../../canvas/boardCameras';
import { openMailView } from '../../mail/routes';
import { desktopPanes } from '../../state/desktopPanes';
import { recentFiles } from '../../state/explorer/recentFiles';
import { currentSidebarView, type SidebarView, setSidebarView } from '../../state/explorer/treeState';
import { activeLeaf, type Leaf, type LeafKind } from '../../state/leaves';
import { openInPane } from '../../state/linkClicks';
import type { LinkClickIntent } from '../../state/navigate';
import { lastTasksView, openTasksView } from '../../tasks/view/savedViews';
import { openVoiceView } from '../../voice/meetingIndex/voiceViews';

interface SidebarMode {
  /** Whether a leaf is the mode's own view. A mode without a view is content with any. */
  readonly shows?: (leaf: Leaf) => boolean;
  readonly open?: (options: LinkClickIntent) => void;
}

function ofKind(...kinds: readonly LeafKind[]): (leaf: Leaf) => boolean {
  return ({ kind }) => kinds.includes(kind);
}

const sidebarModes: Readonly<Record<SidebarView, SidebarMode>> = {
  files: {
    shows: ofKind('note', 'folder', 'table', 'empty', 'diagnostics'),
    open: (options) => openRecent('files', recentFiles.peek().find(({ path }) => path.endsWith('.md'))?.path, options),
  },
  recents: {},
  tasks: { shows: ofKind('tasks'), open: () => openTasksView(lastTasksView()) },
  calendar: { shows: ofKind('calendar'), open: (options) => openCalendar(undefined, undefined, options) },
  email: { shows: ofKind('mail', 'mail-thread', 'mail-compose'), open: () => openMailView() },
  voice: { shows: ofKind('voice'), open: (options) => openVoiceView(null, options) },
  pomodoro: { shows: ofKind('pomodoro') },
  canvas: {
    shows: ({ kind, target }) => kind === 'note' && canvasPattern.test(target ?? ''),
    open: (options) => openRecent('canvas', recentCanvases.peek()[0], options),
  },
  terminal: {},
};

/** Whether the open leaf is the view that belongs to a mode. */
function mainViewShows(mode: SidebarView): boolean {
  const { shows } = sidebarModes[mode];
  const leaf = activeLeaf.value;
  return !shows || (leaf !== null && shows(leaf));
}

interface SidebarModeOptions {
  readonly toggle?: boolean;
  readonly newTab?: true;
  readonly split?: 'right' | 'down';
}

/** Turns the sidebar to a mode and opens its view. With `toggle`, a mode that is all there folds the sidebar instead. */
export function openSidebarMode(mode: SidebarView, { toggle, newTab, split }: SidebarModeOptions = {}): void {
  const options: LinkClickIntent = split ? { split } : newTab ? { newTab } : {};
  if (toggle && !isElsewhere(options) && currentSidebarView.peek() === mode && mainViewShows(mode)) {
    desktopPanes.toggleSidebar();
    return;
  }
  setSidebarView(mode);
  sidebarModes[mode].open?.(options);
}

function isElsewhere(options: LinkClickIntent): boolean {
  return 'newTab' in options || 'split' in options;
}

/** What is open already stays, unless another place was asked for. */
function openRecent(mode: SidebarView, path: string | undefined, options: LinkClickIntent): void {
  if (path !== undefined && (isElsewhere(options) || !mainViewShows(mode))) openInPane(path, options);
}
