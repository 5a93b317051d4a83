import { vaultPath } from '../bridge/vaultTree';
import { isOneOf } from '../shared/recordRules';
import { sendNextAgentPrompt } from './agentPrompts';
import { type AgentSession, agentSessionStates, isAgentBusy, setAgentSession } from './agentSessions';
import { retitleAgentTabs } from './agentTabs';
import { threadTitle } from './agentThreads';
import { agentTools } from './settings/preferenceTable';
import { patchUserState, userState } from './userState';
import { maxAgentRecents, type UserState } from './userStateFormat';

type RecentSession = UserState['agents']['recent'][number];
type SessionName = Pick<AgentSession, 'agent' | 'sessionId'>;

function isSameSession(a: SessionName, b: SessionName): boolean {
  return a.agent === b.agent && a.sessionId === b.sessionId;
}

/** Puts a session first among the user's recent ones. */
export function rememberRecentSession(entry: RecentSession): void {
  const others = userState().agents.recent.filter((other) => !isSameSession(other, entry));
  patchUserState({ agents: { recent: [entry, ...others].slice(0, maxAgentRecents) } });
}

function rememberTitle({ agent, sessionId }: SessionName, title: string | null): void {
  // The user's state can't hold an agent that isn't known.
  if (title === null || sessionId === '' || !isOneOf(agentTools, agent)) return;
  const known = userState().agents.recent.find((other) => isSameSession(other, { agent, sessionId }));
  if (known?.title === title) return;
  rememberRecentSession({ agent, sessionId, cwd: known?.cwd ?? vaultPath() ?? '', title, updatedAt: Date.now() });
}

/** Takes what the desktop tells of a session: its tabs follow its title, and once it is free the next prompt goes out. */
export function storeAgentSession(key: string, session: AgentSession): void {
  const before = agentSessionStates.peek().get(key);
  const wasBusy = isAgentBusy(key);
  setAgentSession(key, session);
  const title = threadTitle(session.thread);
  if (title !== (before ? threadTitle(before.thread) : null)) {
    retitleAgentTabs(key, title);
    rememberTitle(session, title);
  }
  if (wasBusy && session.state === 'idle') sendNextAgentPrompt(key);
}
