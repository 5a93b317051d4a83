import { expect, test } from 'vitest';
import { allDayLanes } from '../shared/dates/allDayLanes';
import { relativeDayLabel } from '../shared/dates/dayLabels';
import { taskTitleFromText } from '../shared/text/fileTitles';
import { lineText } from '../shared/text/taskLine';
import { normaliseTaskMatrix } from '../state/settings/taskMatrixSettings';
import { inlineTaskFolder } from '../state/tasks/createTask';
import { priorityLevel, statusGlyph } from '../state/tasks/taskGlyphs';
import { nextTaskIdForKey, taskKeyForFolder } from '../state/tasks/taskIds';
import type { TaskRecord } from '../state/tasks/taskRecord';
import { emptyTaskVocabulary } from '../state/tasks/taskVocabulary';
import { moveToQuadrant } from './matrix/moveToQuadrant';
import { groupTasks } from './order/groupTasks';
import { nestTasks } from './order/nestTasks';
import { sortTasks } from './order/sortTasks';
import { parseQuickAddTask, taskChips } from './quickAdd/parseQuickAddTask';
import { moveTaskCursor, selectedTaskPaths, selectTask, setVisibleTaskOrder } from './view/selection';

const monday = '2025-03-10';
const vocabulary = {
  ...emptyTaskVocabulary,
  status: ['backlog', 'todo', 'doing', 'review', 'done', 'dropped'],
  completed: ['done', 'dropped'],
  priority: ['low', 'medium', 'high', 'urgent'],
};

function task(path: string, fields: Partial<TaskRecord> = {}): TaskRecord {
  const unset = { id: null, status: null, priority: null, due: null, scheduled: null, recurrence: null, group: null };
  const rest = { done: false, archived: false, flagged: false, completedDate: null, contexts: [], projects: [] };
  const priorityRank = vocabulary.priority.indexOf(fields.priority ?? '');
  return { path, title: path, folder: '', mtimeMs: 0, ctimeMs: 0, priorityRank, ...unset, ...rest, ...fields };
}

test.each([
  ['Call the garage fri !HIGH @phone @phone', 'Call the garage', ['high', '@phone', 'due 2025-03-14']],
  ['Pay rent !1 * s:tomorrow +a +home', 'Pay rent', ['urgent', 'flagged', '+home', 'scheduled tomorrow']],
  ['Review !9 !0 s:someday @ +', 'Review !9 !0 s:someday @ +', []],
  ['Meet today Mon', 'Meet', ['due 2025-03-17']],
  ['Move Sunday meeting to Mon 2025-03-24', 'Move Sunday meeting to', ['due 2025-03-24']],
  ['Call +49 170 1234567 fri +3d', 'Call +49 170 1234567', ['+3d', 'due 2025-03-14']],
  ['File receipts +2025 2025-03-14', 'File receipts', ['+2025', 'due 2025-03-14']],
  ['Text +491701234567 or +1 (555) 123-4567', 'Text +491701234567 or +1 (555) 123-4567', []],
  ['Dinner, Anna +1 +4711', 'Dinner, Anna +1', ['+4711']],
  ['Water the beds every Monday, wed and Sat +home', 'Water the beds every Monday, wed and Sat', ['+home']],
  ['Pay every month and every other bill fri', 'Pay every month and every other bill', ['due 2025-03-14']],
  ['Choir every second Fri and 4th Mon today', 'Choir every second Fri and 4th Mon', ['due today']],
])('the line "%s" is understood', (line, title, chips) => {
  const result = parseQuickAddTask(line, monday, vocabulary);
  expect([result.title, taskChips(result, monday)]).toEqual([title, chips]);
});

test.each([
  [{}, 1, { priority: 'urgent' }],
  [{}, 2, { priority: 'high' }],
  [{}, 3, { due: monday }],
  [{}, 4, null],
  [{ priority: 'urgent' }, 2, { priority: 'high' }],
  [{ priority: 'urgent' }, 3, { priority: 'medium', due: monday }],
  [{ priority: 'high', due: monday }, 4, { priority: 'medium', due: '2025-03-13' }],
  [{ flagged: true }, 4, { flagged: false }],
  [{ priority: 'low', scheduled: '2025-03-09' }, 2, { priority: 'high', scheduled: '2025-03-13' }],
] as const)('%j gets to quadrant %i by %j', (fields, quadrant, patch) => {
  expect(moveToQuadrant(task('a', fields), quadrant, normaliseTaskMatrix({}), vocabulary, monday)).toEqual(patch);
});

