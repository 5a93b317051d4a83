import { EventHub } from '../shared/eventHub';
import { isPlainObject } from '../shared/recordRules';
import { deliverLiveEvent } from './liveEvents';
import type { CalendarSyncReport } from './records/calendar';
import type { HostPushes } from './records/contract';
import type { MailEvent, MailExit, MailReveal } from './records/mail';
import type { BackupRestoreReport } from './records/sharing';
import type { SelectionRequest, VoiceEvent, VoiceSettings, VoiceStatus } from './records/voice';

/** Spoken text for the note that was last written in. */
export interface DictationText {
  readonly kind: 'final' | 'partial';
  readonly text: string | undefined;
  readonly committed: string;
  readonly tentative: string;
}

// The hubs are there before the host says anything. What is pushed while nobody listens is not told again.
const mailEventHub = new EventHub<MailEvent>();
const mailExitHub = new EventHub<MailExit>();
const mailRevealHub = new EventHub<MailReveal>();
const voiceEventHub = new EventHub<VoiceEvent>();
const selectionRequestHub = new EventHub<Pick<SelectionRequest, 'req'>>();
export const dictationHub = new EventHub<DictationText>();
const voiceStatusHub = new EventHub<VoiceStatus>();
export const voiceDeviceHub = new EventHub<VoiceSettings>();
const backupChangedHub = new EventHub();
const backupRestoredHub = new EventHub<BackupRestoreReport>();
const backupNoticeHub = new EventHub<string>();
const calendarSyncReportListeners = new EventHub<CalendarSyncReport>();

type Subscribe<T> = (listener: (value: T) => void) => () => void;

const subscribe =
  <T>(hub: EventHub<T>): Subscribe<T> =>
  (listener) =>
    hub.on(listener);

export const subscribeMailEvents = subscribe(mailEventHub);
export const subscribeMailExit = subscribe(mailExitHub);
export const subscribeMailReveal = subscribe(mailRevealHub);
export const subscribeVoiceEvents = subscribe(voiceEventHub);
export const subscribeSelectionRequests = subscribe(selectionRequestHub);
export const subscribeDictation = subscribe(dictationHub);
export const subscribeVoiceStatus = subscribe(voiceStatusHub);
export const subscribeVoiceDevice = subscribe(voiceDeviceHub);
export const subscribeBackupChanged = subscribe(backupChangedHub);
export const subscribeBackupRestored = subscribe(backupRestoredHub);
export const subscribeBackupNotice = subscribe(backupNoticeHub);
export const subscribeCalendarSyncReports = subscribe(calendarSyncReportListeners);

function deliverCalendarSyncReport(report: CalendarSyncReport): void {
  calendarSyncReportListeners.deliver(report);
}

/** Some voice events have a second hub for those who want nothing else. */
function deliverVoiceEvent(event: VoiceEvent): void {
  voiceEventHub.deliver(event);
  if (event.t === 'selection-request') selectionRequestHub.deliver({ req: event.req });
  else if (event.t === 'final' && event.target === 'orvu') {
    dictationHub.deliver({ kind: 'final', text: event.text, committed: '', tentative: '' });
  }
}

/**
 * The members of `orvuContent` through which the host pushes, each with the test that a value must pass and the hub
 * that gets it. A value is given as JSON text or as it is; one that fails its test is dropped.
 */
export const pushMembers = {
  liveEvent: push(isPlainObject, { deliver: deliverLiveEvent }),
  mailEvent: push(hasText('t'), mailEventHub),
  mailExit: push(hasKey('code'), mailExitHub),
  mailReveal: push(isPlainObject, mailRevealHub),
  voiceEvent: push(hasText('t'), { deliver: deliverVoiceEvent }),
  voiceStatus: push(hasText('status'), voiceStatusHub),
  backupChanged: () => backupChangedHub.deliver(),
  backupRestored: push(isPlainObject, backupRestoredHub),
  /** Text for people, never JSON. */
  backupNotice(text: unknown) {
    if (typeof text === 'string' && text !== '') backupNoticeHub.deliver(text);
  },
  calendarSyncReport: push(hasKey('at'), { deliver: deliverCalendarSyncReport }),
} as const satisfies Record<Exclude<keyof HostPushes, 'applyWatchEvents'>, (pushed: unknown) => void>;

type Test = (value: unknown) => boolean;

/** The test tells what a value is; the rest of the record is the host's word. */
function push<T>(accepts: Test, hub: Pick<EventHub<T>, 'deliver'>): (pushed: unknown) => void {
  return (pushed) => {
    const value: unknown = typeof pushed === 'string' ? JSON.parse(pushed) : pushed;
    if (accepts(value)) hub.deliver(value as T);
  };
}

function hasKey(key: string): Test {
  return (value) => isPlainObject(value) && key in value;
}

function hasText(key: string): Test {
  return (value) => isPlainObject(value) && typeof value[key] === 'string';
}
