import { ipcRenderer } from '../bridge/desktop/ipcRenderer';
import { agentChannels } from '../bridge/desktop/sessionChannels';
import { errorText } from '../bridge/hostErrors';
import { toastError } from '../shared/toast/toast';
import { isAgentBusy } from './agentSessions';
import type { PromptBlock } from './agentThreads';

type Prompt = readonly PromptBlock[];

/** What the first prompt of a new tab starts with, by leaf id. */
export const pendingAgentPrompts = new Map<string, string>();

/** By the session's key, the oldest first. */
const queuedPrompts = new Map<string, Prompt[]>();

/** A failure of the desktop's channel, without what the channel puts in front of it. */
export function cleanChannelError(failure: unknown): string {
  return errorText(failure).replace(/^Error invoking remote method '[^']*': (?:\w*Error: )?/, '');
}

/** Sends a prompt over the desktop's channel. A failure, which on a phone is certain, ends in a toast. */
async function sendAgentPrompt(key: string, blocks: Prompt): Promise<void> {
  try {
    await ipcRenderer.invoke(agentChannels.prompt, key, blocks);
  } catch (failure) {
    toastError(cleanChannelError(failure));
  }
}

/** Sends a prompt at once, unless the session is busy or older ones wait for it. */
export function queueAgentPrompt(key: string, blocks: Prompt): void {
  const queue = queuedPrompts.get(key) ?? [];
  if (isAgentBusy(key) || queue.length > 0) queuedPrompts.set(key, [...queue, blocks]);
  else void sendAgentPrompt(key, blocks);
}

/** Sends the prompt that has waited longest, if any does. */
export function sendNextAgentPrompt(key: string): void {
  const blocks = queuedPrompts.get(key)?.shift();
  if (blocks) void sendAgentPrompt(key, blocks);
}
