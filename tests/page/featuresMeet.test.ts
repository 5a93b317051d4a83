import { beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { refreshTree } from '../../src/bridge/vaultTree';
import { todayIso } from '../../src/shared/dates/days';
import { openMenu } from '../../src/shared/menu/menuState';
import { currentToast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { moveIntoFolder, renamePath, trashPath } from '../../src/state/files/moveFiles';
import { openPeek, peeks } from '../../src/state/peeks/peeks';
import { bumpTaskRevision } from '../../src/state/tasks/taskMap';
import { openTaskSheet, taskSheetOpen } from '../../src/tasks/detail/openTaskDetail';
import { taps } from '../support/boardHands';
import { smallPdf } from '../support/smallPdf';
import { card, openBoard, shown } from '../support/testBoard';
import { openText, startPage, textbox, typeAtStart } from '../support/testPage';

vi.setConfig({ testTimeout: 60_000 });
const patient = { timeout: 30_000 };

const { read, write, exists } = host.files;
const events = (name: string) => host.events.all.filter((event) => event.name === name).map(({ payload }) => payload);
const show = (surface: string, path: string) => orvuContent.mount({ path, surface, editable: true });
const surfaceText = () => document.querySelector('#surface')?.textContent;
const fileCard = (file: string) => card('a', 0, 0, { type: 'file', file, width: 340, height: 300 });

beforeAll(() => {
  write('Fruit/Quince.md', '');
  write('fruit.base', 'filters: file.inFolder("Fruit")\nviews:\n  - type: table\n    name: All\n');
  write('prices.csv', 'Medlar,3\n');
  write('lease.pdf', smallPdf());
  write('plan.canvas', JSON.stringify({ nodes: [card('Orchard')] }));
  startPage();
});
beforeEach(() => host.reset());

describe('one file inside another', () => {
  test.each([
    ['fruit.base', 'Quince', 'Quince'],
    ['prices.csv', 'Medlar', 'Medlar'],
    ['plan.canvas', 'Orchard', 'plan.canvas'],
  ])('%s shows in a note and on a board', async (file, inNote, onBoard) => {
    write(`holds ${file}.md`, `Above\n\n![[${file}]]\n`);
    await openText(`holds ${file}.md`);
    await expect.poll(surfaceText, patient).toContain(inNote);
    await openBoard({ nodes: [fileCard(file)] });
    await expect.poll(surfaceText, patient).toContain(onBoard);
    expect(events('error')).toEqual([]);
  });

  test('a note names a PDF', async () => {
    write('lease.md', 'Above\n\n![[lease.pdf]]\n');
    await openText('lease.md');
    await expect.poll(surfaceText, patient).toContain('no preview: lease.pdf');
  });

  test('the tap that selects a card does not press what its view shows there', async () => {
    await openBoard({ nodes: [fileCard('fruit.base')] });
    const open = page.getByRole('button', { name: /^Open/ }).first();
    await expect.element(open, patient).toBeVisible();
    const tapOpen = async () => {
      const { x, y, width, height } = open.element().getBoundingClientRect();
      const clicked = new Promise((resolve) => addEventListener('click', resolve, { capture: true, once: true }));
      await taps([[x + width / 2, y + height / 2]]);
      await clicked;
    };
    await tapOpen();
    await shown('[data-canvas-interactive]');
    expect(events('navigate')).toEqual([]);
    await tapOpen();
    expect(events('navigate')).toMatchObject([{ target: 'fruit.base' }]);
  });
});

test('a task made of a line gets its day in the sheet, and stands in the list of today and in the calendar', async () => {
  write('Autumn.md', 'Autumn\n\n- [ ] Pick pears');
  await openText('Autumn.md');
  await typeAtStart('{Control>}{End}{/Control}');
  await userEvent.click(page.getByRole('button', { name: 'Convert to a task note' }));
  show('tasks', 'inbox');
  await userEvent.click(page.getByText('Pick pears'));
  await userEvent.fill(await shown('[role="dialog"] input[type="date"]'), todayIso());
  for (const [surface, path] of [
    ['tasks', 'today'],
    ['calendar', 'month'],
  ] as const) {
    show(surface, path);
    await expect.poll(surfaceText, patient).toContain('Pick pears');
  }
  expect(read('Autumn.md')).toBe('Autumn\n\n- [ ] [[Pick pears]]');
});

/** Each opens a file of that name, and leaves the word "unsaved" typed into it. */
const typists: Readonly<Record<string, (path: string) => Promise<void>>> = {
  async 'card.canvas'(path) {
    const session = await openBoard({ nodes: [card('a')] }, { path });
    session.editing.value = 'a';
    await shown('.orvu-canvas-card-editor .cm-focused');
    await userEvent.keyboard('unsaved');
  },
  async 'label.canvas'(path) {
    const session = await openBoard({ nodes: [card('a', 0, 0, { type: 'group' })] }, { path });
    session.labelEdit.value = { kind: 'group', id: 'a' };
    await shown('.orvu-canvas-label-input:focus');
    await userEvent.keyboard('unsaved');
  },
  async 'format.canvas'(path) {
    await openBoard({ nodes: [card('a', 0, 0, { type: 'group' })] }, { path, anchor: 'a' });
    await userEvent.click(page.getByRole('button', { name: 'Inspector' }));
    await userEvent.type(page.getByRole('textbox', { name: 'Group label' }), 'unsaved');
  },
  async 'cell.csv'(path) {
    write(path, 'a,b\n');
    show('sheet', path);
    await userEvent.click(await shown('#orvu-cell-0-0'));
    await userEvent.keyboard('unsaved');
  },
  async 'property.md'(path) {
    write(path, '---\nmood: calm\n---\n');
    await openText(path);
    await userEvent.type(await shown('.orvu-props input[type="text"]'), 'unsaved');
  },
  async 'task.md'(path) {
    write(path, '---\ntype: task\n---\nText\n');
    refreshTree();
    bumpTaskRevision();
    show('tasks', 'all');
    openTaskSheet(path);
    await userEvent.type(textbox(), 'unsaved');
  },
};

describe.each(Object.entries(typists))('what is being typed in %s', (name, typeIn) => {
  let folders = 0;

  /** Answers the new folder that holds the file. */
  async function typeInFolder(): Promise<string> {
    const folder = `${name.replace('.', ' ')} ${++folders}`;
    await typeIn(`${folder}/${name}`);
    refreshTree();
    return folder;
  }

  test('is whole in the file when the host asks for a save in the middle of it, and then shows something else', async () => {
    const folder = await typeInFolder();
    orvuContent.flush();
    await userEvent.keyboard(' yet');
    show('tasks', 'today');
    await expect.poll(() => read(`${folder}/${name}`), patient).toContain('unsaved yet');
  });

  const movedTo = () => currentToast.value?.text.replace(/^.* to /, '');
  test.each([
    ['renamed', (folder: string) => renamePath(folder, `new ${folder}`), (folder: string) => `new ${folder}`],
    ['moved', (folder: string) => moveIntoFolder(folder, 'Fruit'), (folder: string) => `Fruit/${folder}`],
    ['deleted', trashPath, movedTo],
  ])('goes along when its folder is %s, and nothing comes back', async (_, change, newPlace) => {
    const folder = await typeInFolder();
    openMenu({ x: 10, y: 10 }, [{ label: 'Do it', run: () => void change(folder) }]);
    await userEvent.click(page.getByRole('menuitem', { name: 'Do it' }));
    const moved = `${newPlace(folder)}/${name}`;
    show('tasks', 'today');
    orvuContent.flush();
    expect(read(moved)).toContain('unsaved');
    expect([exists(folder), events('error')]).toEqual([false, []]);
  });
});

test('"back" closes the sheet of a task, then a peek', () => {
  show('tasks', 'all');
  openTaskSheet('Fruit/Quince.md');
  openPeek('note', 'Fruit/Quince.md', new DOMRect());
  orvuContent.dismissOverlay();
  expect([taskSheetOpen.value, peeks.value.length]).toEqual([false, 1]);
  orvuContent.dismissOverlay();
  expect(events('overlay')).toEqual([{ open: true }, { open: false }]);
});
