/*
 * Checks how the workspace file and the user's file are read and written, by putting JSON into the
 * test host and reading back what is stored. The tests share the state in memory and depend on
 * their order: the workspace file is read at first use, so the first test has to write its old
 * file before that.
 */
import { expect, test } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { setVaultSettings } from '../bridge/vaultSettings';
import { idleTimerState } from './settings/focusTimerSettings';
import { onUserStateReload, reloadUserState, userState } from './userState';
import { flushWorkspaceState, patchWorkspaceState, workspaceState, writeWorkspacePomodoro } from './workspaceState';

setVaultSettings(host.initOptions());

const workspaceFile = '.orvu/local.json';
const userFile = '.orvu/users/local/state.json';
const stored = (path: string): unknown => JSON.parse(host.files.read(path));

test('an old file that held both states is split before anything is written over it', () => {
  const old = {
    version: 1,
    mru: ['a.md'],
    pomodoro: { sessions: [{ start: 1, end: 2, minutes: 1, task: null, title: 'a' }] },
  };
  host.files.write(workspaceFile, JSON.stringify(old));
  patchWorkspaceState({ sidebarView: 'tasks' });
  flushWorkspaceState();
  // The old `pomodoro` held sessions, not a timer: they move to the user's file, and the field
  // here becomes null.
  expect(stored(workspaceFile)).toMatchObject({ mru: ['a.md'], sidebarView: 'tasks', pomodoro: null });
  expect(stored(userFile)).toMatchObject({ pomodoro: old.pomodoro });
  expect(userState().pomodoro.sessions).toHaveLength(1);
});

test('who shows the user state hears when another device changed it, and only then', () => {
  const heard: boolean[] = [];
  onUserStateReload((state) => heard.push(state.tasks.showDone));
  reloadUserState();
  host.files.write(userFile, JSON.stringify({ ...userState(), tasks: { showDone: true } }));
  // Of the three reloads only this one finds something new, so one value is heard.
  reloadUserState();
  reloadUserState();
  expect(heard).toEqual([true]);
});

test('a second window writes the timer alone', () => {
  const timer = idleTimerState({ focusMin: 25 });
  // Loads the state before the file changes under it. The write must then keep "b.md" from the
  // file, not the older list in memory.
  workspaceState();
  host.files.write(workspaceFile, JSON.stringify({ version: 1, mru: ['b.md'] }));
  writeWorkspacePomodoro(timer);
  expect(stored(workspaceFile)).toMatchObject({ mru: ['b.md'], pomodoro: timer });
});
