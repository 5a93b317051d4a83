import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import '../../src/design/sheets/app.css';
import { vaultRevision } from '../../src/bridge/vaultChanges';
import { newBaseText } from '../../src/shared/text/newFileTexts';
import { orvuContent } from '../../src/shell/orvuContent';
import { explorerLayout, setExplorerLayout } from '../../src/state/explorer/explorerLayout';
import { patchPreferences } from '../../src/state/settings/preferences';
import { shown, touch } from '../support/testBoard';
import { openText, startPage } from '../support/testPage';
import { withoutPause } from '../support/withoutPause';

const source = `# mine
filters:
  and:
    - file.inFolder("Books")
views:
  - type: table
    name: Shelf
    order: [file.basename, note.author, note.pages, note.shelf]
    sort:
      - property: file.name
        direction: ASC
  - type: kanban
    name: Piles
    order: [file.basename]
    groupBy:
      property: note.shelf
      direction: ASC
`;

let path = '';
let count = 0;

beforeAll(startPage);
beforeEach(() => {
  host.reset();
  // Each base remembers its view.
  path = `Lists/${++count}.base`;
  if (host.files.exists('Books')) host.files.remove('Books');
  host.files.write('Books/Ash.md', '---\nauthor: Ann\npages: 120\nshelf: top\n---\n');
  host.files.write('Books/Birch.md', '---\nauthor: Bo\npages: 300\nshelf: low\n---\n');
  host.files.write('Books/Cedar.md', '---\nauthor: Cy\npages: 80\nshelf: [top, low]\n---\n');
});

const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByLabelText(name, { exact: true });
const menuItem = (name: string) => page.getByRole('menu').getByText(name, { exact: true });
const texts = (selector: string) => [...document.querySelectorAll(selector)].map(({ textContent }) => textContent);
const titles = () => texts('td[data-orvu-id="file.basename"]');
const saved = () => host.files.read(path);
const openViews = () => page.getByTitle('Views —').click();

async function openBase(text = source, file = path): Promise<void> {
  host.files.write(file, text);
  orvuContent.mount({ path: file, surface: 'base', editable: true, view: null });
  await expect.poll(() => document.querySelector('.orvu-base')).not.toBeNull();
}

async function selectView(name: string): Promise<void> {
  await openViews();
  await button(name).click();
}

async function typeInto(label: string, keys: string): Promise<void> {
  await field(label).click();
  await userEvent.keyboard(`{Control>}a{/Control}{Backspace}${keys}`);
}

test('a column is as wide as its texts, until a finger that has rested on its edge sizes it', async () => {
  await openBase();
  const head = await shown('th[data-orvu-id="note.pages"]');
  expect(head.offsetWidth).toBeLessThan(120);
  const { right, top } = head.getBoundingClientRect();
  const [from, to] = [
    { x: right - 8, y: top + 10 },
    { x: right - 48, y: top + 10 },
  ];
  const swipe = async () => {
    await touch('touchMove', { ...from, x: from.x - 20 });
    await touch('touchMove', to);
    await touch('touchEnd');
  };
  await withoutPause(async () => {
    await touch('touchStart', from);
    await swipe();
  });
  expect(saved()).not.toContain('note.pages: 48');
  await touch('touchStart', from);
  await shown('[data-held]');
  await swipe();
  expect(saved()).toContain('note.pages: 48');
});

test('a text of several lines is only shown: a field would lose its line breaks', async () => {
  host.files.write('Books/Ash.md', '---\nauthor: |\n  Ann\n  Al\n---\n');
  await openBase();
  await expect.poll(() => texts('td[data-orvu-id="note.author"]')).toEqual(['Ann\nAl\n', '', '']);
});

