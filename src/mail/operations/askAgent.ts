import { pendingAgentPrompts } from '../../state/agentPrompts';
import { openAgentTab } from '../../state/agentTabs';
import { threadOfMailKey } from './threadOfMailKey';

/** Opens an agent session whose first prompt names the conversations. Offered on a desktop only. */
export function askAgentAboutThreads(keys: readonly string[]): void {
  const threads = keys.flatMap((key) => threadOfMailKey(key) ?? []);
  const leafId = threads.length > 0 ? openAgentTab({}) : null;
  if (leafId === null) return;
  const noun = threads.length === 1 ? 'email thread' : 'email threads';
  const named = threads.map(({ thread, subject }) => `${thread} (“${subject}”)`).join(', ');
  pendingAgentPrompts.set(leafId, `About ${noun} ${named}, from orvu mail: `);
}
