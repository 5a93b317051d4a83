import { beforeAll, expect, test } from 'vitest';
import { host } from '../support/pageHost';
import { pushMembers } from '../../src/bridge/pushHubs';
import { confirm } from '../../src/shared/dialog/dialogState';
import { openMenu } from '../../src/shared/menu/menuState';
import { orvuContent } from '../../src/shell/orvuContent';
import { activeLeaf } from '../../src/state/leaves';
import { preferences } from '../../src/state/settings/preferences';
import { setShowDoneTasks, tasksShowDone } from '../../src/tasks/view/viewState';
import '../../src/shell/main';

const file = { path: 'Notes/Tea.md', surface: 'markdown', editable: true };
const overlays = () => host.events.all.filter(({ name }) => name === 'overlay').map(({ payload }) => payload);

test('before init members fail by name or answer that nothing is open, pushes and overrides are taken', () => {
  const early = ['init', 'flush', 'viewState', 'explorerSnapshot', 'applyWatchEvents', 'setDeviceOverrides'];
  for (const [name, member] of Object.entries(orvuContent)) {
    if (early.includes(name) || name in pushMembers) continue;
    expect(member).toThrow(`orvuContent.${name}: init has not run`);
  }
  expect([orvuContent.flush(), orvuContent.viewState()]).toEqual(['{"status":"detached"}', 'null']);
  expect(() => orvuContent.applyWatchEvents('not even JSON')).not.toThrow();
  orvuContent.setDeviceOverrides('{"treeSort":"modified"}');
});

beforeAll(() => {
  document.body.innerHTML = '<div id="surface"></div><div id="hosts"></div>';
  host.files.write('Notes/Tea.md', 'Green');
});

test('an init that fails before anything has started leaves the page as it was', () => {
  expect(() => orvuContent.init('null')).toThrow(TypeError);
  expect(() => orvuContent.mount(file)).toThrow('orvuContent.mount: init has not run');
});

test('init starts the page once', async () => {
  orvuContent.init(JSON.stringify(host.initOptions({ deviceOverrides: { taskNavStyle: 'rows' } })));
  expect(() => orvuContent.init(host.initOptions())).toThrow('orvuContent.init: already initialised');
  expect(document.documentElement.dataset.orvuPlatform).toBe('phone');
  expect(preferences.value).toMatchObject({ taskNavStyle: 'rows', treeSort: 'name' });
  expect(overlays()).toEqual([{ open: false }]);
});

test('mount shows one thing at a time, and nothing asked before stays over it', async () => {
  orvuContent.mount(file);
  expect(activeLeaf.value).toMatchObject({ kind: 'note', target: 'Notes/Tea.md', title: 'Tea.md', mode: 'live' });

  const answer = confirm({ title: 'Delete?', body: 'Tea.md', confirmLabel: 'Delete', destructive: true });
  openMenu({ x: 10, y: 10 }, [{ label: 'Rename' }]);
  expect(overlays().at(-1)).toEqual({ open: true });
  orvuContent.mount(JSON.stringify({ path: 'inbox', surface: 'tasks', editable: false }));
  expect(await answer).toBe(false);
  expect(overlays().at(-1)).toEqual({ open: false });
  expect(document.querySelectorAll('#surface > *')).toHaveLength(1);
  expect(activeLeaf.value).toMatchObject({ kind: 'tasks', title: 'inbox', mode: 'read' });

  expect(() => orvuContent.mount({ ...file, surface: 'web' })).toThrow('orvuContent.mount: no web surface');
  expect(activeLeaf.value).toMatchObject({ kind: 'tasks' });
});

test('the focus goes along to what opens next', () => {
  orvuContent.mount(file);
  const field = document.querySelector('#surface')?.appendChild(document.createElement('input'));
  field?.focus();
  orvuContent.mount({ ...file, surface: 'tasks', path: 'all' });
  expect(document.activeElement?.id).toBe('surface');
});

test('"back" closes the topmost overlay alone', async () => {
  const answer = confirm({ title: 'Sure?', body: '', confirmLabel: 'Yes', destructive: false });
  openMenu({ x: 10, y: 10 }, [{ label: 'Rename' }]);
  orvuContent.dismissOverlay();
  expect(overlays().at(-1)).toEqual({ open: true });
  orvuContent.dismissOverlay();
  expect(await answer).toBe(false);
  expect(overlays().at(-1)).toEqual({ open: false });
});

test('settings that another program writes show at once', async () => {
  host.files.write('.orvu/users/local/preferences.json', '{"theme": "dark"}');
  await expect.poll(() => document.documentElement.dataset.theme).toBe('dark');
});

test('what the device says of done tasks holds each time it is said; without a word the user’s choice does', () => {
  orvuContent.setDeviceOverrides({ showDoneTasks: false });
  setShowDoneTasks(true);
  orvuContent.setDeviceOverrides({ showDoneTasks: false });
  expect(tasksShowDone.value).toBe(false);
  orvuContent.setDeviceOverrides({});
  expect(tasksShowDone.value).toBe(true);
});

test('a failure of the vault reaches the host as one line', async () => {
  const told = host.events.next('error');
  host.fail('tree', 'The folder is gone.');
  host.files.remove('Notes');
  expect(await told).toEqual({ message: 'The folder is gone.' });
});
