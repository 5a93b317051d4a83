import '../support/middayClock';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { fanOutWatchEvents } from '../../src/bridge/vaultChanges';
import { refreshTree, vaultError } from '../../src/bridge/vaultTree';
import { addDays, todayIso } from '../../src/shared/dates/days';
import { currentToast, dismissToast, takeToastAction } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { duplicatePath } from '../../src/state/files/createFiles';
import { trashPath } from '../../src/state/files/moveFiles';
import { quickSwitcherSearch } from '../../src/state/quickSwitcher/fileSearch';
import { patchPreferences, preferences } from '../../src/state/settings/preferences';
import { heldTasks, taskHoldMs } from '../../src/state/tasks/heldTasks';
import { renameTask } from '../../src/state/tasks/renameTask';
import { archiveTasks, flagTasks, setTaskField, setTasksDate } from '../../src/state/tasks/taskFields';
import { bumpTaskRevision, taskParentOf, tasksByPath } from '../../src/state/tasks/taskMap';
import { setNoteProperty, toggleTaskDone, toggleTasksDone } from '../../src/state/tasks/taskStatus';
import { invalidatePropertyTypes, invalidateSchema } from '../../src/state/vault/revisions';
import { openTaskSheet, taskSheetPath } from '../../src/tasks/detail/openTaskDetail';
import { moveTaskToQuadrant } from '../../src/tasks/matrix/moveToQuadrant';
import { quickAddTask } from '../../src/tasks/quickAdd/quickAddTask';
import { saveTaskView } from '../../src/tasks/view/savedViews';
import { setTaskColumnValue } from '../../src/tasks/view/setTaskColumnValue';
import { openText, startPage, typeAtStart } from '../support/testPage';

beforeAll(startPage);

beforeEach(() => {
  host.reset();
  dismissToast();
  if (host.files.exists('t')) host.files.remove('t');
  refreshTree();
});

/** Writes tasks into the folder "t", and answers a function that reads them all as they are then. */
function writeTasks(properties: Record<string, string>) {
  for (const [name, lines] of Object.entries(properties))
    host.files.write(`t/${name}.md`, `---\ntype: task\n${lines}\n---\nText\n`);
  refreshTree();
  bumpTaskRevision();
  return () => Object.keys(properties).map((name) => host.files.read(`t/${name}.md`));
}

const task = (name: string) => tasksByPath.value.get(`t/${name}.md`);
const said = () => currentToast.value?.text;
const undo = () => currentToast.value?.action?.run();

