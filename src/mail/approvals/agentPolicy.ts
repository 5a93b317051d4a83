import { computed, effect, untracked } from '@preact/signals';
import type { AgentMailPolicy } from '../../bridge/records/mail';
import { setAgentMailPolicy } from '../../bridge/services/mail';
import { parseJsonObject } from '../../shared/parseJson';
import { isPlainObject } from '../../shared/recordRules';
import { preferences } from '../../state/settings/preferences';
import { bumpMail, readEachRevision } from '../mailState';

export type AgentAccountPolicy = AgentMailPolicy['accounts'][string];

/** What agents may do in an account, from least to most. */
export const agentAccessLevels = [
  { id: 'off', label: 'No access' },
  { id: 'read', label: 'Read' },
  { id: 'organize', label: 'Read & organize' },
  { id: 'draft', label: 'Draft replies' },
  { id: 'send', label: 'Draft & send' },
] as const;

function accountEntry([id, entry]: [string, unknown]): [string, AgentAccountPolicy][] {
  if (!isPlainObject(entry)) return [];
  const access = agentAccessLevels.find((level) => level.id === entry.access)?.id;
  return access ? [[id, { access, auto_send: entry.auto_send === true }]] : [];
}

/** Reads what agents may do with mail. Null for anything that is no policy. Accounts with an unknown level are dropped. */
export function parseAgentMailPolicy(text: string | null): AgentMailPolicy | null {
  const value = parseJsonObject(text ?? '');
  if (!value) return null;
  const { v, agents, undo_seconds, accounts } = value;
  if (v !== 1 || typeof agents !== 'boolean' || typeof undo_seconds !== 'number') return null;
  if (typeof accounts !== 'object' || accounts === null) return null;
  return { v, agents, undo_seconds, accounts: Object.fromEntries(Object.entries(accounts).flatMap(accountEntry)) };
}

export const agentMailPolicy = readEachRevision(null, (store) => parseAgentMailPolicy(store.policyJson()));

const undoSeconds = computed(() => preferences.value.mailUndoSendSeconds);

/** Stores it with the user's own undo window. Always refused on a phone. */
export async function storeAgentMailPolicy(policy: Omit<AgentMailPolicy, 'undo_seconds'>): Promise<void> {
  const { ok, error } = await setAgentMailPolicy({ ...policy, undo_seconds: undoSeconds.peek() });
  bumpMail();
  if (!ok) throw new Error(error);
}

/** Keeps the undo window of agents equal to the user's. Answers the function that ends it. */
export function keepPolicyUndoWindow(): () => void {
  return effect(() => {
    const seconds = undoSeconds.value;
    const policy = untracked(() => agentMailPolicy.value);
    if (policy && policy.undo_seconds !== seconds) storeAgentMailPolicy(policy).catch(() => {});
  });
}