test.each([
  ['a text, trimmed', 'author', ' Al {Enter}', 'author: Al\n'],
  ['a number', 'pages', '12.5{Enter}', 'pages: 12.5\n'],
  ['a number with a comma', 'pages', '2,75{Enter}', 'pages: 2.75\n'],
  ['a number with thousands', 'pages', '1.234,50{Enter}', 'pages: 1234.5\n'],
  ['a new number over one', 'pages', '1.234{Control>}a{/Control},5{Enter}', 'pages: 0.5\n'],
  ['a number with millions', 'pages', '1,234,567.8{Enter}', 'pages: 1234567.8\n'],
  ['a number below zero, as banks print it', 'pages', '−149,50{Enter}', 'pages: -149.5\n'],
  ['a number in Persian digits', 'pages', '۲٫۷۵{Enter}', 'pages: 2.75\n'],
  ['nothing for half a number', 'pages', '1e{Enter}', 'pages: 120\n'],
  ['nothing after Escape', 'author', 'Al{Escape}', 'author: Ann\n'],
])('a cell writes %s', async (_, column, keys, line) => {
  await openBase();
  await typeInto(`${column} · Books/Ash.md`, keys);
  expect(host.files.read('Books/Ash.md')).toContain(line);
});

test('an empty cell takes what the others of its column hold', async () => {
  for (const [name, text] of [
    ['Ash', 'lent: true\npages: 120'],
    ['Birch', ''],
    ['Cedar', 'pages: "80"'],
  ])
    host.files.write(`Books/${name}.md`, `---\n${text}\n---\n`);
  await openBase(source.replace('note.author', 'note.lent'));
  await typeInto('pages · Books/Birch.md', '300{Enter}');
  await typeInto('pages · Books/Cedar.md', '007{Enter}');
  await field('lent · Books/Birch.md').click();
  expect(host.files.read('Books/Birch.md')).toContain('pages: 300\nlent: true\n');
  expect(host.files.read('Books/Cedar.md')).toContain('pages: "007"\n');
});

test('rows stay where they are while boxes are ticked, and leave together', async () => {
  for (const name of ['Ash', 'Birch', 'Cedar']) host.files.write(`Books/${name}.md`, '---\nread: false\n---\n');
  await openBase(
    source.replace('file.inFolder("Books")', 'file.inFolder("Books") && note.read == false').replace('author', 'read'),
  );
  const boxes = () => [...document.querySelectorAll<HTMLInputElement>('td [type="checkbox"]')];
  const second = boxes()[1];
  boxes()[0]?.click();
  await new Promise(requestAnimationFrame);
  expect(titles()).toEqual(['Ash', 'Birch', 'Cedar']);
  expect([boxes()[0]?.checked, boxes()[1] === second]).toEqual([true, true]);
  second?.click();
  await expect.poll(titles).toEqual(['Cedar']);
  expect(host.files.read('Books/Birch.md')).toContain('read: true');
});

