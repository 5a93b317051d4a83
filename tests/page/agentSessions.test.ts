import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { host } from '../support/pageHost';
import { orvuContent } from '../../src/shell/orvuContent';
import { queueAgentPrompt } from '../../src/state/agentPrompts';
import {
  agentOpenErrors,
  closeAgentTab,
  findAgentTab,
  openAgentSession,
  openAgentTab,
} from '../../src/state/agentTabs';
import { activeLeaf, type LeafKind, setSingleLeaf } from '../../src/state/leaves';
import { storeAgentSession } from '../../src/state/storeAgentSession';
import { goToTerminal, persistTerminalTabs, terminalTabStates } from '../../src/state/terminals';
import { userState } from '../../src/state/userState';
import { workspaceState } from '../../src/state/workspaceState';
import '../../src/shell/main';

/** The other end of the channel, which only a desktop has. */
const desktop = vi.hoisted(() => ({ got: [] as unknown[][], isDown: false }));

vi.mock('../../src/bridge/desktop/ipcRenderer', async (original) => ({
  ...(await original<object>()),
  ipcRenderer: {
    on() {},
    send() {},
    sendSync: () => false,
    async invoke(...message: unknown[]) {
      if (desktop.isDown) throw new Error("Error invoking remote method 'acp-open': TypeError: not installed");
      desktop.got.push(message);
      return 'omp:started';
    },
  },
}));

function openTab(id: string, kind: LeafKind, target: string | null): void {
  setSingleLeaf({ id, kind, target, title: 'New', dirty: false, history: [], historyIndex: 0, mode: 'live' });
}

function tell(sessionId: string, state: string, title: string | null = null): void {
  const thread = { items: [], plan: [], commands: [], config: [], usage: null, title, nextSeq: 0 };
  storeAgentSession(`omp:${sessionId}`, { agent: 'omp', sessionId, state, thread, caps: {} });
}

beforeAll(() => {
  document.body.innerHTML = '<div id="surface"></div><div id="hosts"></div>';
  orvuContent.init(host.initOptions());
});

beforeEach(() => {
  Object.assign(desktop, { got: [], isDown: false });
});

test('a tab opens its session once, again after a failure, and is remembered from then on', async () => {
  openTab('new', 'agent', 'new:omp:1');
  desktop.isDown = true;
  expect(await openAgentSession('new')).toBeNull();
  expect([agentOpenErrors.get('new'), findAgentTab()]).toEqual(['not installed', null]);
  desktop.isDown = false;
  expect(await Promise.all(['new', 'new'].map(openAgentSession))).toEqual(['omp:started', 'omp:started']);
  expect(desktop.got).toHaveLength(1);
  expect(workspaceState().agentTabs).toEqual([
    { leafId: 'new', paneId: 'embed', index: 0, key: 'omp:started', title: 'New' },
  ]);
  expect([findAgentTab(), openAgentTab({ key: 'omp:started' })]).toEqual(['new', 'new']);
  tell('started', 'error');
  expect(findAgentTab()).toBeNull();
});

test('a new title renames the tab and puts the session first among the recent ones', () => {
  openTab('tea', 'agent', 'omp:tea');
  tell('tea', 'idle', 'Tea');
  tell('rice', 'idle', 'Rice');
  tell('tea', 'idle', 'Green tea');
  tell('rice', 'working', 'Rice');
  expect(activeLeaf.value?.title).toBe('Green tea');
  expect(userState().agents.recent.map(({ title }) => title)).toEqual(['Green tea', 'Rice']);
});

test('prompts wait for a busy session and go out one at a time, in order', () => {
  const sent = () => desktop.got.map(([, , blocks]) => blocks);
  tell('queue', 'working');
  queueAgentPrompt('omp:queue', [{ type: 'first' }]);
  queueAgentPrompt('omp:queue', [{ type: 'second' }]);
  expect(sent()).toEqual([]);
  tell('queue', 'idle');
  queueAgentPrompt('omp:queue', [{ type: 'third' }]);
  expect(sent()).toEqual([[{ type: 'first' }]]);
  tell('queue', 'needs-you');
  tell('queue', 'idle');
  expect(sent()).toEqual([[{ type: 'first' }], [{ type: 'second' }]]);
});

test.each([
  ['Cancel', 0],
  ['Close', 1],
])('closing the tab of an agent at work asks first: %s', async (answer, closes) => {
  openTab('busy', 'agent', 'omp:busy');
  tell('busy', 'working');
  const before = host.events.all.length;
  const closing = closeAgentTab('embed', 'busy');
  await expect.element(page.getByText('Stop this session?')).toBeVisible();
  await page.getByText(answer, { exact: true }).click();
  await closing;
  expect(host.events.all.slice(before).filter(({ name }) => name === 'close')).toHaveLength(closes);
});

test('an open terminal is gone to, and remembered without what it runs', () => {
  openTab('shell', 'terminal', null);
  terminalTabStates.set('shell', { cwd: '/vault', notePath: null, harness: 'omp', session: '7' });
  persistTerminalTabs();
  expect(goToTerminal()).toBe('shell');
  expect(workspaceState().terminalTabs).toEqual([
    { leafId: 'shell', paneId: 'embed', index: 0, cwd: '/vault', notePath: null, session: '7', title: 'New' },
  ]);
});
