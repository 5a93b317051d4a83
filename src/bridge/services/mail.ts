import { errorText } from '../hostErrors';
import { requestHost } from '../hostRequest';
import type { AnswerOf, ArgumentsOf } from '../records/contract';
import type {
  AgentMailPolicy,
  MailAnswer,
  MailArchiveState,
  MailControlMessage,
  MailPartRef,
  MailRunnerState,
} from '../records/mail';
import type { MailStoreRequests } from '../records/mailMethods';

/** Starts the process that fetches and sends. Can be asked again. */
export function mailRunnerStart(): Promise<MailRunnerState> {
  return requestHost('host.mailRunnerStart');
}

/** Answers only whether the runner took the message; what comes of it arrives as mail events. */
export function mailControl(command: MailControlMessage): Promise<MailAnswer> {
  return requestHost('host.mailControl', [command]);
}

/** Sources that the page may load for remote pictures, aligned with their addresses. */
export function mailImages(urls: readonly string[]): Promise<readonly (string | null)[]> {
  return requestHost('host.mailImages', [urls]);
}

export function mailOpenAttachment(part: MailPartRef): Promise<MailAnswer> {
  return requestHost('host.mailOpenAttachment', [part]);
}

export function mailSaveAttachmentAs(part: MailPartRef): Promise<MailAnswer> {
  return requestHost('host.mailSaveAttachmentAs', [part]);
}

/** Lets a draft go out at `sendAt`, provided that it still is what `hash` stands for. */
export async function approveSend({ approval, hash, sendAt }: SendApproval): Promise<MailAnswer> {
  try {
    return await requestMailStore('approveSend', [approval, hash, sendAt]);
  } catch (error) {
    return { ok: false, error: errorText(error) };
  }
}

function requestMailStore<Name extends keyof MailStoreRequests>(
  method: Name,
  args: ArgumentsOf<MailStoreRequests[Name]>,
) {
  return requestHost('host.mail', [method, args]) as Promise<AnswerOf<MailStoreRequests[Name]>>;
}

export interface SendApproval {
  readonly approval: string;
  readonly hash: string;
  /** Milliseconds since the epoch. */
  readonly sendAt: number;
}

/** How far the archive of each mail account is, by account. */
export function mailArchiveStates(): Promise<Readonly<Record<string, MailArchiveState>>> {
  return requestHost('host.mailArchiveStates');
}

/** What agents may do with mail is decided on a computer. */
export async function setAgentMailPolicy(_policy: AgentMailPolicy): Promise<MailAnswer> {
  return { ok: false, error: 'Agents use email from a computer.' };
}

export async function listAgentMailTargets(): Promise<readonly { readonly id: string; readonly detected: boolean }[]> {
  return [];
}