test('a refused cell keeps what was typed, and says why', async () => {
  await openBase();
  host.fail('propSet', 'the disk is full');
  await typeInto('author · Books/Ash.md', 'Al{Enter}');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Books/Ash.md was not changedthe disk is full');
  await expect.element(field('author · Books/Ash.md')).toHaveValue('Al');
  await field('author · Books/Ash.md').click();
  await userEvent.keyboard('{Enter}');
  expect(host.files.read('Books/Ash.md')).toContain('author: Al\n');
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

test('a cell that another device changes meanwhile takes what was typed only with Enter, once that is told', async () => {
  await openBase();
  const cell = 'author · Books/Ash.md';
  const typeWhile = async (text: string, theirs: string) => {
    await typeInto(cell, text);
    host.files.write('Books/Ash.md', `---\nauthor: ${theirs}\n---\n`);
  };
  await typeWhile('Al', 'Eve');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('Others have changed author to “Eve”.')).toBeVisible();
  expect(host.files.read('Books/Ash.md')).toContain('author: Eve\n');
  await expect.element(field(cell)).toHaveValue('Al');
  await field(cell).click();
  await userEvent.keyboard('{Enter}');
  expect(host.files.read('Books/Ash.md')).toContain('author: Al\n');

  await typeWhile('Bea', 'Fay');
  await field('author · Books/Birch.md').click();
  await button('Discard').click();
  await expect.element(field(cell)).toHaveValue('Fay');

  await typeWhile('Cleo', '[Gil, Hal]');
  await expect.element(page.getByText('“Cleo” was not written')).toBeVisible();
  expect(host.files.read('Books/Ash.md')).toContain('author: [Gil, Hal]\n');
});

test('a cell that is being typed in is written when another screen opens', async () => {
  await openBase();
  await typeInto('author · Books/Ash.md', 'Al');
  await openText('Books/Birch.md');
  await expect.poll(() => host.files.read('Books/Ash.md')).toContain('author: Al\n');

  await openBase();
  host.fail('propSet', 'the disk is full', 2);
  await typeInto('author · Books/Ash.md', 'Alma');
  await openText('Books/Birch.md');
  await expect.element(page.getByText('“Alma” was not written')).toBeVisible();
});

test('the head of a column sorts, moves, renames and hides it; the comment stays', async () => {
  await openBase();
  const choose = async (column: string, entry: string) => {
    await page.getByTitle(column, { exact: true }).click({ button: 'right' });
    await menuItem(entry).click();
  };
  await choose('note.pages', 'Sort descending');
  await expect.poll(titles).toEqual(['Birch', 'Ash', 'Cedar']);
  await choose('note.author', 'Move right');
  await choose('note.shelf', 'Hide column');
  await choose('note.pages', 'Rename');
  await expect.element(field('Display name for pages')).toHaveFocus();
  await userEvent.keyboard('Length{Enter}');
  await expect.poll(() => texts('thead th').slice(1)).toEqual(['Length', 'author']);
  expect(saved()).toMatch(/^# mine\n/);
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByTitle('note.pages', { exact: true })).toHaveFocus();
});

test('filters are written on Apply only, and "New" makes a note that meets them', async () => {
  await openBase();
  await button('Filter').click();
  const section = page.getByRole('region', { name: 'This view · Shelf' });
  await section.getByRole('button', { name: 'Add filter', exact: true }).click();
  await section.getByLabelText('Property').selectOptions('note.author');
  await section.getByLabelText('Operator').selectOptions('eq');
  await section.getByLabelText('Value').fill('Bo');
  expect(saved()).toBe(source);
  await button('Apply').click();
  await expect.poll(titles).toEqual(['Birch']);

  host.fail('propSet', 'no room');
  await button('New').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('No note was created');
  expect(host.files.exists('Books/Untitled.md')).toBe(false);
  await button('New').click();
  expect(host.files.read('Books/Untitled.md')).toContain('author: Bo');
});

test('a new note keeps the tags of its template beside those that the view asks for', async () => {
  host.files.write('templates/Book.md', '---\ntags: [paper]\n---\n');
  setExplorerLayout({ ...explorerLayout.peek(), folderTemplate: { Books: 'Book' } });
  await openBase('filters: file.inFolder("Books") && file.hasTag("mine")\nviews: [{ type: table }]\n');
  await button('New').click();
  expect(host.files.read('Books/Untitled.md')).toContain('tags: [paper, mine]\n');
});

test('a property that nobody declared has the field and the questions of what notes hold in it', async () => {
  for (const [name, day] of [
    ['Ash', 9],
    ['Birch', 10],
    ['Cedar', 11],
  ])
    host.files.write(
      `Books/${name}.md`,
      `---\nfinished: 2026-12-${`${day}`.padStart(2, '0')}\nlent: ${day === 9}\n---\n`,
    );
  await openBase();
  await button('Filter').click();
  const section = page.getByRole('region', { name: 'This view · Shelf' });
  await section.getByRole('button', { name: 'Add filter', exact: true }).click();
  await section.getByLabelText('Property').selectOptions('note.lent');
  await expect.element(section.getByLabelText('Operator')).toHaveValue('checked');
  await section.getByLabelText('Property').selectOptions('note.finished');
  await section.getByLabelText('Operator').selectOptions('gt');
  await section.getByLabelText('Value').fill('2026-12-09');
  await expect.element(section.getByLabelText('Value')).toHaveAttribute('type', 'date');
  await button('Apply').click();
  await expect.poll(titles).toEqual(['Birch', 'Cedar']);
});

test('a new note that the view can not show yet is told of', async () => {
  await openBase(source.replace('file.inFolder("Books")', 'note.pages > 100'));
  await button('New').click();
  await expect.element(page.getByText("“Shelf” doesn't show this note yet")).toBeVisible();
});

test('edited filters wait for "Apply" when a tap beside them closes their editor', async () => {
  await openBase();
  await button('Filter').click();
  const section = page.getByRole('region', { name: 'This view · Shelf' });
  await section.getByRole('button', { name: 'Add filter', exact: true }).click();
  await section.getByLabelText('Property').selectOptions('note.author');
  await section.getByLabelText('Value').fill('Bo ');
  document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  await expect.element(section).not.toBeInTheDocument();
  await syncBase((text) => text.replace('"Books"', '"Books/"'));
  await button('Filter').click();
  await expect.element(page.getByRole('region', { name: 'All views' }).getByLabelText('Value')).toHaveValue('Books/');
  await button('Apply').click();
  await expect.poll(titles).toEqual(['Birch']);
  await button('Filter').click();
  await section.getByLabelText('Value').fill('Cy');
  await button('Cancel').click();
  await button('Filter').click();
  await expect.element(section.getByLabelText('Value')).toHaveValue('Bo');
});

test('a new formula is shown at once, and its column follows a new name', async () => {
  await openBase();
  await button('Properties').click();
  await button('Add formula').click();
  await userEvent.keyboard('note.pages / 2{Enter}');
  await expect.poll(() => texts('td[data-orvu-id="formula.formula 1"]')).toEqual(['60', '150', '40']);
  await typeInto('Formula name', 'half{Enter}');
  await expect.poll(() => texts('td[data-orvu-id="formula.half"]')).toEqual(['60', '150', '40']);
  expect(saved()).not.toContain('formula 1');
  const before = saved();
  await button('Remove formula half').click();
  expect(saved()).not.toContain('half');
  await button('Undo').click();
  await expect.poll(saved).toBe(before);
});

test('a renamed formula takes along whatever names it, in all views', async () => {
  const text = `formulas:
  formula 1: note.pages / 2
properties:
  formula.formula 1:
    displayName: Half
views:
  - type: table
    name: One
    order: [file.name]
  - type: table
    name: Two
    filters: formula["formula 1"] > 30
    order: [file.name, formula.formula 1]
    sort:
      - property: formula.formula 1
        direction: DESC
    summaries:
      formula.formula 1: Sum
`;
  await openBase(text);
  await button('Properties').click();
  await typeInto('Formula name', 'half{Enter}');
  await expect.poll(saved).toContain('half: note.pages / 2');
  await userEvent.keyboard('{Escape}');
  await selectView('Two');
  await expect.poll(() => texts('td[data-orvu-id="formula.half"]')).toEqual(['150', '60', '40']);
  expect(texts('thead th')).toEqual(['Name', 'Half']);
  expect(texts('tfoot td')).toEqual(['', '250']);
  expect(saved()).not.toContain('formula 1');
});

test('a view of properties that nobody declared is built without a line of text', async () => {
  await openBase(newBaseText);
  expect(titles()).toEqual([]);
  await button('Properties').click();
  await field('author').click();
  // Its name does it, too.
  await page.getByTitle('note.pages').click();
  await userEvent.keyboard('{Escape}');
  await button('Filter').click();
  const section = page.getByRole('region', { name: 'This view · All notes' });
  await section.getByRole('button', { name: 'Add filter', exact: true }).click();
  await section.getByLabelText('Property').selectOptions('note.pages');
  await section.getByLabelText('Operator').selectOptions('gt');
  await section.getByLabelText('Value').fill('100');
  await button('Apply').click();
  await button('Sort').click();
  await button('Add sort').click();
  await field('Sort 1 by').selectOptions('note.pages');
  await button('Direction of sort 1').click();
  await field('Group by').selectOptions('note.shelf');
  await userEvent.keyboard('{Escape}');
  await expect
    .poll(() => texts('tbody tr'))
    .toEqual(['low1', expect.stringMatching(/^Birch/), 'top1', expect.any(String)]);
  expect(texts('thead th')).toEqual(['Name', 'Changed', 'author', 'pages']);
});

test('a view of what is due today follows the day', async () => {
  host.files.write('Books/Ash.md', '---\ndue: 2031-05-01\n---\n');
  host.files.write('Books/Birch.md', '---\ndue: 2031-05-02\n---\n');
  onTestFinished(() => void vi.useRealTimers());
  const wakeOn = (day: number) => {
    vi.setSystemTime(new Date(2031, 4, day, 8));
    dispatchEvent(new Event('focus'));
  };
  wakeOn(1);
  await openBase(source.replace('file.inFolder("Books")', 'note.due == today()'));
  await expect.poll(titles).toEqual(['Ash']);
  wakeOn(2);
  await expect.poll(titles).toEqual(['Birch']);
});

test('the search narrows what is shown and exported', async () => {
  await openBase();
  await button('Search').click();
  await userEvent.keyboard(' cY');
  await expect.poll(titles).toEqual(['Cedar']);
  await button('1 of 3 results').click();
  await button('Export CSV').click();
  await expect.element(page.getByText('Exported 1 row to Shelf.csv')).toBeVisible();
  const exported = host.calls.find(({ method }) => method === 'host.saveFile');
  expect(exported?.args[2]).toMatch(/\r\nCedar,Cy,80,"top, low"\r\n$/);
});

test('views are duplicated, moved and deleted, and the selected one is remembered', async () => {
  await openBase();
  const selected = () => texts('.orvu-base-view-name')[0];
  await openViews();
  await button('Settings for Shelf').click();
  await button('Duplicate view').click();
  await expect.poll(selected).toBe('Shelf copy');
  expect(titles()).toEqual(['Ash', 'Birch', 'Cedar']);

  await openViews();
  await button('Move Shelf copy').click();
  await menuItem('Move down').click();
  await expect.poll(() => texts('[role="option"]')).toEqual(['Shelf', 'Piles', 'Shelf copy']);
  await button('Settings for Shelf').click();
  await button('Delete view').click();
  await page
    .elementLocator(await expectElement('.orvu-modal'))
    .getByRole('button', { name: 'Delete view' })
    .click();
  await expect.poll(saved).not.toMatch(/name: Shelf\n/);

  await openText('Books/Ash.md');
  await openBase(saved());
  await expect.poll(selected).toBe('Shelf copy');
});

test('a view that Enter gives a new name takes it without a complaint', async () => {
  await openBase();
  await openViews();
  await button('Settings for Shelf').click();
  await typeInto('Name', 'Board{Enter}');
  await expect.poll(saved).toContain('name: Board\n');
  await expect.element(field('Name')).toHaveValue('Board');
  await field('Layout').selectOptions('list');
  await expect.poll(saved).toContain('type: list\n    name: Board\n');
  expect(document.body.textContent).not.toContain('was not changed');
});

test('another base opens at its own first view', async () => {
  await openBase();
  await selectView('Piles');
  await openBase(source.replace('name: Shelf', 'name: Other'), 'Lists/Other.base');
  await expect.poll(() => texts('.orvu-base-view-name')).toEqual(['Other']);
});

async function expectElement(selector: string): Promise<Element> {
  await expect.poll(() => document.querySelector(selector)).not.toBeNull();
  return document.querySelector(selector) ?? document.body;
}

test('moving a card writes its property, unless that holds a list', async () => {
  await openBase();
  await selectView('Piles');
  const moveToTop = async (note: string) => {
    await page.getByTitle(note).first().click({ button: 'right' });
    await menuItem('Move to').click();
    await menuItem('top').click();
  };
  await moveToTop('Books/Cedar.md');
  expect(host.files.read('Books/Cedar.md')).toContain('shelf: [top, low]');
  await moveToTop('Books/Birch.md');
  expect(host.files.read('Books/Birch.md')).toContain('shelf: top');
});

test('a card that is moved between ticked and unticked is there at once', async () => {
  for (const name of ['Ash', 'Birch']) host.files.write(`Books/${name}.md`, `---\nread: ${name === 'Ash'}\n---\n`);
  await openBase(source.replaceAll('note.shelf', 'note.read'));
  await selectView('Piles');
  await page.getByTitle('Books/Ash.md').first().click({ button: 'right' });
  await menuItem('Move to').click();
  await menuItem('false').click();
  await new Promise(requestAnimationFrame);
  expect(texts('[aria-label="false"] .orvu-base-card')).toEqual(['Ash', 'Birch']);
});

test.each([
  ['broken YAML', 'views: [\n', 'base_syntax'],
  ['an expression that cannot be read', 'filters: "a =="\nviews:\n  - type: table\n', 'did not parse'],
  ['an unknown layout', 'views:\n  - type: orrery\n', 'Unknown view type: orrery'],
])('%s is told, and the file stays', async (_, text, told) => {
  await openBase(text);
  await expect.element(page.getByText(told)).toBeVisible();
  expect(saved()).toBe(text);
});

test('a fence is rewritten by its view, whose popover stays open; one in a quote is not', async () => {
  const fence = `\`\`\`base\n${source}\`\`\`\n`;
  host.files.write('Fence.md', `Above\n\n${fence}\nBelow`);
  await openText('Fence.md');
  await button('Sort').click();
  await button('Direction of sort 1').click();
  await expect.poll(titles).toEqual(['Cedar', 'Birch', 'Ash']);
  await button('Remove sort 1').click();
  await expect.element(page.getByText('No sort.')).toBeVisible();
  await expect.poll(() => host.files.read('Fence.md')).not.toContain('property: file.name');
  expect(host.files.read('Fence.md')).toMatch(/^Above\n\n```base\n# mine\n.*ASC\n```\n\nBelow$/s);

  orvuContent.setEditable(false);
  await expect.element(button('Sort')).toBeDisabled();

  host.files.write('Quote.md', `Above\n\n${fence.trimEnd().replace(/^/gm, '> ')}\n`);
  await openText('Quote.md');
  await button('Sort').click();
  await button('Remove sort 1').click();
  await expect.element(page.getByRole('alert').first()).toHaveTextContent('inside a list or a quote');
  await userEvent.keyboard('{Escape}');
});

test('a base that was scrolled out of a note comes back with what has changed meanwhile', async () => {
  host.files.write(path, source);
  host.files.write('Shelves.md', `All shelves\n\n![[${path}]]\n${'\nwords\n'.repeat(900)}`);
  await openText('Shelves.md');
  await expect.poll(titles).toEqual(['Ash', 'Birch', 'Cedar']);
  const scroller = await expectElement('.orvu-note-scroll');
  scroller.scrollTop = scroller.scrollHeight;
  await expect.poll(titles).toEqual([]);
  const before = vaultRevision.peek();
  host.files.write('Books/Dale.md', '');
  await expect.poll(() => vaultRevision.peek()).toBeGreaterThan(before);
  scroller.scrollTop = 0;
  await expect.poll(titles).toEqual(['Ash', 'Birch', 'Cedar', 'Dale']);
});

test('a table fence shows the rows of its query, and a row opens its note', async () => {
  host.answer('query', () => ({ columns: ['Name'], rows: [{ path: 'Books/Ash.md', cells: ['Ash'] }], total: 3 }));
  host.files.write('Query.md', 'Above\n\n```table\nanything\n```\n');
  await openText('Query.md');
  await expect.element(page.getByText('1 of 3 results')).toBeVisible();
  const navigation = host.events.next('navigate');
  await page.getByRole('cell', { name: 'Ash' }).click();
  expect(await navigation).toMatchObject({ target: 'Books/Ash.md' });
});

test.each(['table', 'cards', 'list', 'gallery'])('a long %s draws only the rows in sight', async (type) => {
  for (let number = 100; number < 500; number++) host.files.write(`Books/Z${number}.md`, '');
  await openBase(source.replace('type: table', `type: ${type}`));
  const body = await expectElement('.orvu-base-body');
  const lastIsDrawn = () => {
    body.scrollTop = body.scrollHeight;
    return body.querySelector('[title="Books/Z499.md"]') !== null;
  };
  await expect.poll(lastIsDrawn).toBe(true);
  expect(body.querySelectorAll('[title^="Books/"]').length).toBeLessThan(150);
});

const recipes = `filters:
  and:
    - file.inFolder("Books")
views:
  - type: table
    name: One
    filters: note.pages > 100
  - type: table
    name: Two
    filters: note.pages > 1
  - type: table
    name: Three
`;

/** What a sync brings, until the page has heard of it. */
async function syncBase(change: (text: string) => string): Promise<void> {
  const before = vaultRevision.peek();
  host.files.write(path, change(saved()));
  await expect.poll(() => vaultRevision.peek()).toBeGreaterThan(before);
  await new Promise(requestAnimationFrame);
}
const withNewView = (text: string) => text.replace('views:\n', 'views:\n  - type: table\n    name: New\n');
const three = '  - type: table\n    name: Three\n';
const withThreeFirst = (text: string) => text.replace(three, '').replace('views:\n', `views:\n${three}`);
const withoutOne = (text: string) => text.replace(/ {2}- type: table\n {4}name: One\n.*\n/, '');

test.each([
  [
    'the name of a view',
    async () => {
      await openViews();
      await button('Settings for Three').click();
      return async () => typeInto('Name', 'Drei{Enter}');
    },
    (text: string) => text.replace('name: Three', 'name: Drei'),
  ],
  [
    'a filter',
    async () => {
      await selectView('Two');
      await button('Filter').click();
      const section = page.getByRole('region', { name: 'This view · Two' });
      await section.getByLabelText('Value').fill('2');
      return async () => button('Apply').click();
    },
    (text: string) => text.replace('filters: note.pages > 1\n', 'filters:\n      and:\n        - note.pages > 2\n'),
  ],
  [
    'a sort key',
    async () => {
      await selectView('Two');
      await button('Sort').click();
      return async () => button('Add sort').click();
    },
    (text: string) =>
      text.replace(
        'note.pages > 1\n',
        'note.pages > 1\n    sort:\n      - property: note.tags\n        direction: ASC\n',
      ),
  ],
  [
    'a limit',
    async () => {
      await selectView('Two');
      await button('2 results').or(button('3 results')).click();
      return async () => typeInto('Limit', '7{Enter}');
    },
    (text: string) => text.replace('note.pages > 1\n', 'note.pages > 1\n    limit: 7\n'),
  ],
  [
    'a column',
    async () => {
      await selectView('Two');
      await button('Properties').click();
      return async () => field('pages').click();
    },
    (text: string) =>
      text.replace(
        'note.pages > 1\n',
        'note.pages > 1\n    order:\n      - file.name\n      - note.author\n      - note.shelf\n',
      ),
  ],
  [
    'a removal',
    async () => {
      await openViews();
      await button('Settings for Three').click();
      return async () => button('Delete view').click();
    },
    (text: string) => text.replace(/ {2}- type: table\n {4}name: Three\n/, ''),
  ],
] as const)('%s reaches its own view while another device adds, moves and removes views', async (_, begin, edited) => {
  patchPreferences({ basesConfirmDeleteView: false });
  onTestFinished(() => patchPreferences({ basesConfirmDeleteView: true }));
  await openBase(recipes);
  const finish = await begin();
  await syncBase(withNewView);
  await syncBase(withThreeFirst);
  await syncBase(withoutOne);
  await finish();
  await expect.poll(saved).toBe(edited(withoutOne(withThreeFirst(withNewView(recipes)))));
  await userEvent.keyboard('{Escape}');
});

test('a confirmed removal is refused when other views have come meanwhile', async () => {
  await openBase(recipes);
  await openViews();
  await button('Settings for Three').click();
  await button('Delete view').click();
  const dialog = page.elementLocator(await expectElement('.orvu-modal'));
  await syncBase(withNewView);
  await dialog.getByRole('button', { name: 'Delete view' }).click();
  await expect.element(page.getByText(`${path} was not changed`, { exact: true })).toBeVisible();
  expect(saved()).toBe(withNewView(recipes));
});

test('filters that changed elsewhere stay, unless they were edited here too: that is asked', async () => {
  await openBase(recipes);
  await button('Filter').click();
  const value = (section: string) => page.getByRole('region', { name: section }).getByLabelText('Value');
  await value('This view · One').fill('50');
  await syncBase((text) => text.replace('inFolder("Books")', 'inFolder("Books/")'));
  await button('Apply').click();
  await expect.poll(saved).toContain('note.pages > 50');
  expect(saved()).toContain('inFolder("Books/")');

  await button('Filter').click();
  await value('This view · One').fill('60');
  await syncBase((text) => text.replace('pages > 50', 'pages > 70'));
  await button('Apply').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('changed elsewhere');
  expect(saved()).toContain('note.pages > 70');
  await button('Apply').click();
  await expect.poll(saved).toContain('note.pages > 60');
});

test('a view that is removed elsewhere takes its editor with it, and this is said', async () => {
  await openBase(recipes);
  await button('Filter').click();
  await syncBase(withoutOne);
  await expect.element(page.getByRole('alert')).toHaveTextContent('“One” is no longer in this base');
  await expect.element(button('Apply')).not.toBeInTheDocument();
});