test('one line makes a task, which is found by its id; the id of a deleted one is not given again', () => {
  const path = quickAddTask('t', 'Call: the garage tomorrow !1 @phone *') ?? '';
  expect(host.files.read(path)).toMatch(/^---\ntype: task\nid: TASK-1\nstatus: todo\n[\s\S]*\n# Call: the garage\n$/);
  expect(task('Call the garage')).toMatchObject({
    due: addDays(todayIso(), 1),
    priority: 'urgent',
    contexts: ['phone'],
    flagged: true,
  });
  expect(quickSwitcherSearch(' task-1')[0]?.path).toBe(path);
  trashPath(path);
  host.fail('propSet', 'ORVU_ERROR: the disk is full');
  expect(quickAddTask('t', 'Next today')).toBeNull();
  expect([task('Next'), said()]).toEqual([undefined, 'Could not change the task: the disk is full']);
  quickAddTask('t', 'Next today');
  expect(task('Next')).toMatchObject({ id: 'TASK-3', due: todayIso() });
  expect(said()).toBeUndefined();
  expect(quickAddTask('t', '!high @home')).toBeNull();
});

test('finishing reads no other task again, holds the row, and can be taken back', () => {
  const read = writeTasks({ P: 'status: todo', A: 'status: doing\nprojects: ["[[P]]"]', B: 'projects: "[[P|x]]"' });
  const [before, other] = [read(), task('B')];
  expect(taskParentOf.value.size).toBe(2);
  host.reset();
  vi.useFakeTimers();
  toggleTaskDone('t/A.md');
  expect(currentToast.value).toMatchObject({ text: '50% · 1 of 2 done', title: 'P' });
  expect(host.calls.filter(({ method }) => method === 'metaBatch').map(({ args }) => args)).toEqual([[['t/A.md']]]);
  expect(task('B')).toBe(other);
  undo();
  expect(read()).toEqual(before);
  expect(heldTasks.value.get('t/A.md')?.status).toBe('doing');
  vi.advanceTimersByTime(taskHoldMs);
  vi.useRealTimers();
  expect(heldTasks.value.has('t/A.md')).toBe(false);
});

test('tasks that are ticked one after the other leave together, so none moves up under the finger', () => {
  writeTasks({ A: 'status: todo', B: 'status: todo' });
  vi.useFakeTimers();
  toggleTaskDone('t/A.md');
  vi.advanceTimersByTime(taskHoldMs - 100);
  toggleTaskDone('t/B.md');
  vi.advanceTimersByTime(taskHoldMs - 100);
  expect(heldTasks.value.size).toBe(2);
  vi.advanceTimersByTime(100);
  vi.useRealTimers();
  expect(heldTasks.value.size).toBe(0);
});

test('a save reads that note only; the list is asked for only when a note may have come or gone', () => {
  writeTasks({ A: 'status: todo', B: 'status: todo' });
  const askedAfter = (change: () => void) => {
    tasksByPath.value;
    host.reset();
    change();
    tasksByPath.value;
    return host.calls.flatMap(({ method, args }) =>
      method === 'metaBatch' ? args : method === 'taskPaths' ? method : [],
    );
  };
  const save = (text: string) => () => {
    host.files.write('t/A.md', text);
    invalidateSchema('t/A.md');
  };
  expect(askedAfter(() => flagTasks(['t/A.md'], true))).toEqual([['t/A.md']]);
  expect(askedAfter(() => fanOutWatchEvents([{ path: 't/A.md', kind: 'modify' }]))).toEqual([['t/A.md']]);
  askedAfter(save('No task now'));
  expect(task('A')).toBeUndefined();
  expect(askedAfter(save('Still none'))).toEqual(['taskPaths']);
  expect(askedAfter(save('#task again'))).toEqual(['taskPaths', ['t/A.md']]);
  expect(task('A')?.status).toBeNull();
  expect(askedAfter(invalidateSchema).flat()).toContain('t/B.md');
});

test.each([
  ['Completed 2 tasks', 'status: doing\nrecurrence: weekly\ndue: 2020-01-06T09:00', 'other: 1'],
  ['Reopened 2 tasks', 'status: done\ncompletedDate: 2020-01-06', 'status: cancelled\nrecurrence: daily'],
])('Undo of "%s" gives the bytes back', (text, A, B) => {
  const read = writeTasks({ A, B });
  const before = read();
  toggleTasksDone(['t/A.md', 't/B.md']);
  expect(said()).toBe(text);
  expect(read()).not.toEqual(before);
  undo();
  expect(read()).toEqual(before);
});

test('a repeating task moves on once while its row stays, and that can be taken back', () => {
  const read = writeTasks({ A: 'status: doing\nrecurrence: weekly\ndue: 2020-01-06T09:00', B: 'status: todo' });
  const before = read();
  toggleTaskDone('t/A.md');
  const movedOn = read();
  toggleTaskDone('t/A.md');
  expect(read()).toEqual(movedOn);
  expect(said()).toMatch(/^Repeats weekly — next /);
  undo();
  expect(read()).toEqual(before);
  for (const name of ['A', 'B', 'A']) toggleTaskDone(`t/${name}.md`);
  toggleTasksDone(['t/A.md', 't/B.md']);
  expect(read()).toEqual([movedOn[0], before[1]]);
});

test('Undo takes back the last tick of a repeating task, and keeps a date that was set since the one before', () => {
  const read = writeTasks({ A: 'status: todo\nrecurrence: daily\ndue: 2020-01-06' });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  toggleTaskDone('t/A.md');
  vi.advanceTimersByTime(taskHoldMs);
  setTaskField('t/A.md', 'due', '2031-01-07');
  const before = read();
  toggleTaskDone('t/A.md');
  expect(read()).not.toEqual(before);
  undo();
  vi.advanceTimersByTime(taskHoldMs);
  vi.useRealTimers();
  expect(read()).toEqual(before);
});

test('a repeating task that somebody else has just ticked moves on once', () => {
  const read = writeTasks({ A: 'status: todo\nrecurrence: daily\ndue: 2020-01-06', B: 'status: todo' });
  tasksByPath.value;
  host.files.write('t/A.md', '---\ntype: task\nrecurrence: daily\ndue: 2031-01-07\n---\n');
  toggleTasksDone(['t/A.md', 't/B.md']);
  toggleTaskDone('t/A.md');
  const [A, B] = read();
  expect([A, task('A')?.due]).toEqual([expect.stringContaining('due: 2031-01-07'), '2031-01-07']);
  expect(B).toContain('status: done');
});

test('a status that is set as a property finishes a task, and moves a repeating one on', () => {
  const read = writeTasks({ A: 'status: todo\nrecurrence: daily\ndue: 2020-01-06', B: 'status: todo' });
  for (const path of ['t/A.md', 't/B.md']) setNoteProperty(path, 'status', 'done');
  const [A, B] = read();
  expect(A).toContain(`status: todo\nrecurrence: daily\ndue: ${addDays(todayIso(), 1)}`);
  expect(B).toContain(`status: done\ncompletedDate: ${todayIso()}`);
});

test('nothing says that a task is completed once a second tap has reopened it', () => {
  writeTasks({ A: 'status: todo' });
  toggleTaskDone('t/A.md');
  expect(said()).toBe('Completed "A"');
  toggleTaskDone('t/A.md');
  expect(said()).toBeUndefined();
});

test('a move in the matrix says what it wrote, and can be taken back', () => {
  const read = writeTasks({ A: 'status: todo' });
  const before = read();
  moveTaskToQuadrant('t/A.md', 3);
  expect(said()).toBe('Moved to Delegate · due Today');
  undo();
  expect(read()).toEqual(before);
});

test.each<[string, (path: string) => unknown]>([
  ['by its menu', (path) => setTaskField(path, 'due', todayIso())],
  ['with others', (path) => setTasksDate([path], 'due', todayIso())],
  ['on the board', (path) => setTaskColumnValue(path, 'date', 'today')],
  ['in the matrix', (path) => moveTaskToQuadrant(path, 3)],
])('a task that is moved to today %s keeps its hour', (_, move) => {
  const read = writeTasks({ A: 'due: 2031-01-06T09:30' });
  move('t/A.md');
  expect(read()).toEqual([expect.stringContaining(`due: ${todayIso()}T09:30\n`)]);
});

test.each([
  ['Cleared the date on 2 tasks', ['A', 'B'], (paths: string[]) => setTasksDate(paths, 'due', null)],
  ['Archived "A"', ['A'], (paths: string[]) => archiveTasks(paths, true)],
])('Undo of "%s" gives the bytes back, at the second try if one is refused', async (text, names, change) => {
  const read = writeTasks({ A: 'due: 2020-01-06T09:00', B: 'due: 2020-01-07' });
  const before = read();
  change(names.map((name) => `t/${name}.md`));
  expect(said()).toBe(text);
  expect(read()).not.toEqual(before);
  host.fail('propSet', 'read only');
  await takeToastAction();
  expect(said()).toBe('Could not change the task: read only');
  undo();
  expect(read()).toEqual(before);
});

test('a refused write is told, and never as a success', () => {
  writeTasks({ A: 'status: todo', B: 'status: todo' });
  host.fail('setTaskStatus', 'read only');
  expect(toggleTaskDone('t/A.md')).toBeNull();
  expect([task('A')?.done, currentToast.value?.tone]).toEqual([false, 'error']);
  host.fail('propSet', 'read only');
  flagTasks(['t/A.md', 't/B.md'], true);
  expect([task('B')?.flagged, currentToast.value?.tone]).toEqual([false, 'error']);
});

test('a title that could not be written is told', () => {
  writeTasks({ A: '', B: 'title: Bee' });
  for (const method of ['exists', 'movePath']) host.fail(method, 'ORVU_ERROR: the host is away', 2);
  host.fail('propSet', 'ORVU_ERROR: the disk is full');
  renameTask('t/A.md', 'A long title');
  expect(vaultError.value).toBe('“A long title” was not written: the host is away');
  renameTask('t/B.md', 'A long title');
  expect([said(), currentToast.value?.action?.label]).toEqual(['“A long title” was not written', 'Copy']);
});

test('a renamed task keeps its subtasks and its open sheet', () => {
  writeTasks({ P: 'status: todo', A: 'projects: ["[[P]]"]', T: 'title: Old' });
  openTaskSheet('t/P.md');
  renameTask('t/P.md', 'Room #2 [left]');
  expect([taskParentOf.value.get('t/A.md'), taskSheetPath.value]).toEqual(['t/Room 2 left.md', 't/Room 2 left.md']);
  trashPath('t/Room 2 left.md');
  expect(taskSheetPath.value).toBeNull();
  renameTask('t/T.md', 'New #1');
  expect(task('T')?.title).toBe('New #1');
});

test('a task is called what was typed, and so is its heading, whatever its file can be called', () => {
  const [first = '', second = ''] = ['Buy milk', 'Buy milk'].map((line) => quickAddTask('t', line) ?? '');
  expect([task('Buy milk')?.title, task('Buy milk 2')?.title]).toEqual(['Buy milk', 'Buy milk']);
  renameTask(first, 'Buy 1/2 kg: flour');
  expect(task('Buy 1 2 kg flour')?.title).toBe('Buy 1/2 kg: flour');
  expect(host.files.read('t/Buy 1 2 kg flour.md')).toMatch(/\n# Buy 1\/2 kg: flour\n$/);
  host.files.write(second, host.files.read(second).replace('# Buy milk', '# Mine'));
  renameTask(second, 'Oats');
  expect([task('Buy milk 2')?.title, host.files.read(second)]).toEqual(['Oats', expect.stringMatching(/\n# Mine\n$/)]);
});

test('a subtask finds its parent also behind a "#" in its name', () => {
  writeTasks({ 'C# course': 'status: todo', A: 'projects: ["[[t/C# course]]"]', B: 'projects: ["[[A#Goals]]"]' });
  expect(Object.fromEntries(taskParentOf.value)).toEqual({ 't/A.md': 't/C# course.md', 't/B.md': 't/A.md' });
});

test('the copy of a task has an id, and so a history, of its own', () => {
  writeTasks({ A: 'id: MINE-1' });
  duplicatePath('t/A.md');
  expect([task('A')?.id, task('A copy')?.id]).toEqual(['MINE-1', expect.stringMatching(/^TASK-\d+$/)]);
});

test('outside changes are followed, and a vocabulary that failed once is read again', async () => {
  writeTasks({ A: 'status: done' });
  host.fail('taskVocabulary', 'busy');
  invalidatePropertyTypes();
  tasksByPath.value;
  host.files.write('t/A.md', '---\ntype: task\nstatus: cancelled\n---\n');
  await expect.poll(() => task('A')).toMatchObject({ status: 'cancelled', done: true });
});

test('the host is told every list with its count; the 33rd view is refused', () => {
  writeTasks({ A: 'due: 2020-01-01', 'in/B': 'flagged: true', C: 'status: done', D: 'archived: true' });
  expect(saveTaskView({ kind: 'completed' }, 'Q3 Done!')).toBe('q3-done');
  const scopes: { target: string; count: number | null }[] = JSON.parse(orvuContent.taskScopes());
  expect(scopes.map(({ target, count }) => `${target} ${count}`).join()).toBe(
    'inbox 1,today 1,upcoming 1,flagged 1,all 2,completed 1,calendar null,matrix null,saved:q3-done 1,folder:t 2,folder:t/in 1',
  );
  const ids = Array.from({ length: 32 }, () => saveTaskView({ kind: 'all' }, 'Q3 done'));
  expect([ids[0], ids[31], preferences.value.taskViews.length]).toEqual(['q3-done-2', null, 32]);
  patchPreferences({ taskViews: [] });
});

test('a line of a note becomes a task, and finishes it', async () => {
  host.files.write('t/Plan.md', 'Plan\r\n\r\n- [ ] Buy [[Shop/Milk|milk]] 1/2\r\n');
  await openText('t/Plan.md');
  await typeAtStart('{Control>}{End}{/Control}{ArrowUp}{End}');
  await userEvent.click(page.getByRole('button', { name: 'Convert to a task note' }));
  await userEvent.click(page.getByRole('button', { name: 'Status: Todo' }));
  await expect.element(page.getByRole('button', { name: 'Status: Done' })).toBeVisible();
  expect(document.querySelector('.orvu-w-task-chip')?.textContent).toBe(task('Buy milk 1 2')?.id);
  await expect.poll(() => host.files.read('t/Plan.md')).toBe('Plan\r\n\r\n- [x] [[t/Buy milk 1 2|Buy milk 1/2]]\r\n');
});
