import { effect, type ReadonlySignal } from '@preact/signals';
import { sendHostEventText } from '../bridge/hostCall';
import type { ExplorerNode } from '../bridge/records/explorer';
import { vaultRevision } from '../bridge/vaultChanges';
import { vaultTree } from '../bridge/vaultTree';
import { calendarAnchor, calendarSources, hiddenCalendars } from '../calendar/calendarState';
import { enabledSystemCalendars } from '../calendar/calendarSync';
import { explorerLayout } from '../state/explorer/explorerLayout';
import { onPreferencesChange } from '../state/settings/preferenceFiles';
import { preferences } from '../state/settings/preferences';
import { remoteSpaces, spaces } from '../state/sharing/sharedFolders';
import { taskRevision } from '../state/tasks/taskMap';
import { today } from '../state/today';
import { onUserStateReload } from '../state/userState';
import { schemaRevision } from '../state/vault/revisions';
import { tasksShowDone } from '../tasks/view/viewState';
import { buildExplorerSnapshot } from './explorerSnapshot';

const quietMs = 250;
const longestWaitMs = 1000;

/** When one of these changes, the snapshot may have. */
const snapshotInputs: readonly ReadonlySignal<unknown>[] = [
  vaultTree,
  vaultRevision,
  preferences,
  explorerLayout,
  // A note's type gives it an icon.
  schemaRevision,
  // The lists of tasks and their counts.
  taskRevision,
  today,
  tasksShowDone,
  // The calendars, and who shares them.
  calendarSources,
  hiddenCalendars,
  calendarAnchor,
  enabledSystemCalendars,
  spaces,
  remoteSpaces,
];

let timer: ReturnType<typeof setTimeout> | undefined;
let burstStart: number | null = null;
let sent: { readonly root: readonly ExplorerNode[]; readonly restText: string; readonly text: string } | null = null;

function scheduleSnapshot(): void {
  const now = performance.now();
  burstStart ??= now;
  clearTimeout(timer);
  timer = setTimeout(sendExplorerSnapshot, Math.max(0, Math.min(quietMs, burstStart + longestWaitMs - now)));
}

function sendExplorerSnapshot(): void {
  burstStart = null;
  try {
    const snapshot = buildExplorerSnapshot();
    const { root, ...rest } = snapshot;
    const restText = JSON.stringify(rest);
    // Every save comes here: an unchanged tree isn't written out just to find that it is.
    if (sent?.root === root && sent.restText === restText) return;
    const text = JSON.stringify(snapshot);
    if (text !== sent?.text) sendHostEventText('explorer', text);
    sent = { root, restText, text };
  } catch (error) {
    console.error('explorer snapshot failed', error);
  }
}

/** Sends the event "explorer" when changes have come to rest, at least once a second while they go on. */
export function startSnapshotSender(): void {
  effect(() => {
    for (const input of snapshotInputs) input.value;
    scheduleSnapshot();
  });
  // What is stored can change behind a value that this device overrides.
  onPreferencesChange(scheduleSnapshot);
  onUserStateReload(scheduleSnapshot);
}
