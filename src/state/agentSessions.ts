import { type ReadonlySignal, signal } from '@preact/signals';
import type { AgentThread } from './agentThreads';

const agentLabels: ReadonlyMap<string, string> = new Map([
  ['omp', 'omp'],
  ['claude', 'Claude Code'],
  ['codex', 'Codex'],
]);

/** A session's key is "<agent>:<session id>" once it has started, and "new:<agent>:<random id>" before. */
export function isUnstartedSession(key: string | null): boolean {
  return key === null || key.startsWith('new:');
}

/** Null for an agent that isn't known. */
function agentIdOfSession(key: string): string | null {
  const agent = key.split(':')[isUnstartedSession(key) ? 1 : 0] ?? '';
  return agentLabels.has(agent) ? agent : null;
}

/** The id of a session by its key; null until the session has started. */
export function sessionIdOfKey(key: string): string | null {
  return isUnstartedSession(key) || !key.includes(':') ? null : key.slice(key.indexOf(':') + 1);
}

/** What people call the agent of a session. */
export function agentLabelOf(key: string): string | null {
  return agentLabels.get(agentIdOfSession(key) ?? '') ?? null;
}

export interface AgentSession {
  readonly agent: string;
  readonly sessionId: string;
  /** "idle", "starting", "loading", "working", "needs-you", "error", "closed" and others. */
  readonly state: string;
  readonly thread: AgentThread;
  /** What the agent can do, in its own words. */
  readonly caps: unknown;
}

const sessions = signal<ReadonlyMap<string, AgentSession>>(new Map());

/** The sessions that the desktop has told of, by key. On a phone there are none. */
export const agentSessionStates: ReadonlySignal<ReadonlyMap<string, AgentSession>> = sessions;

/** Changes the record of a session, and only that: `storeAgentSession` also does what follows from it. */
export function setAgentSession(key: string, session: AgentSession): void {
  sessions.value = new Map(sessions.peek()).set(key, session);
}

/** Whether the session of a key is known and in one of these states. */
export function isAgentSessionIn(key: string | null, ...states: readonly string[]): boolean {
  return states.includes(sessions.peek().get(key ?? '')?.state ?? '');
}

/** Whether a prompt has to wait for the session. */
export function isAgentBusy(key: string): boolean {
  return isAgentSessionIn(key, 'working', 'needs-you', 'loading', 'starting');
}
