import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { tapAt } from '../support/tapAt';
import { openText, startPage, tap } from '../support/testPage';
import '../../src/design/sheets/app.css';

let sheets = 0;
const find = (selector: string) => page.elementLocator(document.querySelector(selector) ?? document.body);
const cell = (row: number, col: number) => find(`#orvu-cell-${row}-${col}`);
const shows = (name: string) => expect.element(page.getByRole('gridcell', { name })).toBeVisible();
const field = () => page.getByRole('textbox', { name: 'Cell' });
const withControl = (key: string) => userEvent.keyboard(`{Control>}${key}{/Control}`);

async function openSheet(text: string) {
  const path = `sheet${sheets++}.csv`;
  host.files.write(path, text);
  orvuContent.mount({ path, surface: 'sheet', editable: true });
  await expect.element(page.getByRole('grid')).toBeVisible();
  await cell(0, 0).click();
  return { path, holds: (expected: string) => expect.poll(() => host.files.read(path)).toBe(expected) };
}

beforeAll(startPage);

test('typing, filling, undoing and redoing', async () => {
  const { holds } = await openSheet('1,=A1*2\n2\n');
  await userEvent.keyboard('57{Enter}');
  await holds('57,=A1*2\n2\n');
  await shows('114');
  await userEvent.keyboard('{ArrowUp}{Shift>}{ArrowRight}{ArrowDown}{ArrowDown}{/Shift}');
  await withControl('d');
  await holds('57,=A1*2\n2,=A2*2\n-53,=A3*2\n');
  await expect.element(page.getByText('Sum 18')).toBeVisible();
  await withControl('zz');
  await holds('1,=A1*2\n2,\n');
  await withControl('{Shift>}z{/Shift}');
  await holds('57,=A1*2\n2,\n');
  await userEvent.keyboard('x{Escape}');
  await holds('57,=A1*2\n2,\n');
});

test('a cell that is being typed goes on when another program renames the sheet', async () => {
  const { path } = await openSheet('a,b\n');
  const moved = `moved ${path}`;
  await userEvent.keyboard('half');
  host.files.write(moved, host.files.read(path));
  host.files.remove(path);
  const navigation = { name: 'navigate', payload: { target: moved, kind: 'note' } };
  await expect.poll(() => host.events.all).toContainEqual(navigation);
  orvuContent.mount({ path: moved, surface: 'sheet', editable: true });
  await userEvent.keyboard(' typed{Enter}');
  await expect.poll(() => host.files.read(moved)).toBe('half typed,b\n');
  expect(host.files.exists(path)).toBe(false);
});

test('cut and paste go through the host', async () => {
  const { holds } = await openSheet('a,b\n');
  let clipboard = '';
  host.answer('host.copyText', (text) => {
    clipboard = String(text);
  });
  host.answer('host.readClipboardText', () => clipboard);
  await withControl('ax');
  await holds(',\n');
  await cell(1, 0).click();
  await withControl('v');
  await holds(',\na,b\n');
});

test('a finger selects, then edits, and leaving the screen saves', async () => {
  const { holds } = await openSheet('a,"b\nc"\n');
  await tap(cell(0, 1));
  await expect.element(cell(0, 1)).toHaveAttribute('data-active');
  await tap(cell(0, 1));
  await expect.element(field()).toHaveFocus();
  await userEvent.keyboard('d');
  await openSheet('other');
  await holds('a,"b\ncd"\n');
});

test('values are typed over those of a column, one below the other without a tap in between', async () => {
  const { path, holds } = await openSheet('a,1\nb,10\nc,30\nd,40\ne,6\n');
  await tap(cell(0, 1));
  await tap(cell(0, 1));
  await expect.element(field()).toHaveFocus();
  await userEvent.keyboard('0{Enter}');
  await expect.element(cell(1, 1).getByRole('textbox')).toHaveFocus();
  await userEvent.keyboard('20{Enter}');
  await expect.element(cell(2, 1).getByRole('textbox')).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(cell(3, 1).getByRole('textbox')).toHaveFocus();
  host.files.write(path, 'a,10\nb,20\nc,30\nd,50\ne,6\n');
  await expect.element(field()).toHaveValue('50');
  await userEvent.keyboard('45{Enter}');
  await expect.element(cell(4, 1).getByRole('textbox')).toHaveFocus();
  await tap(field());
  await userEvent.keyboard('5');
  await tap(cell(0, 0));
  await expect.element(field()).not.toBeInTheDocument();
  await holds('a,10\nb,20\nc,30\nd,45\ne,65\n');
});

test('a tap into the words of the next cell puts the caret there', async () => {
  const { path } = await openSheet('a,x\nb,green fruit\n');
  await tap(cell(0, 1));
  await tap(cell(0, 1));
  await expect.element(field()).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(field()).toHaveValue('green fruit');
  const { x, y, height } = field().element().getBoundingClientRect();
  await tapAt(x + 25, y + height / 2);
  await expect.poll(() => String(document.getSelection())).toBe('');
  await userEvent.keyboard('X{Enter}');
  await expect.poll(() => host.files.read(path)).toMatch(/\wX\w/);
});

