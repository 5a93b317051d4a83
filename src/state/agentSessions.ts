import { leaves } from './leaves';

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
export function agentIdOfSession(key: string): string | null {
  const agent = key.split(':')[isUnstartedSession(key) ? 1 : 0] ?? '';
  return agentLabels.has(agent) ? agent : null;
}

/** Null until the session has started. */
export function sessionIdOfKey(key: string): string | null {
  return isUnstartedSession(key) || !key.includes(':') ? null : key.slice(key.indexOf(':') + 1);
}

/** What people call the agent of a session. */
export function agentLabelOf(key: string): string | null {
  return agentLabels.get(agentIdOfSession(key) ?? '') ?? null;
}

/** The leaf id of an open tab whose session has started. A phone's host mounts no agent tab, so there it finds none. */
export function findAgentTab(): string | null {
  return (
    [...leaves.peek().values()].find(({ kind, target }) => kind === 'agent' && !isUnstartedSession(target))?.id ?? null
  );
}

/** The key of the session that a tab shows; null for any other leaf. */
export async function openAgentSession(leafId: string): Promise<string | null> {
  const leaf = leaves.peek().get(leafId);
  return leaf?.kind === 'agent' && !isUnstartedSession(leaf.target) ? leaf.target : null;
}
