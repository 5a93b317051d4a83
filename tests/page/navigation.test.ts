/*
 * Checks what sidebar modes, ribbon buttons and shortcuts ask of the host. Before each test the
 * shell mounts the same note, Notes/Tea.md, and that note decides which button counts as active
 * and where a terminal starts. Requests are read from the host's event list by asked, which runs
 * an action and returns what was added meanwhile.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { host } from '../support/pageHost';
import { pushMailKeys } from '../../src/mail/mailKeys';
import { appShortcuts } from '../../src/shared/shortcuts/appShortcuts';
import { resolveRibbonItem, runRibbonAction } from '../../src/shell/navigation/ribbonButtons';
import { shortcutAction } from '../../src/shell/navigation/shortcutActions';
import { openSidebarMode } from '../../src/shell/navigation/sidebarModes';
import { orvuContent } from '../../src/shell/orvuContent';
import { terminalWorkingFolder } from '../../src/state/terminals';
import '../../src/shell/main';

/** What the host is asked to open or close while something runs. */
function asked(run: () => unknown): unknown[] {
  // Only events sent before run returns are counted. What is asked for later, after a wait, would
  // not show up here.
  const before = host.events.all.length;
  run();
  const events = host.events.all.slice(before);
  return events.flatMap(({ name, payload }): unknown[] =>
    name === 'navigate' ? [payload] : name === 'close' ? [name] : [],
  );
}

function shortcut(label: string) {
  const entry = appShortcuts.find((other) => other.label === label);
  if (!entry) throw new Error(`No shortcut ${label}`);
  return shortcutAction(entry);
}

beforeAll(() => {
  document.body.innerHTML = '<div id="surface"></div><div id="hosts"></div>';
  host.files.write('Notes/Tea.md', 'Green');
  host.files.write('Plan.canvas', '{}');
  orvuContent.init(host.initOptions());
});

beforeEach(() => orvuContent.mount({ path: 'Notes/Tea.md', surface: 'markdown', editable: true }));

test('a mode opens its latest file, unless one of its kind is open and no other place is asked for', () => {
  expect(asked(() => openSidebarMode('canvas'))).toEqual([{ target: 'Plan.canvas', kind: 'note' }]);
  // Tea.md is open and belongs to this mode, so nothing is asked for. With a new tab wanted, the
  // same file is opened all the same.
  expect(asked(() => openSidebarMode('files'))).toEqual([]);
  expect(asked(() => runRibbonAction('files', { newTab: true }))).toEqual([{ target: 'Notes/Tea.md', kind: 'note' }]);
  expect(resolveRibbonItem({ kind: 'action', id: 'files' })).toMatchObject({ label: 'Files', active: true });
  expect(resolveRibbonItem({ kind: 'action', id: 'canvas' }).active).toBe(false);
});

test('the button of a path opens it, or says that it is gone', async () => {
  const button = (path: string) => resolveRibbonItem({ kind: 'path', path, icon: 'file', label: 'Tea' });
  expect(button('Notes/Tea.md').active).toBe(true);
  expect(asked(button('Notes').run)).toEqual([{ target: 'Notes', kind: 'note' }]);
  expect(asked(button('Gone.md').run)).toEqual([]);
  // The message names the button's label, "Tea", not the path that is gone.
  await expect.poll(() => document.body.textContent).toContain('Tea is no longer in the vault');
});

test('shortcuts reach the host and the mail screens', () => {
  expect(asked(shortcut('Close tab').run)).toEqual(['close']);
  expect(asked(shortcut('Go to terminal').run)).toEqual([]);
  expect(asked(shortcut('Open Email').run)).toEqual([{ target: 'inbox', kind: 'mail' }]);
  const actions: string[] = [];
  // The handler returns true, as push gives the new length of the list, which is above 0 after
  // adding.
  const remove = pushMailKeys('test', (action) => actions.push(action) > 0);
  // The shortcut counts as disabled while a note is open, yet running it still reaches the handler
  // on the mail keys.
  expect(shortcut('Mark as unread').enabled?.()).toBe(false);
  shortcut('Mark as unread').run();
  remove();
  expect(actions).toEqual(['unread']);
});

test('a terminal would start in the given folder, or beside the open note', () => {
  const root = host.initOptions().vaultRoot;
  // An empty folder means the vault's root, a name is placed under the root, and null falls back
  // to the folder of the open note, here Notes.
  expect(['', 'A', null].map(terminalWorkingFolder)).toEqual([root, `${root}/A`, `${root}/Notes`]);
});
