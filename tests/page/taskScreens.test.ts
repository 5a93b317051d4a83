/*
 * Runs the task screens in a real browser page and checks them from outside, through the DOM, the
 * task map and the text of the notes. Each test goes through openTasks, which writes notes to the
 * host's files, mounts one list and waits for it; clicks and keys then follow. Results that arrive
 * after a render or a file change are polled, while plain expects state what must hold at once.
 * The page, host, preferences and view state are shared by all tests here, so what a test changes
 * has to be undone after it. The imports without names run for their effects, the clock before the
 * app modules.
 */
import '../support/middayClock';
import { effect } from '@preact/signals';
import { afterEach, beforeAll, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { refreshTree, vaultError } from '../../src/bridge/vaultTree';
import { addDays, todayIso } from '../../src/shared/dates/days';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { closeOverlays, dismissOverlay } from '../../src/shell/overlays';
import { renamePath } from '../../src/state/files/moveFiles';
import { patchPreferences, preferences } from '../../src/state/settings/preferences';
import { emptyTaskFilter, type TaskViewSettings } from '../../src/state/settings/taskViewSettings';
import { renamingTaskPath } from '../../src/state/tasks/renameTask';
import { parseTaskListKey } from '../../src/state/tasks/taskLists';
import { bumpTaskRevision, tasksByPath } from '../../src/state/tasks/taskMap';
import { openTaskSheet } from '../../src/tasks/detail/openTaskDetail';
import { saveTaskView } from '../../src/tasks/view/savedViews';
import { clearTaskSelection } from '../../src/tasks/view/selection';
import { forgetTaskViewState, saveTaskViewState, setShowDoneTasks } from '../../src/tasks/view/viewState';
import { openText, startPage } from '../support/testPage';
import '../../src/design/tokens.css';
import '../../src/design/sheets/layout.css';
import '../../src/design/sheets/components.css';
import '../../src/design/sheets/content.css';
import '../../src/design/sheets/app.css';

beforeAll(startPage);
// Everything here outlives a single test because the modules and the page are loaded once. A
// detail mode left at "split", for example, would make later tests look for a sheet that is not
// the chosen mode.
afterEach(() => {
  closeOverlays();
  dismissToast();
  clearTaskSelection();
  setShowDoneTasks(false);
  patchPreferences({ taskDetailMode: 'sheet' });
  host.reset();
});

/**
 * Taken once, so the due dates written into notes and the dates expected of the app are the same
 * day throughout.
 */
const today = todayIso();

/** Shows a list of exactly these tasks, which lie in the folder "tasks". */
async function openTasks(properties: Record<string, string>, settings: Partial<TaskViewSettings> = {}, key = 'all') {
  // A test may call this twice, and the second list must not contain notes of the first. With no
  // properties the folder is not written again, which gives an empty list.
  if (host.files.exists('tasks')) host.files.remove('tasks');
  for (const [name, lines] of Object.entries(properties)) {
    // The name may hold a folder, so "in/b" becomes tasks/in/b.md. The lines go into the front
    // matter as they are, which lets one string carry several properties separated by \n.
    host.files.write(`tasks/${name}.md`, `---\ntype: task\n${lines}\n---\nText\n`);
  }
  // The notes were written directly to the host, so the tree is read again and the task revision
  // raised before anything is mounted.
  refreshTree();
  bumpTaskRevision();
  // The settings are partial. Forgetting the old state first keeps a layout or filter that an
  // earlier call saved under the same key from showing through where this call names none.
  forgetTaskViewState(parseTaskListKey(key));
  saveTaskViewState(parseTaskListKey(key), settings);
  orvuContent.mount({ path: key, surface: 'tasks', editable: true });
  // Waiting for a button of the toolbar lets the tests act as soon as this returns, also when the
  // list has no rows to wait for.
  await expect.element(button('More task actions')).toBeInTheDocument();
}

/**
 * The exact match matters: without it "New task" would also find "New task in Tomorrow", and a
 * task called "a" would match nearly every button.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByRole('textbox', { name, exact: true });
/**
 * Returns a function, so that expect.poll can read the page afresh at each try. Call the result
 * itself, as in titles(), to read just once and without waiting.
 */
const texts = (selector: string) => () => [...document.querySelectorAll(selector)].map((one) => one.textContent);
/**
 * Covers rows and cards alike, in document order, so the same check serves every layout.
 */
const titles = texts('#surface :is(.orvu-task-title, .orvu-card-title)');
const note = (name: string) => () => host.files.read(`tasks/${name}.md`);
const task = (name: string) => tasksByPath.value.get(`tasks/${name}.md`);
/**
 * The row is sought at the moment of the call, so call this again after the list has changed. A
 * locator needs an element, hence the body when no such row is drawn.
 */
const drawn = (name: string) =>
  page.elementLocator(document.querySelector(`[data-orvu-task="tasks/${name}.md"]`) ?? document.body);

/**
 * Each entry is clicked before the next is sought, so choose('Move to', 'No priority') opens the
 * submenu first and then picks from it.
 */
async function choose(...entries: string[]): Promise<void> {
  for (const entry of entries) await userEvent.click(page.getByRole('menu').getByText(entry, { exact: true }));
}

test('a list nests subtasks, names a parent from another group, and folds', async () => {
  // Both b and c are subtasks of a, but only b shares its date group. So b nests under a in
  // "Today", while c stands in "No date" and has to name its parent.
  await openTasks({ a: `due: ${today}`, b: `due: ${today}\nprojects: ["[[a]]"]`, c: 'projects: ["[[a]]"]' });
  const lines = texts('.orvu-task-group > bdi, .orvu-task-title, .orvu-task-parent-ctx');
  // The second "a" is no task row but the parent's name shown with c. That is why it is still
  // there after "Today" is folded.
  await expect.poll(lines).toEqual(['Today', 'a', 'b', 'No date', 'a', 'c']);
  await userEvent.click(button('Collapse Today'));
  await expect.poll(lines).toEqual(['Today', 'No date', 'a', 'c']);
});

test('"Completed" begins with the latest, and a list whose tasks are all there says so', async () => {
  const done = (day: string) => `status: done\ncompletedDate: ${day}`;
  // The archived task was completed between the other two, so it would appear in the middle if the
  // list did not leave it out.
  const finished = {
    Early: done('2026-01-01'),
    Late: done('2026-03-01'),
    Archived: `${done('2026-02-01')}\narchived: true`,
  };
  await openTasks(finished, {}, 'completed');
  await expect.poll(titles).toEqual(['Late', 'Early']);
  await openTasks(finished);
  await expect.element(page.getByText('Everything here is finished.')).toBeVisible();
});

test.each(['list', 'table'] as const)('in the %s a finished task keeps its place for a moment', async (layout) => {
  await openTasks({ a: 'status: todo', b: 'status: todo' }, { layout });
  await userEvent.click(button('Completed'));
  // A direct click on the element returns at once. The steps of userEvent take time of their own,
  // and the short delay that is tested here could be over before the check.
  drawn('a').element().querySelector('button')?.click();
  // Gives queued microtasks a turn, so the row can be drawn as done. The next two checks do not
  // poll, because they are about the state before the row moves.
  await Promise.resolve();
  expect(titles()).toEqual(['a', 'b']);
  expect(texts('.is-done .orvu-task-title')()).toEqual(['a']);
  await expect.poll(titles).toEqual(['b', 'a']);
});

test('the composer stays open from an empty list on, and gives its group to new tasks', async () => {
  await openTasks({});
  await userEvent.click(button('New task').first());
  // "!high" is read as a priority and leaves no title, so the composer asks for one and already
  // shows what it understood.
  await userEvent.keyboard('!high');
  await expect.poll(texts('.orvu-task-context')).toEqual(['needs a title', 'high']);
  await userEvent.keyboard(' Sow tomorrow{Enter}');
  await expect.poll(titles).toEqual(['Sow']);
  // No click comes before "Hoe": the composer must still be open and focused after the previous
  // Enter. Escape then closes it, before the one of a group is opened.
  await userEvent.keyboard('Hoe{Enter}{Escape}');
  await userEvent.click(button('New task in Tomorrow'));
  await userEvent.keyboard('Rake{Enter}');
  // Rake has its date from the group it was added in, Sow from the typed word "tomorrow". Hoe has
  // neither and comes last, without a date.
  await expect.poll(titles).toEqual(['Rake', 'Sow', 'Hoe']);
  expect(task('Rake')?.due).toBe(addDays(today, 1));
});

test.each(['list', 'table', 'board', 'timeline', 'calendar'] as const)(
  'a new task is named first, and then seen in Today as a %s',
  async (layout) => {
    await openTasks({ a: 'due: 2020-01-01' }, { layout }, 'today');
    await userEvent.click(button('New task').first());
    // Enter on an empty title must create nothing, so the map still holds only the task written
    // above.
    await userEvent.keyboard('{Enter}');
    expect([...tasksByPath.value.keys()]).toEqual(['tasks/a.md']);
    await userEvent.click(button('New task').first());
    await userEvent.keyboard('Buy milk{Enter}');
    await expect.poll(() => drawn('Buy milk').element().textContent).toContain('Buy milk');
    // The list gives its own date, today, to the new task. As the task is then in view, no toast
    // is needed to lead to it.
    expect([task('Buy milk')?.due, currentToast.value]).toEqual([today, null]);
  },
);

test('what was typed wins over the group, and a task that its list does not show can be opened', async () => {
  await openTasks({ a: `due: ${addDays(today, 1)}` });
  await userEvent.click(button('New task in Tomorrow'));
  // The group would give tomorrow, but the date in the text is the more explicit wish and replaces
  // it.
  await userEvent.keyboard('Call the bank 2099-03-01{Enter}');
  expect(task('Call the bank')?.due).toBe('2099-03-01');
  await openTasks({ a: 'status: done' }, {}, 'completed');
  // A new task is not finished, so "Completed" cannot show it; the "Open" button is the way to
  // reach it from here.
  await userEvent.click(button('New task').first());
  await userEvent.keyboard('Sow{Enter}');
  await userEvent.click(button('Open'));
  await expect.element(field('Task title')).toHaveValue('Sow');
});

test('a list gives to its new tasks what its filter asks for', async () => {
  const filters = {
    ...emptyTaskFilter,
    flaggedOnly: true,
    priority: ['high'],
    contexts: ['home'],
    folders: ['tasks/in'],
  };
  await openTasks({}, { filters });
  await userEvent.click(button('New task').first());
  // Sow takes everything from the filter, its folder included, hence the path "in/Sow". Hoe
  // replaces the priority with "low", so it is created in the same folder but does not pass the
  // filter, and only Sow is listed.
  await userEvent.keyboard('Sow{Enter}Hoe !low{Enter}');
  await expect.poll(titles).toEqual(['Sow']);
  expect(task('in/Sow')).toMatchObject({ flagged: true, priority: 'high', contexts: ['home'] });
  expect(task('in/Hoe')).toMatchObject({ flagged: true, priority: 'low' });
});

test('half a task is there again with its list, and half a subtask with its sheet', async () => {
  await openTasks({ a: 'status: todo' });
  await userEvent.click(button('New task').first());
  await userEvent.keyboard('Half');
  // Mounting another list takes the composer away with its text unsent. The draft belongs to the
  // list "all": it must not turn up in "inbox" and must be back on return.
  orvuContent.mount({ path: 'inbox', surface: 'tasks', editable: true });
  await expect.element(field('New task title')).not.toBeInTheDocument();
  orvuContent.mount({ path: 'all', surface: 'tasks', editable: true });
  await expect.element(field('New task title')).toHaveValue('Half');
  // Keys go to whatever has the focus, so the field is clicked before Escape is sent to it.
  await userEvent.click(field('New task title'));
  await userEvent.keyboard('{Escape}');
  await userEvent.click(button('a'));
  await userEvent.click(button('Add subtask'));
  await userEvent.keyboard('Dig');
  await userEvent.click(button('Close'));
  await userEvent.click(button('a'));
  await expect.element(field('New subtask')).toHaveValue('Dig');
  await userEvent.click(field('New subtask'));
  await userEvent.keyboard('{Escape}');
});

test('a tap beside the empty line for new tasks closes it, and hits what it was meant for', async () => {
  await openTasks({ a: 'status: todo', b: 'status: todo' });
  await userEvent.click(button('New task').first());
  await expect.element(field('New task title')).toHaveFocus();
  // One click has to do two things: close the empty composer and open the task that was hit, even
  // though the rows may shift when the composer goes.
  await userEvent.click(button('a'));
  await expect.element(field('Task title')).toHaveValue('a');
  await expect.element(field('New task title')).not.toBeInTheDocument();
});

test('keys reach rows that are not drawn, and act on the selection', async () => {
  // The names run from t100 to t299. Three digits in each keep the order by title the same as the
  // order by number.
  await openTasks(Object.fromEntries(Array.from({ length: 200 }, (_, index) => [`t${100 + index}`, 'status: todo'])));
  page.getByRole('listbox').element().focus();
  await userEvent.keyboard('{End}');
  await expect.poll(() => document.activeElement?.textContent).toContain('t299');
  // Far fewer than the 200 rows are in the DOM, which shows that End had to bring its row into
  // being before it could focus it.
  expect(titles().length).toBeLessThan(60);
  // Shift with the arrow extends the selection from t299 to t298, and "f" flags both. t297 is
  // checked as the nearest row outside.
  await userEvent.keyboard('{Shift>}{ArrowUp}{/Shift}f');
  expect(['t297', 't298', 't299'].map((name) => task(name)?.flagged)).toEqual([false, true, true]);
});

test('a saved view of a folder follows it to its new name', async () => {
  // The folder in the filter does not exist yet, and task a lies outside it. Only Roof, written
  // next, can match.
  await openTasks({ a: 'status: todo' }, { filters: { ...emptyTaskFilter, folders: ['tasks/Home'] } });
  host.files.write('tasks/Home/Roof.md', '---\ntype: task\nstatus: todo\n---\n');
  bumpTaskRevision();
  const id = saveTaskView({ kind: 'all' }, 'Home') ?? '';
  await expect.poll(titles).toEqual(['Roof']);
  // The second argument is just the new name: the folder stays where it is and becomes
  // tasks/House. The stored filter must change with it, or the view would turn up empty.
  renamePath('tasks/Home', 'House');
  expect(preferences.peek().taskViews.find((view) => view.id === id)?.filter.folders).toEqual(['tasks/House']);
  bumpTaskRevision();
  await expect.poll(titles).toEqual(['Roof']);
});

test('keys leave selected tasks alone that a filter has hidden', async () => {
  await openTasks({ bean: 'status: todo', pea: 'status: todo' });
  page.getByRole('listbox').element().focus();
  await userEvent.keyboard('{Control>}a{/Control}');
  await page.getByLabelText('Filter by title').fill('pea');
  await expect.poll(titles).toEqual(['pea']);
  // Filling in the filter moved the focus to its field, where "f" would be typed as text. Both
  // tasks are still selected from before, yet the key may only touch the one in sight.
  page.getByRole('listbox').element().focus();
  await userEvent.keyboard('f');
  expect([task('bean')?.flagged, task('pea')?.flagged]).toEqual([false, true]);
});

test('a board draws the cards in sight, a new one wherever it stands, and the others as they come near', async () => {
  // All 230 cards fall into one column and are sorted by title. The new "t199 and a half" lands
  // after t199, about a hundred cards down, and must be drawn there without everything before and
  // after it.
  const names = Array.from({ length: 230 }, (_, index) => [`t${100 + index}`, 'status: todo'] as const);
  await openTasks(Object.fromEntries(names), { layout: 'board', groupBy: 'status', sort: 'title' });
  await userEvent.click(button('New task').first());
  await userEvent.type(field('New task title'), 't199 and a half{Enter}');
  await expect.poll(titles).toContain('t199 and a half');
  expect(titles().length).toBeLessThan(150);

  const column = page.getByRole('region', { name: 'Todo' }).element();
  await expect
    .poll(() => {
      // Cards are added only as the end comes near, so one jump is not enough. Each try of the
      // poll scrolls to the present end again, until the column stops growing and offers the rest.
      column.querySelector('.orvu-board-body')?.scrollBy(0, 1e6);
      return column.textContent;
    })
    .toContain('Show all 231');
  // 230 cards and the new one make the 231 of the button, while the column itself stops at 200.
  expect(titles().length).toBe(200);
});

test('by keys alone one task after another is finished, and every button of a row can be pressed', async () => {
  await openTasks({ a: 'status: todo', b: 'status: todo', c: 'status: todo' }, {}, 'folder:tasks');
  page.getByRole('listbox').element().focus();
  // "j" moves to the first row and "x" finishes it. The focus then has to pass to b by itself,
  // because the next "x" comes without another "j".
  await userEvent.keyboard('jx');
  await expect.poll(titles).toEqual(['b', 'c']);
  await expect.element(drawn('b')).toHaveFocus();
  await userEvent.keyboard('x');
  await expect.poll(titles).toEqual(['c']);
  button('c').element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(field('Task title')).toHaveValue('c');
  await userEvent.click(button('Close'));
  button('Collapse No date').element().focus();
  await userEvent.keyboard(' ');
  await expect.poll(titles).toEqual([]);
  button('New task').element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(field('New task title')).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  // Closing the composer returns the focus to the button that opened it; otherwise someone using
  // only keys would have to start again from the top.
  await expect.element(button('New task')).toHaveFocus();
});

// Each case has the way of leaving the field and the title expected afterwards. Only Escape gives
// up the text; going to another screen keeps it just as Enter does.
test.each([
  ['Enter', () => userEvent.keyboard('{Enter}'), 'Sow'],
  ['Escape', () => userEvent.keyboard('{Escape}'), 'a'],
  ['another screen', () => orvuContent.mount({ path: 'today', surface: 'tasks', editable: true }), 'Sow'],
])('a title that is typed in its row and left by %s', async (_, leave, title) => {
  await openTasks({ a: 'status: todo' });
  await userEvent.click(button('More'));
  await choose('Rename');
  await expect.element(field('Task title')).toHaveFocus();
  // The result is "Sow" and not "aSow", so the old title must be selected when the field gets the
  // focus.
  await userEvent.keyboard('Sow');
  await leave();
  // Titles are read from the task map, since in the last case the row is no longer on the screen.
  await expect.poll(() => [...tasksByPath.value.values()].map((one) => one.title)).toEqual([title]);
  expect(renamingTaskPath.value).toBeNull();
});

test('the title filter empties a list, and clearing it empties the field too', async () => {
  await openTasks({ a: 'status: todo' });
  await userEvent.fill(page.getByRole('searchbox'), 'zz');
  await expect.element(page.getByText('Every task here is filtered out.', { exact: false })).toBeVisible();
  await userEvent.click(button('Filter tasks'));
  await choose('Clear filters');
  await expect.poll(titles).toEqual(['a']);
  // The field holds text of its own, so it has to follow when the filter is cleared from the menu.
  await expect.element(page.getByRole('searchbox')).toHaveValue('');
});

test('a view is saved under a name, and opens', async () => {
  await openTasks({ a: 'status: todo' }, { layout: 'table' });
  await userEvent.click(button('More task actions'));
  await choose('Save as view…');
  await expect.element(field('Name this view')).toHaveFocus();
  await userEvent.keyboard('Mine{Enter}');
  await expect.element(page.getByRole('grid', { name: 'Mine tasks' })).toBeVisible();
  // Task a lies one folder above the one shown. The saved view must keep the folder of the list it
  // came from, or a would appear beside b.
  await openTasks({ a: 'status: todo', 'in/b': 'status: todo' }, {}, 'folder:tasks/in');
  await userEvent.click(button('More task actions'));
  await choose('Save as view…');
  await userEvent.keyboard('Folder{Enter}');
  await expect.element(page.getByRole('heading', { name: 'Folder' })).toBeVisible();
  await expect.poll(titles).toEqual(['b']);
  orvuContent.mount({ path: 'saved:gone', surface: 'tasks', editable: true });
  await expect.element(page.getByText('This view was deleted')).toBeVisible();
});

test('the table has the chosen columns in their order, and ids before the title', async () => {
  await openTasks({ a: 'id: T-1' }, { layout: 'table', columns: ['status', 'title'] });
  await userEvent.click(button('Columns'));
  await userEvent.click(page.getByRole('checkbox', { name: 'Flag' }));
  await userEvent.click(button('Move Flag up'));
  // Flag is appended as the last column, and one move puts it before the title. ID was not chosen;
  // it shows in front of "Task" wherever that column stands.
  await expect.poll(texts('thead th')).toEqual(['Status', 'Flag', 'ID', 'Task']);
});

test('a card moves to another column by dragging and by its menu', async () => {
  await openTasks({ a: 'priority: high' }, { layout: 'board', groupBy: 'priority' });
  // Both events share one DataTransfer, as in a real drag, so the drop can read what the start put
  // in. They do not bubble, so each is sent to the very element that handles it.
  const dataTransfer = new DataTransfer();
  drawn('a').element().dispatchEvent(new DragEvent('dragstart', { dataTransfer }));
  page.getByRole('region', { name: 'low' }).element().dispatchEvent(new DragEvent('drop', { dataTransfer }));
  expect(note('a')()).toContain('priority: low');
  await userEvent.click(button('Task actions'));
  await choose('Move to', 'No priority');
  // Choosing no priority removes the property from the note instead of leaving it there empty.
  expect(note('a')()).not.toContain('priority');
});

test('a double tap finishes one task, also where the next one takes its place', async () => {
  await openTasks({ a: 'status: todo', b: 'status: todo' }, {}, 'matrix');
  // Looks for the first ring at each call, so the second tap hits whichever card is there by then.
  // Place and click count are the same both times, like a finger that taps twice on one spot.
  const tapRing = () => {
    const ring = document.querySelector('.orvu-card .orvu-task-status');
    const tap = { clientX: 9, clientY: 9, bubbles: true, cancelable: true, pointerType: 'touch', detail: 1 };
    for (const type of ['pointerdown', 'pointerup', 'click']) ring?.dispatchEvent(new PointerEvent(type, tap));
  };
  tapRing();
  await expect.poll(titles).toEqual(['b']);
  tapRing();
  // The second tap lands on b only because b moved up under the finger. It still belongs to the
  // first gesture and must not finish b.
  expect(task('b')?.done).toBe(false);
});

test('in the matrix a number moves the focused task, which keeps the focus', async () => {
  await openTasks({ a: 'status: todo' }, {}, 'matrix');
  drawn('a').element().parentElement?.focus();
  await userEvent.keyboard('2');
  // The card changes its section and may be drawn anew, so the check starts from the focused
  // element and looks outwards for the quadrant.
  await expect.poll(() => document.activeElement?.closest('section')?.ariaLabel).toBe('Schedule');
});

test('in the matrix an arrow leads to a task of the next quadrant that is not drawn yet', async () => {
  // The first 45 tasks, t100 to t144, are urgent and fill one quadrant; t145 to t189 are high and
  // fill the next.
  const priority = (index: number) => `priority: ${index < 45 ? 'urgent' : 'high'}`;
  const tasks = Array.from({ length: 90 }, (_, index) => [`t${100 + index}`, priority(index)] as const);
  await openTasks(Object.fromEntries(tasks), {}, 'matrix');
  drawn('t100').element().parentElement?.focus();
  // Thirty presses lead from t100 to t130, the card at index 30. The right arrow keeps that index
  // in the next quadrant: t145 plus 30 is t175.
  await userEvent.keyboard('{ArrowDown>30/}{ArrowRight}');
  await expect.element(drawn('t175')).toBeInTheDocument();
  await expect.poll(() => document.activeElement?.querySelector('.orvu-card-title')?.textContent).toBe('t175');
});

test('a task is dragged into another quadrant', async () => {
  await openTasks({ Roof: `priority: urgent\ndue: ${today}` }, {}, 'matrix');
  await userEvent.dragAndDrop(page.getByText('Roof'), page.getByText('Plan deep work here.'));
  await expect.poll(texts('[data-q="2"] .orvu-card-title')).toEqual(['Roof']);
});

test('the detail adds subtasks and comments, steps on, and closes by going back', async () => {
  await openTasks({ a: 'status: todo', b: 'status: todo' });
  await userEvent.click(button('a'));
  await expect.element(button('Previous task')).toBeDisabled();
  await userEvent.click(button('Add subtask'));
  await userEvent.keyboard('Dig{Enter}{Escape}');
  expect(task('Dig')?.projects).toEqual(['[[tasks/a]]']);
  // Dig counts as soon as it is added. It stands directly under its parent, so the order is a,
  // Dig, b, and the next step leads to Dig rather than b.
  await expect.element(page.getByText('1 / 3')).toBeVisible();

  await userEvent.click(button('Give it an ID'));
  await userEvent.fill(field('Comment'), ' Soon ');
  // The first attempt fails. The second click sends the comment without typing it again, so the
  // field must keep its text after an error. The spaces around "Soon" are gone once it is saved.
  host.fail('activityComment', 'disk full');
  await userEvent.click(button('Comment'));
  expect(currentToast.value?.text).toContain('disk full');
  dismissToast();
  await userEvent.click(button('Comment'));
  await expect.poll(texts('.mod-comment p')).toEqual(['Soon']);

  await userEvent.click(button('Next task'));
  await expect.element(field('Task title')).toHaveValue('Dig');
  dismissOverlay();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('a task that is finished in its detail keeps its place among the others', async () => {
  await openTasks({ a: 'status: todo', b: 'status: todo', c: 'status: todo' }, {}, 'folder:tasks');
  await userEvent.click(button('b'));
  await userEvent.click(page.getByRole('dialog').getByRole('button', { name: 'Status: Todo' }));
  await expect.poll(titles).toEqual(['a', 'c']);
  // b has left the list, but the open detail still counts it at its old place, 2 of 3. Stepping on
  // leads to c, and only then does the count shrink to 2 of 2.
  await expect.element(page.getByText('2 / 3')).toBeVisible();
  await userEvent.click(button('Next task'));
  await expect.element(field('Task title')).toHaveValue('c');
  await expect.element(page.getByText('2 / 2')).toBeVisible();
});

test('the detail says a title once, and renames it in the text too', async () => {
  await openTasks({ a: 'status: todo' });
  // The heading repeats the title, so the preview leaves it out and shows only the text below.
  host.files.write('tasks/a.md', '---\ntype: task\n---\n# a\n\nSow\n');
  await userEvent.click(button('a'));
  await expect.poll(texts('.orvu-task-preview-body .cm-content')).toEqual(['Sow']);
  // A slash cannot be part of a file name, so the note becomes "b c.md", while the heading in the
  // text keeps "b/c" as typed.
  await userEvent.fill(field('Task title'), 'b/c');
  await userEvent.keyboard('{Enter}');
  await expect.poll(note('b c')).toContain('# b/c\n\nSow');
  await expect.poll(texts('.orvu-task-preview-body .cm-content')).toEqual(['Sow']);
});

test('text and title typed in the detail both land, also when it is closed under them', async () => {
  await openTasks({ a: 'status: todo' });
  await userEvent.click(button('a'));
  await userEvent.click(page.getByText('Text', { exact: true }));
  await userEvent.keyboard('{End} more');
  await userEvent.click(page.getByRole('dialog').getByRole('button', { name: 'Status: Todo' }));
  await userEvent.fill(field('Task title'), 'Sow');
  dismissOverlay();
  // The new path does not exist until the rename has landed, hence the check before reading. The s
  // flag lets the dot run across lines, from the front matter down to the text.
  await expect.poll(() => host.files.exists('tasks/Sow.md') && note('Sow')()).toMatch(/status: done.*Text more/s);
  // A late save of the text to the old path would bring tasks/a.md back as a second task.
  expect([...tasksByPath.value.keys()]).toEqual(['tasks/Sow.md']);
});

test('in the detail one writes on while the task gets another name, here or by a sync', async () => {
  await openTasks({ a: 'status: todo' });
  await userEvent.click(button('a'));
  await userEvent.fill(field('Task title'), 'Sow');
  await userEvent.click(page.getByText('Text', { exact: true }));
  await userEvent.keyboard('{End} one');
  await expect.poll(() => host.files.exists('tasks/Sow.md') && note('Sow')()).toContain('Text one');
  const text = note('Sow')();
  // Plays a rename by sync as a removal followed by a new file with the same content. " two" is
  // typed in the gap, when the task has no file at all, and must reach the new one.
  host.files.remove('tasks/Sow.md');
  await expect.poll(() => task('Sow')).toBeUndefined();
  await userEvent.keyboard(' two');
  host.files.write('tasks/Theirs.md', text);
  await expect.poll(note('Theirs')).toContain('Text one two');
  await userEvent.keyboard(' three');
  await expect.poll(note('Theirs')).toContain('Text one two three');
  // Saving under the path known before would have created this file again.
  expect(host.files.exists('tasks/Sow.md')).toBe(false);
  // A different note now takes the very first path. Its sheet must show its own text and nothing
  // kept from the task that used to be there.
  host.files.write('tasks/a.md', '---\ntype: task\n---\nOther');
  await expect.poll(() => task('a')).toBeDefined();
  openTaskSheet('tasks/a.md');
  await expect.poll(texts('.orvu-task-preview-body .cm-content')).toEqual(['Other']);
});

test('a title can be typed to its end while the task is dated elsewhere', async () => {
  await openTasks({ a: 'status: todo', b: `due: ${today}` });
  renamingTaskPath.value = 'tasks/a.md';
  await expect.element(field('Task title')).toHaveFocus();
  await userEvent.keyboard('A long');
  // The due date moves the row from "No date" to "Today" while half the title is typed. The field
  // has to survive the move with its text and focus.
  host.files.write('tasks/a.md', `---\ntype: task\nstatus: todo\ndue: ${today}\n---\nText\n`);
  bumpTaskRevision();
  await expect.poll(() => task('a')?.due).toBe(today);
  await userEvent.keyboard(' title{Enter}');
  await expect.poll(() => task('A long title')?.due).toBe(today);
  await expect.poll(texts('.orvu-task-group > bdi')).toEqual(['Today']);
});

test('a title that is typed while another device renames the task is kept', async () => {
  await openTasks({ a: 'id: TASK-1\nstatus: todo' });
  renamingTaskPath.value = 'tasks/a.md';
  await expect.element(field('Task title')).toHaveFocus();
  await userEvent.keyboard('Mine');
  // The copy is written before the old file goes, and the shared id ties the two together. No
  // Enter is pressed: the typed title must be applied to the note under its new path.
  host.files.write('tasks/Theirs.md', note('a')());
  host.files.remove('tasks/a.md');
  await expect.poll(() => [...tasksByPath.value.keys()]).toEqual(['tasks/Mine.md']);
  await expect.poll(titles).toEqual(['Mine']);
});

test('a title that is typed while another device deletes the task renames no other with the same id', async () => {
  // Both notes carry the same id. If the lost task were sought by id alone, b would be taken for
  // it and renamed to "Mine".
  await openTasks({ a: 'id: TASK-1\nstatus: todo', b: 'id: TASK-1\nstatus: todo' });
  renamingTaskPath.value = 'tasks/a.md';
  await expect.element(field('Task title')).toHaveFocus();
  await userEvent.keyboard('Mine');
  // The next successful reading of the vault takes the error away.
  const errors: (string | null)[] = [];
  // Collects every value the error takes, since a poll could miss a brief one. The effect returns
  // its own disposer, which ends the recording with the test.
  onTestFinished(effect(() => void errors.push(vaultError.value)));
  host.files.remove('tasks/a.md');
  await expect.poll(() => errors.join()).toContain('Mine');
  expect(titles()).toEqual(['b']);
});

test('a tap on the status while a new title is typed renames the task and finishes it', async () => {
  await openTasks({ a: 'status: todo' });
  await userEvent.click(button('a'));
  await userEvent.fill(field('Task title'), 'Sow');
  // This click leaves the title field and changes the status at once. Both changes must end up in
  // the renamed note, and the toast must already use the new title.
  await userEvent.click(page.getByRole('dialog').getByRole('button', { name: 'Status: Todo' }));
  await expect.poll(() => host.files.exists('tasks/Sow.md') && note('Sow')()).toMatch(/status: done/);
  expect(currentToast.value?.text).toBe('Completed "Sow"');
  dismissOverlay();
});

test('the band of a task note finishes it', async () => {
  await openTasks({ a: 'status: todo' });
  await openText('tasks/a.md');
  await userEvent.click(button('Mark complete'));
  await expect.element(button('Reopen')).toBeVisible();
  expect(note('a')()).toContain('status: done');
});

test.each(['split', 'inspector'] as const)(
  'where details are wanted in the %s, a phone shows the sheet',
  async (mode) => {
    // Both modes need room beside the list. The page runs as a phone here, so the detail must come
    // as a dialog whatever the preference says.
    patchPreferences({ taskDetailMode: mode });
    await openTasks({ a: 'status: todo' }, { layout: 'board' });
    await userEvent.click(button('a'));
    await expect.element(page.getByRole('dialog', { name: 'a' })).toBeVisible();
  },
);

test('the split column follows the cursor, and the list keeps its keys', async () => {
  const { dataset } = document.documentElement;
  // The platform is set on the root element, which all tests share. It goes back to "phone"
  // through onTestFinished, so that this also happens when an expect fails.
  dataset.orvuPlatform = 'desktop';
  onTestFinished(() => {
    dataset.orvuPlatform = 'phone';
  });
  patchPreferences({ taskDetailMode: 'split' });
  await openTasks({ a: 'status: todo', b: 'status: todo' });
  await userEvent.click(button('a'));
  await expect.element(field('Task title')).toHaveValue('a');
  // The focus must have stayed in the list after the click. In the title field, "j" would be typed
  // as a letter and the detail would not move on to b.
  await userEvent.keyboard('j');
  await expect.element(field('Task title')).toHaveValue('b');
  await userEvent.keyboard('{Escape}');
  await expect.element(field('Task title')).not.toBeInTheDocument();
});

test('the timeline opens with today in sight, and the day before it', async () => {
  await openTasks({ a: `due: ${today}` }, { layout: 'timeline' });
  // An empty DOMRect replaces a missing element. Without today's column the width is zero, and the
  // division below gives no number near 1, so the test fails as it should.
  const box = (selector: string) => document.querySelector(selector)?.getBoundingClientRect() ?? new DOMRect();
  const day = box('.orvu-tl-day.is-today');
  // Measures the space between the rail and today in days: with the rail ending at 200 and today
  // starting at 240, 40 wide, it is 1, exactly one day before today. The check allows a deviation
  // of less than 0.05.
  const daysBefore = (day.left - box('.orvu-tl-rail').right) / day.width;
  expect(daysBefore).toBeCloseTo(1, 1);
});
