import { ipcRenderer } from '../bridge/desktop/ipcRenderer';
import { agentChannels } from '../bridge/desktop/sessionChannels';
import { errorText } from '../bridge/hostErrors';
import { randomUuid } from '../shared/randomId';
import { toast } from '../shared/toast/toast';
import { closeLeaf, openTarget } from './navigate';
import { preferences } from './settings/preferences';

/** One piece of a prompt. Pictures and other kinds carry fields of their own. */
export interface PromptBlock {
  readonly type: string;
  readonly [field: string]: unknown;
}

interface AgentTabOptions {
  readonly agent?: string;
  /** "<agent>:<session id>" of a session that has started. */
  readonly key?: string;
  readonly title?: string;
}

/** What the first prompt of a new tab starts with, by leaf id. */
export const pendingAgentPrompts = new Map<string, string>();

/** Asks for the tab of an agent session and answers its leaf id. On a phone the host is asked, and the answer is null. */
export function openAgentTab({
  agent = preferences.peek().agentDefault,
  key,
  title,
}: AgentTabOptions = {}): string | null {
  return openTarget('agent', key ?? `new:${agent}:${randomUuid()}`, title ?? (key ? 'Session' : 'New session'));
}

/** A failure of the desktop's channel, without what the channel puts in front of it. */
export function cleanChannelError(failure: unknown): string {
  return errorText(failure).replace(/^Error invoking remote method '[^']*': (?:\w*Error: )?/, '');
}

/** Sends a prompt over the desktop's channel. A failure, which on a phone is certain, ends in a toast. */
export async function sendAgentPrompt(key: string, blocks: readonly PromptBlock[]): Promise<void> {
  try {
    await ipcRenderer.invoke(agentChannels.prompt, key, blocks);
  } catch (failure) {
    toast(cleanChannelError(failure), undefined, 'error');
  }
}

/** A prompt waits only for a busy session, and a phone has none. */
export function queueAgentPrompt(key: string, blocks: readonly PromptBlock[]): void {
  void sendAgentPrompt(key, blocks);
}

/** Closes any tab. Only a session at work would have to be asked about first, and a phone has none. */
export function closeAgentTab(paneId: string, leafId: string): void {
  closeLeaf(paneId, leafId);
}