const tasks = [
  task('done', { done: true, status: 'done', due: '2025-03-01' }),
  task('none', { status: 'waiting' }),
  task('odd', { due: '2025-02-31' }),
  task('far', { due: '2026-04-01' }),
  task('week', { due: '2025-03-17' }),
  task('next', { scheduled: '2025-03-11' }),
];

test.each([
  ['date', 'Overdue: done, Tomorrow: next, Next 7 days: week, Later: far, No date: none odd'],
  ['day', 'Past Due: done, Tomorrow: next, Rest of Mar: week, Apr 2026: far, No date: none odd'],
  ['status', 'done: done, waiting: none, No status: odd far week next'],
] as const)('tasks are grouped by %s', (by, expected) => {
  const filled = groupTasks(tasks, by, monday, vocabulary).filter(({ rows }) => rows.length > 0);
  expect(filled.map(({ label, rows }) => `${label}: ${rows.map(({ path }) => path).join(' ')}`).join(', ')).toBe(
    expected,
  );
});

test('done tasks come last in both directions', () => {
  const order = (dir: 'asc' | 'desc') => sortTasks(tasks, 'due', dir).map(({ path }) => path);
  expect(order('asc')).toEqual(['odd', 'next', 'week', 'far', 'none', 'done']);
  expect(order('desc')).toEqual(['none', 'far', 'week', 'next', 'odd', 'done']);
});

test('subtasks nest at any depth, and tasks in a ring are there once', () => {
  const parents = new Map(Object.entries({ x: 'z', y: 'x', z: 'y', c: 'b', b: 'a', d: 'elsewhere' }));
  const rows = [...'xyzcbad'].map((path) => task(path));
  expect(
    nestTasks(rows, parents)
      .map((row) => ('task' in row ? row.task.path + row.depth + (row.last ? '.' : '') : `(${row.parent})`))
      .join(' '),
  ).toBe('a0 b1. c2. (elsewhere) d1. x0 y1. z2.');
});

test('the cursor begins at the first task, and a range runs either way', () => {
  setVisibleTaskOrder([...'abcd']);
  expect([moveTaskCursor(1), moveTaskCursor(9)]).toEqual(['a', 'd']);
  selectTask('b', { range: true });
  selectTask('c', { extend: true });
  expect([...selectedTaskPaths.value]).toEqual(['b', 'd']);
});

test('free words get their marks by their place', () => {
  const glyphs = vocabulary.status.map((status) => Object.values(statusGlyph(status, vocabulary)).join(' '));
  expect(glyphs).toEqual(['backlog 0', 'todo 0', 'progress 0.5', 'progress 0.75', 'done 1', 'cancelled 1']);
  expect([-1, 0, 1, 2].map((rung) => priorityLevel(rung, 3))).toEqual([0, 2, 3, 4]);
});

test.each([
  [taskTitleFromText('. /:[#] ..'), 'Task'],
  [taskTitleFromText(`${'a'.repeat(50)} ${'b'.repeat(50)}`), 'a'.repeat(50)],
  [lineText('> 1. [x] ## See [[a/Plan#Goals]] or ![[b|this]]'), 'See Plan or this'],
  [inlineTaskFolder('../{{folder}}/ {{note}} ', 'A $& b.md', 'tasks'), 'A $& b'],
  [taskKeyForFolder('a/b/constructor', { a: 'A' }), 'A'],
  [
    nextTaskIdForKey(
      'P',
      ['P-3', 'P-10', 'P-x', 'Q-40', null].map((id) => ({ id })),
    ),
    'P-11',
  ],
  [relativeDayLabel('2025-01-02', '2024-12-31'), '2 Jan 2025'],
  [relativeDayLabel('next week', monday), 'next week'],
  [allDayLanes([0, 1, 2].map((start) => ({ start, end: start + 1 }))).join(), '0,1,0'],
])('names, ids and labels: %s', (got, expected) => {
  expect(got).toBe(expected);
});
