import { effect } from '@preact/signals';
import { h, render } from 'preact';
import { startBases } from '../bases/startBases';
import { startAppLock } from '../bridge/desktop/appLock';
import { sendHostEvent } from '../bridge/hostCall';
import { loadVault } from '../bridge/vaultChanges';
import { vaultError } from '../bridge/vaultTree';
import { startCalendarState } from '../calendar/calendarState';
import { startBoardCameras } from '../canvas/boardCameras';
import { startBoardEmbeds } from '../canvas/boardEmbed';
import { startCanvasSettings } from '../canvas/boardSettings';
import { startMediaInfo } from '../components/media/mediaInfo';
import { startDailyStrip } from '../components/noteHeader/DailyStrip';
import { startPropertyFolds } from '../components/properties/propertyFolds';
import { keepCursorInView } from '../editor/noteEditor/keepCursorInView';
import { warmUpNote } from '../editor/noteEditor/warmUpNote';
import { startBackupNotices } from '../live/backup/backupNotices';
import { startCoediting } from '../live/coedit/coeditExtension';
import { startNotePresence } from '../live/presence/NotePresence';
import { startPresence } from '../live/presence/startPresence';
import { startSharing } from '../live/sharing/startSharing';
import { startWebLinks } from '../live/webLinks/webLinks';
import { startMail } from '../mail/startMail';
import { startWatchingTaps } from '../shared/secondTap';
import { whenIdle } from '../shared/whenIdle';
import { withFallback } from '../shared/withFallback';
import { startAccountStatus } from '../state/account';
import { startAppearance } from '../state/appearance/applyAppearance';
import { startTextScale } from '../state/appearance/textScale';
import { startVaultTheme } from '../state/appearance/vaultTheme';
import { startExplorerLayout } from '../state/explorer/explorerLayout';
import { startLayoutMoves } from '../state/explorer/layoutPaths';
import { startRecentFiles } from '../state/explorer/recentFiles';
import { startTreeState } from '../state/explorer/treeState';
import { startFollowingMoves } from '../state/files/followMoves';
import { startInputDrafts } from '../state/inputDrafts';
import { leaves } from '../state/leaves';
import { startPeeks } from '../state/peeks/peeks';
import { startPreferences } from '../state/settings/preferences';
import { startSharingWatch } from '../state/sharing/refreshSharing';
import { taskParentOf } from '../state/tasks/taskMap';
import { startThumbnails } from '../state/thumbnails';
import { startToday } from '../state/today';
import { startArtifactRevisions } from '../state/vault/artifactRevisions';
import { startDesignSystems } from '../state/vault/designSystems';
import { startRenderedNotes } from '../state/vault/renderedNotes';
import { startReservedPropertyNotice } from '../state/vault/reservedProperties';
import { vaultSchema } from '../state/vault/vaultSchema';
import { startTasks } from '../tasks/startTasks';
import { startSheets } from '../viewers/sheet/startSheets';
import { startVoiceArea } from '../voice/startVoiceArea';
import { startContextMenuPeeks } from './contextMenuPeek';
import { startIcons } from './iconFiles';
import { startLongPresses } from './longPress';
import { startNavigationGuard } from './navigationGuard';
import { OverlayHosts } from './OverlayHosts';
import { startOverlayEvents } from './overlays';
import { requirePageElement } from './pageElement';
import { startSavingOnLeave } from './saveMembers';
import { startScrollKeys } from './scrollKeys';
import { startSettingsFiles } from './settingsFiles';
import { startSnapshotSender } from './snapshotSender';
import { startFetchingScreens } from './surfaces';
import { startTouchEvents } from './touchOwned';

/** All that runs at the start, in order. Nothing of it ends before the page does. */
const startFunctions: readonly (() => void)[] = [
  startAppLock,
  startIcons,
  startPreferences,
  startExplorerLayout,
  startLayoutMoves,
  startTreeState,
  startRecentFiles,
  startFollowingMoves,
  startThumbnails,
  startSettingsFiles,
  startCanvasSettings,
  startBoardCameras,
  startAppearance,
  startTextScale,
  startVaultTheme,
  startRenderedNotes,
  startArtifactRevisions,
  startMediaInfo,
  startBases,
  startBoardEmbeds,
  startSheets,
  startDesignSystems,
  startPropertyFolds,
  startInputDrafts,
  startReservedPropertyNotice,
  startVaultErrors,
  startVault,
  startToday,
  startTasks,
  startCalendarState,
  startVoiceArea,
  startDailyStrip,
  startSnapshotSender,
  startAccountStatus,
  startSharingWatch,
  startPresence,
  startMail,
  startNotePresence,
  startSharing,
  startWebLinks,
  startBackupNotices,
  startCoediting,
  startPeeks,
  startWatchingTaps,
  startOverlayHosts,
  startContextMenuPeeks,
  startLongPresses,
  startKeepingCursorInView,
  startOverlayEvents,
  startTouchEvents,
  startScrollKeys,
  startNavigationGuard,
  startSavingOnLeave,
  startEditorWarmUp,
  startFetchingScreens,
];

export function start(): void {
  for (const startFunction of startFunctions) startFunction();
}

/** Hands each failure of the vault to the host, which shows it in one line. */
function startVaultErrors(): void {
  effect(() => {
    const message = vaultError.value;
    if (message !== null) sendHostEvent('error', { message });
  });
}

function startVault(): void {
  // Nearly every note needs the declared properties before it can be shown.
  void loadVault().then(() => {
    whenIdle(() => withFallback(vaultSchema, null));
    // Whoever lists tasks needs to know which are subtasks, and that is a call for each project.
    whenIdle(() => taskParentOf.peek());
  });
}

function startOverlayHosts(): void {
  render(h(OverlayHosts, {}), requirePageElement('hosts'));
}

function startKeepingCursorInView(): void {
  addEventListener('resize', keepCursorInView);
  // Some keyboards only cover the window.
  visualViewport?.addEventListener('resize', keepCursorInView);
}

/**
 * Unless something is open by then: the first note then opens nearly as fast as any other. V8 makes machine code only of
 * what has run several times, and a tap can come in between the rounds.
 */
function startEditorWarmUp(rounds = 3): void {
  whenIdle(() => {
    if (leaves.peek().size > 0) return;
    warmUpNote();
    if (rounds > 1) startEditorWarmUp(rounds - 1);
  });
}
