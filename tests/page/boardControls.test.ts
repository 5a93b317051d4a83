/*
 * Operates a board through its menus, keys, format panel, palette, prompts and dialogs in a
 * browser page, then checks what reached the document, the undo history, the session's signals or
 * the host's files. Most tests begin with one sample board whose cards, edge and stroke are
 * addressed by fixed ids and by their index in the node list. The selection is made first, then
 * the board's root gets the focus so that typed keys reach the board, and only then is the
 * inspector opened if a test needs it. Opening a second board is also how tests leave the first.
 * Results that arrive later than the input are polled, while a direct expectation requires the
 * effect to be there at once.
 */
import { beforeAll, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { canvasCamera } from '../../src/canvas/boardCameras';
import { canvasSettings } from '../../src/canvas/boardSettings';
import { selectItems } from '../../src/canvas/commands/editBoard';
import { startPresentation } from '../../src/canvas/commands/presentation';
import { boardMenu, openBoardMenu } from '../../src/canvas/menus/boardMenus';
import { cardMenu } from '../../src/canvas/menus/cardMenu';
import { edgeMenu } from '../../src/canvas/menus/edgeMenu';
import { inkMenu } from '../../src/canvas/menus/inkMenu';
import type { BoardSession } from '../../src/canvas/session';
import { isMenuItem } from '../../src/shared/menu/menuEntries';
import type { MenuEntry } from '../../src/shared/menu/menuState';
import { orvuContent } from '../../src/shell/orvuContent';
import { answerFilePick } from '../../src/state/fileChooser';
import { board, edge, stroke } from '../support/boardRecords';
import { card, openBoard, shown, touch } from '../support/testBoard';
import { startPage } from '../support/testPage';

beforeAll(startPage);

/**
 * Derived from the command's own parameter, so the selections in these tests cannot drift from
 * what `selectItems` accepts.
 */
type Picked = Parameters<typeof selectItems>[1];

/**
 * Exact names matter for the one-letter fields: a loose match for "H" would also find "Highlighter
 * opacity", and one for "W" would find "Web address".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByLabelText(name, { exact: true });
/**
 * Entries that are not menu items are dropped first, so the expected lists hold only what can be
 * chosen, in menu order.
 */
const labels = (entries: readonly MenuEntry[]) => entries.filter(isMenuItem).map(({ label }) => label);
const docOf = (session: BoardSession) => session.store.doc.value;
/**
 * Gives an empty list when nothing matches, which is how absence is checked. `textContent` joins
 * child elements without spaces, so a cheatsheet row reads "Zoom to fitShift+1".
 */
const texts = (selector: string) => [...document.querySelectorAll(selector)].map(({ textContent }) => textContent);

/** "a", a red text card, points at the text card "b". */
async function openSample(picked: Picked = {}, editable = true) {
  // The order is relied on below: index 0 is "a", 1 is "b", 2 is the file card and 3 is the group.
  // The ratio of "a", the subpath and portal of "file" and the missing colour of "b" are each the
  // starting point of a test, so changing one here changes what that test proves.
  const nodes = [
    card('a', 0, 0, { color: '1', ratio: 2 }),
    card('b', 0, 200),
    card('file', 0, 400, { type: 'file', file: 'other.canvas', subpath: '#x', portal: true }),
    card('group', 300, 0, { type: 'group', label: 'Beds' }),
  ];
  // The opacity of 0.4 lies one slider step from the default, which the opacity test needs.
  const ink = [stroke('ink', { tool: 'highlighter', opacity: 0.4, x: 300, y: 300 })];
  // `board` supplies the edge and the ink, and the nodes are then laid over its own list. The
  // tests address the edge as "ab", and its `fromSide` shows whether a flip carries the side
  // along.
  const session = await openBoard({ ...board([], [edge('a', 'b', { fromSide: 'bottom' })], ink), nodes }, { editable });
  await shown('[data-canvas-node="b"]');
  selectItems(session, picked);
  // Without the focus on the root, the shortcuts typed by the tests would not go to the board.
  session.root?.focus();
  return session;
}

/**
 * Selects before it opens the inspector, so the panel is first drawn for the picked items; it
 * returns once the panel is in the page.
 */
async function openFormat(picked: Picked) {
  const session = await openSample(picked);
  await button('Inspector').click();
  await shown('.orvu-canvas-format');
  return session;
}

/**
 * Filling alone leaves the text as a draft in the field, and Enter commits it. Tests about unsaved
 * drafts call `fill` directly instead.
 */
async function enter(name: string, text: string) {
  await field(name).fill(text);
  await userEvent.keyboard('{Enter}');
}

test('a menu acts on the pressed card alone, unless that is part of the selection', async () => {
  const session = await openSample({ nodes: ['a', 'file'] });
  const open = async (id: string) =>
    openBoardMenu(session, await shown(`[data-canvas-node="${id}"]`), { x: 20, y: 20 }, { x: 0, y: 0 });
  // "a" belongs to the selection, so both cards stay selected and the menu is the one for the
  // pair, which has no "Shape" because the file card is among them.
  await open('a');
  expect(session.store.selection.value.nodes.size).toBe(2);
  expect(labels(cardMenu(session))).not.toContain('Shape');
  // "b" is outside the selection, so the menu now works on "b" alone: only index 1 gets the pill,
  // and "a" keeps its shape although it was selected before.
  await open('b');
  await page.getByText('Shape', { exact: true }).click();
  await page.getByText('Pill').click();
  expect(docOf(session).nodes.map((node) => node.styleAttributes?.shape)).toEqual([
    undefined,
    'pill',
    undefined,
    undefined,
  ]);
  expect(session.store.undo()).toBe('Shape');
});

test('a board that is only read offers nothing that changes it', async () => {
  // One item of each kind is selected, so an empty or short menu comes from the reading mode and
  // not from an empty selection.
  const session = await openSample({ nodes: ['file'], edges: ['ab'], strokes: ['ink'] }, false);
  expect([cardMenu, edgeMenu, inkMenu, boardMenu].map((menu) => labels(menu(session, { x: 0, y: 0 })))).toEqual([
    ['Open', 'Copy link to card', 'Ask agent…'],
    ['Go to source', 'Go to target'],
    [],
    ['Select all', 'Zoom to fit', 'Start presentation', 'Export'],
  ]);
  // Delete and ArrowLeft would leave an undo step if they did anything. The "h" still picks the
  // hand, which changes no content, and the "p" after it must not replace that tool.
  await userEvent.keyboard('{Delete}{ArrowLeft}hp');
  expect([session.store.canUndo.value, session.tool.value]).toEqual([false, 'hand']);
  expect(texts('[role="toolbar"], .orvu-canvas-group-toggle')).toEqual([]);
});

test("the menu's flip leaves the arrowhead at its card, and the panel's moves it", async () => {
  const session = await openFormat({ edges: ['ab'] });
  // Both flips swap the two cards and move the "bottom" side along with "a". An edge without
  // stored ends has its arrowhead at the `to` end, so this bare swap makes the arrow point at "a"
  // instead of "b".
  const flipped = { id: 'ab', fromNode: 'b', toNode: 'a', toSide: 'bottom' };
  await button('Flip direction').click();
  expect(docOf(session).edges).toEqual([flipped]);
  // Puts the original edge back, so that the second flip starts from the same state as the first.
  session.store.undo();
  // A missing item would run nothing, and the next expectation would then fail on the unflipped
  // edge. The menu's flip also stores the ends the other way round, so the arrowhead stays at "b".
  edgeMenu(session)
    .filter(isMenuItem)
    .find(({ label }) => label === 'Flip direction')
    ?.run?.();
  expect(docOf(session).edges).toEqual([{ ...flipped, fromEnd: 'arrow', toEnd: 'none' }]);
});

test('Escape closes the cheatsheet, then leaves the tool, then the selection', async () => {
  const session = await openSample({ nodes: ['a'] });
  const state = () => [session.cheatsheet.value, session.tool.value, session.store.selection.value.nodes.size];
  // Builds up three layers for Escape to take away: the selection of "a", the hand tool and the
  // open cheatsheet.
  await userEvent.keyboard('h{Shift>}?{/Shift}');
  await shown('.orvu-canvas-cheatsheet');
  expect(texts('.orvu-canvas-cheatsheet-row')).toEqual(
    expect.arrayContaining(['Next slide→PgDnSpace', 'Nudge↑↓←→', 'Send to back{', 'Zoom to fitShift+1']),
  );
  // Each row is the state after one more Escape. A single press must remove one layer only, so the
  // hand and the selection outlive the first, and the selection outlives the second.
  for (const expected of [
    [false, 'hand', 1],
    [false, 'select', 1],
    [false, 'select', 0],
  ]) {
    await userEvent.keyboard('{Escape}');
    expect(state()).toEqual(expected);
  }
});

test('arrows and Space turn slides in a presentation, and nudge and pan after it', async () => {
  const session = await openFormat({});
  await button('Start presentation').click();
  // Right goes from "a" to "b", Left drops "b" again, and Space visits it once more, which gives
  // ["a", "b"]. Space is kept down on purpose: the slide show must use it up, so `held.space`
  // stays false.
  await userEvent.keyboard('{ArrowRight}{ArrowLeft}{Space>}');
  expect([session.presentation.value?.visited, session.held.space]).toEqual([['a', 'b'], false]);
  await userEvent.keyboard('{/Space}{Escape}');
  await expect.poll(() => session.presentation.value).toBeNull();
  selectItems(session, { nodes: ['b'] });
  // The same keys now belong to the board: the plain and the shifted nudge together move "b" from
  // x 0 to 21, and Space counts as held.
  await userEvent.keyboard('{ArrowRight}{Shift>}{ArrowRight}{/Shift}{Space>}');
  expect([docOf(session).nodes[1]?.x, session.held.space]).toEqual([21, true]);
  // Releases the key, as a Space left down would reach into the next test.
  await userEvent.keyboard('{/Space}');
});

test('a presentation is stepped and ended without a keyboard', async () => {
  const session = await openFormat({});
  await button('Start presentation').click();
  await button('Next slide').click();
  expect(session.presentation.value?.visited).toEqual(['a', 'b']);
  await button('Previous slide').click();
  // Going back removes the slide from `visited` instead of adding the earlier one again.
  expect(session.presentation.value?.visited).toEqual(['a']);
  await button('End presentation').click();
  expect(session.presentation.value).toBeNull();
  // The session ends the presentation at once, but the browser leaves full screen asynchronously,
  // hence the poll.
  await expect.poll(() => document.fullscreenElement).toBeNull();
});

test('leaving a board ends its presentation, and the view from before is the remembered one', async () => {
  const session = await openSample();
  // A view that no default would give, so the last check can tell it from both the presentation's
  // view and a fresh board's.
  session.camera.set({ x: 7, y: 9, zoom: 2 });
  startPresentation(session);
  // Opening another board is what leaves the first one. Its session object is still readable
  // afterwards.
  await openSample();
  expect([session.presentation.value, canvasCamera(session.path)]).toEqual([null, { x: 7, y: 9, zoom: 2 }]);
});

test('a label that is being typed is saved when the board is left', async () => {
  const session = await openSample();
  session.labelEdit.value = { kind: 'group', id: 'group' };
  // No Enter follows, so the text exists only in the input when the board is left. The file is
  // read without a poll: saving must be complete by the time the next board is open.
  await field('Group name').fill('Herbs');
  await openSample();
  expect(host.files.read(session.path)).toContain('Herbs');
});

test.each([
  ['the page goes away', () => dispatchEvent(new Event('pagehide'))],
  ['reading begins', () => orvuContent.setEditable(false)],
])('a field of the format panel is saved when %s', async (_, leave) => {
  // The host's file is what counts here, so only the path is kept. The group's label is again left
  // uncommitted until `leave` runs.
  const { path } = await openFormat({ nodes: ['group'] });
  await field('Group label').fill('Herbs');
  leave();
  await expect.poll(() => host.files.read(path)).toContain('Herbs');
});

// The headings are joined into one string, which checks their order too. With several items the
// panel offers Arrange in place of Position, and an edge in the selection takes Border, Shape and
// Text away.
test.each<[Picked, string]>([
  [{}, 'Canvas'],
  [{ nodes: ['a'] }, 'Colour Border Shape Text Layer Position Agent'],
  [{ nodes: ['group'] }, 'Colour Border Group Layer Position Agent'],
  [{ nodes: ['a', 'b'], edges: ['ab'] }, 'Colour Layer Arrange Agent'],
  [{ edges: ['ab'] }, 'Colour Line Arrows Label Ends Agent'],
  [{ strokes: ['ink'] }, 'Colour Ink Agent'],
])('the format panel of %o has %s', async (picked, sections) => {
  await openFormat(picked);
  expect(texts('.orvu-panel-label').join(' ')).toBe(sections);
});

test('the panel touches only what differs, and records nothing where nothing does', async () => {
  const session = await openFormat({ nodes: ['a', 'b'] });
  const [red] = docOf(session).nodes;
  // "a" is red and "b" has no colour, so the two disagree and no swatch is shown as pressed.
  expect(texts('.orvu-swatch[aria-pressed="true"]')).toEqual([]);
  // The second click of the pair finds both cards red already and must record nothing, which is
  // why the history holds one "Colour" and then null.
  await button('Red').dblClick();
  // Compared by identity: "a" was red before, so it must stay the very same object and not become
  // an equal copy.
  expect(docOf(session).nodes[0]).toBe(red);
  expect(docOf(session).nodes[1]?.color).toBe('1');
  expect([session.store.undo(), session.store.undo()]).toEqual(['Colour', null]);
});

test('a size keeps the smallest side and the ratio; what is no number changes nothing', async () => {
  const session = await openFormat({ nodes: ['a'] });
  // The ratio of 2 turns a height of 60 into a width of 120.
  await enter('H', '60');
  expect(docOf(session).nodes[0]).toMatchObject({ width: 120, height: 60 });
  // A width of 10 would give a height of 5 at this ratio. Both sides are raised to the minimum of
  // 20, so the minimum wins over the ratio.
  await enter('W', '10');
  await enter('X', 'far');
  expect(docOf(session).nodes[0]).toMatchObject({ x: 0, width: 20, height: 20 });
  // The fields return to the values in the document: the rejected "far" becomes 0 again, and the
  // typed 10 shows as the 20 that was applied.
  await expect.element(field('X')).toHaveValue('0');
  await expect.element(field('W')).toHaveValue('20');
});

test("a file card's subpath gets its #, and goes with the portal when a note takes the board's place", async () => {
  const session = await openFormat({ nodes: ['file'] });
  // The surrounding spaces are trimmed and the missing # is put in front.
  await enter('Subpath', ' Two ');
  expect(docOf(session).nodes[2]?.subpath).toBe('#Two');
  await button('Swap file…').click();
  answerFilePick('note.md');
  // The whole card is compared, so a subpath or portal left over from the board file would fail
  // here.
  await expect.poll(() => docOf(session).nodes[2]).toEqual(card('file', 0, 400, { type: 'file', file: 'note.md' }));
});

test('a label that is being typed goes to its own group when another card is pressed', async () => {
  const session = await openFormat({ nodes: ['group'] });
  await field('Group label').fill('Herbs');
  // Gives the press on "a" a fixed view instead of the one the board happened to open with.
  session.camera.set({ x: 0, y: -80, zoom: 1 });
  await userEvent.click(await shown('[data-canvas-node="a"]'));
  // The press changes which card is selected while the draft still belongs to the group. Index 3
  // must receive it, and "a" must not.
  expect(docOf(session).nodes.map(({ label }) => label)).toEqual([undefined, undefined, undefined, 'Herbs']);
});

test('the default opacity is not stored', async () => {
  const session = await openFormat({ strokes: ['ink'] });
  // One key step from 0.4 reaches the default, and the property is then removed from the stroke
  // instead of being written out.
  field('Highlighter opacity').element().focus();
  await userEvent.keyboard('{ArrowLeft}');
  expect(docOf(session).orvu?.ink?.[0]).not.toHaveProperty('opacity');
});

test('a finger sizes the sheet, and closes it by pulling it down', async () => {
  await openFormat({ nodes: ['a'] });
  const sheet = await shown('.orvu-canvas-sheet');
  // The sheet's rectangle changes while it slides in, so measuring earlier would put the finger in
  // the wrong place.
  await Promise.all(sheet.getAnimations().map(({ finished }) => finished));
  // Grabs the sheet 10 px below its top and ends 10 px below the wanted top, so the offset cancels
  // out. With a bottom at 700 and a height of 150 the finger stops at 560 and the top edge at 550.
  const pullTo = async (height: number) => {
    const { top, bottom } = sheet.getBoundingClientRect();
    await touch('touchStart', { x: 150, y: top + 10 });
    await touch('touchMove', { x: 150, y: bottom - height + 10 });
    await touch('touchEnd');
  };
  await pullTo(150);
  // A precision of -1 allows a difference of less than 5 px. The later pull to 60 is low enough to
  // remove the sheet altogether.
  await expect.poll(() => sheet.offsetHeight).toBeCloseTo(150, -1);
  await pullTo(60);
  await expect.poll(() => sheet.isConnected).toBe(false);
});

test('the ink palette sets the next stroke and the selected ones', async () => {
  const session = await openSample({ strokes: ['ink'] });
  await button('Ink size: Large').click();
  // One click writes to two places: the setting for strokes still to be drawn, and the selected
  // stroke. The undo step covers the document's part.
  expect([canvasSettings.value.inkTool.size, docOf(session).orvu?.ink?.[0]?.size]).toEqual([8, 8]);
  expect(session.store.undo()).toBe('Resize ink');
});

test('the zoom control steps and resets, and the minimap moves the camera', async () => {
  const { camera } = await openSample();
  await page.getByTitle('Reset to 100%').click();
  await button('Zoom in').tripleClick();
  // The three steps compound instead of adding up: 195% is what three factors of 1.25 give, 1.953
  // rounded.
  await expect.element(page.getByTitle('Reset to 100%')).toHaveTextContent('195%');
  await userEvent.keyboard('m');
  await userEvent.click(await shown('.orvu-canvas-minimap [data-kind="file"]'));
  const { y, height } = camera.viewport();
  // The file card spans 400 to 500, so its middle is at 450. The precision of -2 accepts a view
  // centred within 50 of that.
  expect(y + height / 2).toBeCloseTo(450, -2);
  // Toggles the minimap off again, so that it is not left open for later tests.
  await userEvent.keyboard('m');
});

test("a group's button collapses it", async () => {
  const session = await openSample();
  await button('Collapse group').click();
  await expect.element(button('Expand group')).toBeVisible();
  expect(docOf(session).nodes[3]?.collapsed).toBe(true);
});

test('the address prompt stays until it is given an address', async () => {
  const session = await openSample();
  await userEvent.keyboard('l');
  await enter('Web address', 'two words');
  await expect.element(page.getByText('That is not a web address')).toBeVisible();
  await enter('Web address', 'example.org/a');
  expect(docOf(session).nodes.at(-1)).toMatchObject({ type: 'link', url: 'https://example.org/a' });
});

test('the search counts its matches and keeps its keys from the board', async () => {
  const session = await openSample();
  await userEvent.keyboard('{Control>}f{/Control}');
  await enter('Search canvas', 'b');
  // Upper and lower case are treated alike: the matches are the card "b" and the group "Beds", and
  // Enter has stepped on to the second.
  await expect.element(page.getByText('2 of 2')).toBeVisible();
  // On the board this key would pick the hand. Here it has to extend the search to "bh" and leave
  // the tool alone.
  await userEvent.keyboard('h');
  await expect.element(page.getByText('No results')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  expect([session.search.value, session.tool.value, document.activeElement]).toEqual([null, 'select', session.root]);
});

test('a press outside closes the ask popover only while it is empty', async () => {
  const session = await openSample({ nodes: ['a'], edges: ['ab'] });
  await userEvent.keyboard('{Control>}k{/Control}');
  // The edge counts as an item beside the card.
  await expect.element(page.getByText('Ask agent about 2 items')).toBeVisible();
  // The order matters: the popover has to survive the press with text in it, so that it is still
  // there to be emptied and closed in the second round.
  for (const text of ['Sort these', '']) {
    await field('Request').fill(text);
    await button('Zoom out').click();
    expect(session.ask.value !== null).toBe(text !== '');
  }
});

test('focus mode dims all but the selection and its neighbours', async () => {
  await openSample({ nodes: ['a'] });
  await userEvent.keyboard('{Shift>}F{/Shift}');
  const cards = await Promise.all(['a', 'b', 'file'].map((id) => shown(`[data-canvas-node="${id}"]`)));
  // "b" stays bright because the edge joins it to "a", while the file card has no edge. The poll
  // waits for the styles to settle.
  await expect.poll(() => cards.map((card) => getComputedStyle(card).opacity)).toEqual(['1', '1', '0.2']);
});

test('the diagram dialog stays for a text that is no flowchart', async () => {
  const session = await openSample();
  // A position in this signal opens the dialog, and null means it is closed.
  session.mermaid.value = { x: 0, y: 0 };
  // "pie" adds nothing to the four sample cards and keeps the dialog. The flowchart adds A and B,
  // which makes six, and closes it.
  for (const [text, cards] of [
    ['pie', 4],
    ['graph LR\nA --> B', 6],
  ] as const) {
    await field('Mermaid flowchart').fill(text);
    await button('Insert').click();
    expect([docOf(session).nodes.length, session.mermaid.value === null]).toEqual([cards, cards === 6]);
  }
});

test('a change from outside is told and glows, and Undo writes the board back at once', async () => {
  const session = await openBoard({ nodes: [card('a')], edges: [] });
  // Counts as three changed items: "a" is gone, and "b" and "c" are new.
  host.files.write(session.path, JSON.stringify({ nodes: [card('b'), card('c')], edges: [] }));
  await expect.element(page.getByText('An external edit changed 3 items')).toBeVisible();
  await shown('[data-canvas-node="b"][data-review]');
  await button('Undo').click();
  // Read without a poll, because the undo has to write the file immediately and not wait for a
  // later save.
  expect(JSON.parse(host.files.read(session.path) ?? '').nodes).toEqual([card('a')]);
});