test('undo follows a cell that others have moved, and leaves one that they have written in', async () => {
  const { path, holds } = await openSheet('a\n');
  await userEvent.keyboard('b{Enter}');
  host.files.write(path, 'new\nb\n');
  await shows('new');
  await withControl('z');
  await holds('new\na\n');
  await withControl('{Shift>}z{/Shift}');
  await holds('new\nb\n');
  host.files.write(path, 'new\ntheirs\n');
  await shows('theirs');
  await withControl('z');
  await holds('new\ntheirs\n');
});

test('undo tells that others have just changed the sheet, and finds its cell the next time', async () => {
  const { path, holds } = await openSheet('a\n');
  await userEvent.keyboard('b{Enter}');
  dismissToast();
  host.before('sheetSetMany', () => host.files.write(path, 'new\nb\n'));
  await withControl('z');
  await expect.element(page.getByText(/That sheet changed on disk/)).toBeVisible();
  await withControl('z');
  await holds('new\na\n');
});

test('a change just before the write is not overwritten, and the typed text stays', async () => {
  const { path, holds } = await openSheet('a\n');
  host.before('sheetSetMany', () => host.files.write(path, 'theirs\n'));
  await userEvent.keyboard('mine{Enter}');
  await expect.element(page.getByText(/That sheet changed on disk/)).toBeVisible();
  await expect.element(field()).toHaveValue('mine');
  await holds('theirs\n');
  await userEvent.keyboard('{Escape}');
});

test('a field stays with its row when others insert one above, and is written there', async () => {
  const { path, holds } = await openSheet('Rent,1\nFood,2\nTrains,3\n');
  await cell(2, 1).click();
  await userEvent.keyboard('9');
  host.files.write(path, 'Coal,0\nRent,1\nFood,2\nTrains,3\n');
  await shows('Coal');
  await userEvent.keyboard('5{ArrowLeft}');
  await expect.element(field()).toHaveValue('95');
  host.files.write(path, 'Gas,0\nCoal,0\nRent,1\nFood,2\nTrains,3\n');
  await shows('Gas');
  await userEvent.keyboard('7');
  await expect.element(field()).toHaveValue('975');
  await withControl('a');
  await userEvent.keyboard('8');
  await cell(0, 0).click();
  await holds('Gas,0\nCoal,0\nRent,1\nFood,2\nTrains,8\n');
});

test('what is typed in the middle of the formula bar stays together', async () => {
  const { holds } = await openSheet('hello\n');
  await page.getByLabelText('Formula').click();
  await userEvent.keyboard('{Home}{ArrowRight}XYZ{Enter}');
  await holds('hXYZello\n');
});

test('a tap that writes a text selects no cell that others have just moved under the finger', async () => {
  const { path, holds } = await openSheet('Rent,\nFood,\nTrains,\n');
  await tap(cell(0, 1));
  await tap(cell(0, 1));
  await userEvent.keyboard('5');
  host.before('sheetSetMany', () => host.files.write(path, 'Coal,\nRent,\nFood,\nTrains,\n'));
  await tap(cell(2, 1));
  await holds('Coal,\nRent,5\nFood,\nTrains,\n');
  await expect.element(cell(1, 1)).toHaveAttribute('data-active');
});

test('over what others have written a text is put by Enter only', async () => {
  const { path, holds } = await openSheet('Rent,1\nFood,2\n');
  await cell(1, 1).click();
  await userEvent.keyboard('9');
  dismissToast();
  host.files.write(path, 'Rent,1\nFood,5\n');
  await expect.poll(() => currentToast.value).toMatchObject({ text: expect.stringContaining('on disk') });
  await cell(0, 0).click();
  dispatchEvent(new Event('pagehide'));
  await expect.element(page.getByText(/Press Enter to write/)).toBeVisible();
  await expect.element(field()).toHaveValue('9');
  expect(host.files.read(path)).toBe('Rent,1\nFood,5\n');
  await field().click();
  await userEvent.keyboard('{Enter}');
  await holds('Rent,1\nFood,9\n');
});

test('a text whose row others have removed goes nowhere by Enter, and where one says so by a button', async () => {
  const { path, holds } = await openSheet('Saw,40\nLadder,80\nDrill,60\n');
  await cell(0, 1).click();
  await userEvent.keyboard('47');
  const left = 'Ladder,80\nDrill,60\n';
  host.files.write(path, left);
  await expect.element(page.getByText(/removed or replaced/)).toBeVisible();
  await userEvent.keyboard('{Enter}{Enter}');
  await cell(1, 1).click();
  await expect.element(field()).toHaveValue('47');
  expect(host.files.read(path)).toBe(left);
  await page.getByRole('button', { name: 'Write here' }).click();
  await holds('Ladder,47\nDrill,60\n');
});

