import { ipcRenderer } from '../bridge/desktop/ipcRenderer';
import { agentChannels } from '../bridge/desktop/sessionChannels';
import { confirm } from '../shared/dialog/dialogState';
import { randomUuid } from '../shared/randomId';
import { isText } from '../shared/recordRules';
import { cleanChannelError } from './agentPrompts';
import { isAgentSessionIn, isUnstartedSession } from './agentSessions';
import { desktopPanes } from './desktopPanes';
import { nearestFirst, persistTabs, type Tab, tabsOfKind } from './desktopTabs';
import { leaves, patchLeaf, setLeafTarget } from './leaves';
import { closeLeaf, openTarget } from './navigate';
import { preferences } from './settings/preferences';

interface AgentTabOptions {
  readonly agent?: string;
  /** "<agent>:<session id>" of a session that has started. */
  readonly key?: string;
  readonly title?: string;
  readonly pane?: string;
}

/** Why the session of a tab did not open, by leaf id. */
export const agentOpenErrors = new Map<string, string>();

/** By leaf id. One that failed is forgotten, so that it can be tried again. */
const sessionOpens = new Map<string, Promise<string | null>>();

function tabsOfSession(key: string | undefined): Tab[] {
  return tabsOfKind('agent').filter(({ leaf }) => leaf.target === key);
}

function startedTabs(): Tab[] {
  return tabsOfKind('agent').filter(({ leaf }) => !isUnstartedSession(leaf.target));
}

/** Goes to the tab of a session, or asks for a new one, and answers its leaf id. On a phone the host is asked, and the answer is null. */
export function openAgentTab(options: AgentTabOptions = {}): string | null {
  const { agent = preferences.peek().agentDefault, key, title = key ? 'Session' : 'New session', pane } = options;
  const [tab] = tabsOfSession(key);
  if (!tab) return openTarget('agent', key ?? `new:${agent}:${randomUuid()}`, title, pane);
  desktopPanes.activateLeaf(tab.paneId, tab.leaf.id);
  return tab.leaf.id;
}

/** The leaf id of the nearest tab whose agent is idle, or else of the nearest one whose agent still runs. */
export function findAgentTab(): string | null {
  const usable = nearestFirst(startedTabs()).filter(({ leaf }) => !isAgentSessionIn(leaf.target, 'error', 'closed'));
  return (usable.find(({ leaf }) => isAgentSessionIn(leaf.target, 'idle')) ?? usable[0])?.leaf.id ?? null;
}

/** Has the desktop open the session of a tab, once, and answers its key. Null when that fails, and for any other leaf. */
export function openAgentSession(leafId: string): Promise<string | null> {
  const leaf = leaves.peek().get(leafId);
  if (leaf?.kind !== 'agent') return Promise.resolve(null);
  const open =
    sessionOpens.get(leafId) ??
    bindSession(leafId, leaf.target).catch((failure: unknown) => {
      sessionOpens.delete(leafId);
      agentOpenErrors.set(leafId, cleanChannelError(failure));
      return null;
    });
  sessionOpens.set(leafId, open);
  return open;
}

async function bindSession(leafId: string, target: string | null): Promise<string> {
  agentOpenErrors.delete(leafId);
  const key = await ipcRenderer.invoke(agentChannels.open, target);
  if (!isText(key)) throw new Error('The agent named no session.');
  setLeafTarget(leafId, key);
  persistAgentTabs();
  return key;
}

/** Renames the tabs of a session. Without a title they keep theirs. */
export function retitleAgentTabs(key: string, title: string | null): void {
  if (!title) return;
  for (const { leaf } of tabsOfSession(key)) patchLeaf(leaf.id, { title });
  persistAgentTabs();
}

/** Remembers the tabs of started sessions for the next start. */
function persistAgentTabs(): void {
  const tabs = startedTabs().map(({ leaf, paneId, index }) => ({
    leafId: leaf.id,
    paneId,
    index,
    key: leaf.target ?? '',
    title: leaf.title,
  }));
  persistTabs('agentTabs', tabs);
}

const stopQuestion = {
  title: 'Stop this session?',
  body: 'The agent is still working. Closing the tab stops it.',
  confirmLabel: 'Close',
  destructive: true,
};

/** Closes any tab. It asks first where that would stop an agent at its work. */
export async function closeAgentTab(paneId: string, leafId: string): Promise<void> {
  const leaf = leaves.peek().get(leafId);
  const isAtWork = leaf?.kind === 'agent' && isAgentSessionIn(leaf.target, 'working', 'needs-you');
  if (!isAtWork || (await confirm(stopQuestion))) closeLeaf(paneId, leafId);
}
