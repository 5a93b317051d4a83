/**
 * All that crosses the bridge, joined from the areas. Each map names methods with their arguments and answers as they
 * travel, in JSON. The page asks by these maps and the host's tables satisfy them, so neither side can change alone.
 */

import type { BaseCalls } from './bases';
import type { BoardCalls } from './boards';
import type { CalendarCalls, CalendarPushes, CalendarRequests } from './calendar';
import type { BundleCalls, DeviceRequests, PickedFileCalls } from './device';
import type { LinkPreviewRequests } from './linkPreview';
import type { MailAttachmentRequests, MailCalls, MailPushes, MailRequests } from './mailMethods';
import type { IndexCalls } from './noteIndex';
import type { ChartCalls, DiagramCalls, RenderCalls } from './rendering';
import type { BackupRequests, SharingCalls, SharingPushes, SharingRequests } from './sharing';
import type { SheetCalls } from './sheets';
import type { TaskCalls } from './tasks';
import type { FileCalls, FilePushes, FileRequests } from './vault';
import type { VoicePushes, VoiceRequests } from './voice';

/** Methods that block the page until the host has answered. */
export interface HostCalls
  extends FileCalls,
    IndexCalls,
    RenderCalls,
    ChartCalls,
    DiagramCalls,
    TaskCalls,
    CalendarCalls,
    BaseCalls,
    BoardCalls,
    SheetCalls,
    PickedFileCalls,
    BundleCalls,
    MailCalls,
    SharingCalls {}

/** Methods that are answered later. A map names the answer itself, not its promise. */
export interface HostRequests
  extends FileRequests,
    CalendarRequests,
    DeviceRequests,
    LinkPreviewRequests,
    MailRequests,
    MailAttachmentRequests,
    VoiceRequests,
    SharingRequests,
    BackupRequests {}

/** Members of the page's `orvuContent` through which the host tells news. */
export interface HostPushes extends FilePushes, CalendarPushes, MailPushes, VoicePushes, SharingPushes {}

/** The arguments of a method of any map. */
export type ArgumentsOf<Method> = Method extends (...args: infer Args) => unknown ? Args : never;

export type AnswerOf<Method> = Method extends (...args: never[]) => infer Answer ? Answer : never;

/** The arguments as one list, which a caller may leave out when the method needs none. */
export type ArgumentList<Method> =
  [] extends ArgumentsOf<Method> ? [args?: ArgumentsOf<Method>] : [args: ArgumentsOf<Method>];

/** A map of requests as its caller sees it. */
export type Promised<Requests> = {
  readonly [Name in keyof Requests]: (...args: ArgumentsOf<Requests[Name]>) => Promise<AnswerOf<Requests[Name]>>;
};