test('a text that the host refuses stays in its field, and is written as soon as the host takes it', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const { holds } = await openSheet('a\nb\n');
  for (const method of ['sheet', 'sheetSetMany'])
    host.answer(method, () => {
      throw new Error('No answer');
    });
  await userEvent.keyboard('mine');
  await cell(1, 0).click();
  await expect.element(page.getByText(/not written yet/)).toBeVisible();
  await expect.element(page.getByLabelText('Formula')).toHaveValue('mine');
  await expect.element(page.getByText('A1', { exact: true }).first()).toBeVisible();
  dismissToast();
  vi.advanceTimersByTime(5000);
  expect(currentToast.value).toBeNull();
  host.reset();
  vi.advanceTimersByTime(5000);
  await holds('mine\nb\n');
  await expect.element(field()).not.toBeInTheDocument();
});

test('a field in which nothing was typed does not write its old text over a change', async () => {
  const { path, holds } = await openSheet('a\n');
  await userEvent.keyboard('{Enter}');
  host.files.write(path, 'theirs\n');
  await expect.element(field()).toHaveValue('theirs');
  await userEvent.keyboard('{Enter}next{Enter}');
  await holds('theirs\nnext\n');
});

test('a tool that leaves the focus in the field writes its text first', async () => {
  const { holds } = await openSheet('a\n');
  await userEvent.keyboard('mine');
  const tool = page.getByRole('button', { name: 'Insert row above the selection' });
  tool.element().addEventListener('mousedown', (event) => event.preventDefault());
  await tool.click();
  await holds('\nmine\n');
});

test('a long press while a cell is edited writes it, and its menu works', async () => {
  const { holds } = await openSheet('a\nb\n');
  await userEvent.keyboard('mine');
  const head = page.getByRole('rowheader', { name: '2', exact: true }).element();
  head.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, clientX: 20, clientY: 200 }));
  await page.getByRole('menuitem', { name: 'Delete row' }).click();
  await page.getByRole('button', { name: 'Delete' }).click();
  await holds('mine\n');
});

test('a long sheet draws what is in view, and keeps the field that is scrolled away until another cell is tapped', async () => {
  await openSheet('1,2\n'.repeat(5000));
  await userEvent.keyboard('x');
  find('.orvu-sheet-scroll').element().scrollTo(600, 100_000);
  await expect.element(page.getByRole('rowheader', { name: '2945' })).toBeVisible();
  expect(page.getByRole('gridcell').elements().length).toBeLessThan(600);
  await expect.element(field()).toHaveFocus();
  await tap(cell(2950, 5));
  await expect.element(cell(2950, 5)).toHaveAttribute('data-active');
});

test('scrolled both ways, every place shows its own cell, and at rest the cells stand in reading order', async () => {
  const texts = Array.from({ length: 900 }, (_, row) => Array.from({ length: 40 }, (_, col) => `${row}/${col}`).join());
  await openSheet(texts.join('\n'));
  const scroller = find('.orvu-sheet-scroll').element();
  const { left, top, right, bottom } = scroller.getBoundingClientRect();
  const cellAt = (x: number, y: number) => {
    const at = document.elementFromPoint(x, y)?.closest('[role="gridcell"]');
    return (
      at &&
      `${Number(at.getAttribute('aria-rowindex')) - 1}/${Number(at.getAttribute('aria-colindex')) - 1} ${at.textContent}`
    );
  };
  const expected = (x: number, y: number) => {
    const row = Math.floor((y - top + scroller.scrollTop) / 34) - 1;
    const place = `${row}/${Math.floor((x - left - 52 + scroller.scrollLeft) / 128)}`;
    return `${place} ${place}`;
  };
  const xs = [left + 60, left + 200, right - 20];
  const points = [top + 50, top + 200, bottom - 20].flatMap((y) => xs.map((x) => [x, y] as const));
  for (const [x, y] of [
    [70, 90],
    [1500, 5000],
    [1390, 5100],
    [4000, 29_000],
    [0, 300],
  ]) {
    scroller.scrollTo(x ?? 0, y ?? 0);
    await expect.poll(() => points.map((at) => cellAt(...at))).toEqual(points.map((at) => expected(...at)));
  }
  const order = () =>
    [...document.querySelectorAll('[role="gridcell"]')].map(({ id }) => id.split('-').slice(2).map(Number));
  await expect.poll(order).toEqual(order().sort(([a = 0, b = 0], [c = 0, d = 0]) => a - c || b - d));
});

test('the menu of a row deletes it', async () => {
  const { holds } = await openSheet('a\nb\n');
  await page.getByRole('rowheader', { name: '1', exact: true }).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Delete row' }).click();
  await page.getByRole('button', { name: 'Delete' }).click();
  await holds('b\n');
  await expect.element(page.getByText('Deleted row 1')).toBeVisible();
});

test('a note shows the first rows of a sheet, to be read only', async () => {
  host.files.write('long.csv', 'x\n'.repeat(400));
  host.files.write('holder.md', 'Above\n\n![[long.csv]]\n');
  await openText('holder.md');
  await expect.element(page.getByRole('grid')).toHaveAttribute('aria-rowcount', '50');
  await expect.element(page.getByRole('button', { name: 'Insert row above the selection' })).toBeDisabled();
});
