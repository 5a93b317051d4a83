/*
 * Checks the life of a note on the screen: opening, typing, saving, conflicts, failed saves,
 * scroll places and the settings that change its look. The test stands in for both host and user:
 * it writes files behind the page's back, makes host methods fail, and reads back files, events
 * and the view state. A save that is refused goes to a copy beside the note, and if that fails too
 * the text stays in the page and is tried again. Files, settings and the page are shared by the
 * tests, so the host is reset before each one and some tests put back what they changed.
 */
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { windowOwners } from '../../src/bridge/desktop/windowInfo';
import { vaultFiles } from '../../src/bridge/vaultTree';
import { pendingRevealOffsets } from '../../src/editor/noteEditor/revealOffset';
import { orvuContent } from '../../src/shell/orvuContent';
import { flushPreferencePatch } from '../../src/state/settings/preferenceFiles';
import { patchPreferences } from '../../src/state/settings/preferences';
import { openText, startPage, tap, textbox, typeAtStart } from '../support/testPage';

beforeAll(startPage);
beforeEach(() => host.reset());

/**
 * Gives the payloads of one kind of event in the order they were sent, so a test can compare the
 * whole list and notice an event too many.
 */
const events = (name: string) => host.events.all.filter((event) => event.name === name).map(({ payload }) => payload);
const longNote = Array.from({ length: 400 }, (_, line) => `Line ${line} ${'has many words '.repeat(line % 7)}`).join(
  '\n',
);

test('the line that is written stays above a keyboard that covers the window', async () => {
  const view = window.visualViewport;
  if (!view) throw new Error('No visual viewport');
  host.files.write('long.md', 'line\n\n'.repeat(60));
  await openText('long.md');
  await userEvent.click(textbox());
  await userEvent.keyboard('{Control>}{End}{/Control}');
  // Only the visual viewport shrinks, as with a keyboard laid over the page; the window keeps its
  // height. The page learns of it by the resize event, which is sent again after the mock is gone
  // so that the page returns to the real height.
  const mock = vi.spyOn(view, 'height', 'get').mockReturnValue(400);
  onTestFinished(() => {
    mock.mockRestore();
    view.dispatchEvent(new Event('resize'));
  });
  view.dispatchEvent(new Event('resize'));
  await expect.poll(() => document.querySelector('.cm-cursor')?.getBoundingClientRect().bottom).toBeLessThan(400);
});

test('what is typed into a note is in its file a moment later, and the host hears of it', async () => {
  host.files.write('Tea.md', 'Green');
  await openText('Tea.md');
  // Set up before the typing, so the write cannot be missed.
  const written = host.written('Tea.md');
  await typeAtStart('Very ');
  expect(await written).toBe('Very Green');
  // Five letters are typed, but the host hears of a change once and of the save once, not for each
  // key.
  expect(events('dirty')).toEqual([
    { path: 'Tea.md', dirty: true },
    { path: 'Tea.md', dirty: false },
  ]);
  expect(events('saved')).toMatchObject([{ path: 'Tea.md' }]);
});

test('opening another note saves the one before at once', async () => {
  host.files.write('Tea.md', 'Green');
  host.files.write('Coffee.md', 'Black');
  await openText('Tea.md');
  await typeAtStart('Very ');
  // Mounted directly and checked on the next line with no wait between, so the old note has to be
  // saved before mount returns.
  orvuContent.mount({ path: 'Coffee.md', surface: 'markdown', editable: true });
  expect(host.files.read('Tea.md')).toBe('Very Green');
  await expect.element(textbox()).toHaveTextContent('Black');
});

test('reading and writing share text, selection and what can be undone', async () => {
  host.files.write('Tea.md', 'Green');
  await openText('Tea.md');
  await typeAtStart('Very ');
  orvuContent.setEditable(false);
  await expect.element(textbox()).toHaveAttribute('contenteditable', 'false');
  // The undo history is kept while reading but cannot be used. After the switch back the caret
  // still stands at 5, behind "Very ", and the same command works.
  expect(orvuContent.command('undo')).toBe(false);
  orvuContent.setEditable(true);
  await expect.element(textbox()).toHaveAttribute('contenteditable', 'true');
  expect(JSON.parse(orvuContent.viewState())).toMatchObject({ anchor: 5, head: 5 });
  expect(orvuContent.command('undo')).toBe(true);
  await expect.element(textbox()).toHaveTextContent(/^Green$/);
});

// A note scrolls in the element around the editor, while code scrolls in the editor's own
// scroller, so both ways of keeping the place are tried.
test.each([
  ['Long.md', 'markdown', '.orvu-note-scroll'],
  ['Long.txt', 'code', '.cm-scroller'],
])('%s is found again where it was left, however often', async (path, surface, scrolled) => {
  host.files.write(path, longNote);
  await openText(path, surface);
  const scroller = () => document.querySelector(scrolled) ?? document.body;
  await expect.poll(() => scroller().scrollHeight).toBeGreaterThan(5000);
  scroller().scrollTop = 4321;
  // The editor draws only the lines near the visible part, so this waits until it has caught up
  // with the jump.
  await expect.element(page.getByText(/^Line 120 /)).toBeInTheDocument();
  const left = orvuContent.viewState();
  expect(JSON.parse(left).topPos).toBeGreaterThan(0);

  let view = left;
  // Each round opens with the view state that the round before gave. A small error in restoring
  // would add up, and the note would creep away from its place.
  for (let times = 0; times < 3; times++) {
    await openText(path, surface, view);
    await expect.poll(() => JSON.parse(orvuContent.viewState()).topPos).toBe(JSON.parse(left).topPos);
    view = orvuContent.viewState();
  }
  // With no decimals asked for, the two offsets may differ by less than half a pixel.
  expect(JSON.parse(view).topOffset).toBeCloseTo(JSON.parse(left).topOffset, 0);
});

test('a note looks finished wherever its caret was left, until somebody comes to write', async () => {
  host.files.write('Tea.md', '# Tea\n\n| a |\n| - |\n| b |');
  // "# Tea" and two line breaks fill offsets 0 to 6, so the table starts at 7 and the caret at 8
  // is inside it. The table is still drawn as one until the text gets the focus; then its source
  // is shown for writing.
  const view = JSON.stringify({ scrollTop: 0, topPos: 7, topOffset: 0, anchor: 8, head: 8 });
  await openText('Tea.md', 'markdown', view);
  await expect.element(page.getByRole('table')).toBeInTheDocument();
  expect(JSON.parse(orvuContent.viewState()).anchor).toBe(8);
  await userEvent.keyboard('{Tab}');
  await expect.element(textbox()).toHaveFocus();
  await expect.element(page.getByRole('table')).not.toBeInTheDocument();
});

test('a conflict leaves both versions, and "Keep mine" puts the own one over the file', async () => {
  host.files.write('Tea.md', 'Green');
  await openText('Tea.md');
  const told = host.events.next('conflict');
  await typeAtStart('Very ');
  // The file changes while "Very " is still unsaved, so the page's next save meets a text it has
  // not read.
  host.files.write('Tea.md', 'Black');
  expect(await told).toMatchObject({ path: 'Tea.md' });
  const [{ sidecar }] = events('conflict') as [{ sidecar: string }];
  // The copy holds the other version, and the file is left as it was found. The user's own text is
  // now only in the editor, and resume is what writes it.
  expect(host.files.read(sidecar)).toBe('Black');
  expect(host.files.read('Tea.md')).toBe('Black');
  orvuContent.resume();
  expect(host.files.read('Tea.md')).toBe('Very Green');
});

test('"Keep mine" leaves the file alone while the other version can be kept nowhere', async () => {
  host.files.write('Tea.md', 'Green');
  await openText('Tea.md');
  // The failure has to outlast the first try, as resume must run into it too. It may not replace
  // "Black" as long as no copy of it exists.
  host.fail('conflictSidecar', 'The disk is full', 9);
  await typeAtStart('Very ');
  host.files.write('Tea.md', 'Black');
  await expect.poll(() => events('error')).toContainEqual({ message: 'The disk is full' });
  orvuContent.resume();
  expect(host.files.read('Tea.md')).toBe('Black');
  host.reset();
  orvuContent.resume();
  expect(host.files.read('Tea.md')).toBe('Very Green');
});

test('a text says that it is not saved until it is', async () => {
  host.files.write('Tea.md', 'Green');
  await openText('Tea.md');
  host.fail('write', 'ORVU_ERROR: the disk is full', 99);
  // Both ways out are blocked. If only the write failed, the text would be kept in a copy, as a
  // later test shows.
  host.fail('conflictSidecar', 'ORVU_ERROR: the disk is full', 99);
  await typeAtStart('Very ');
  await expect.element(page.getByText('Not saved')).toBeVisible();
  await expect.element(page.getByText(/the disk is full/)).toBeVisible();
  await page.getByRole('button', { name: 'Save again' }).click();
  // The first press still meets the failure and must not clear the notice; only the one after the
  // reset gets through.
  await expect.element(page.getByText('Not saved')).toBeVisible();
  host.reset();
  await page.getByRole('button', { name: 'Save again' }).click();
  expect(host.files.read('Tea.md')).toBe('Very Green');
  await expect.element(page.getByText('Not saved')).not.toBeInTheDocument();
});

test('a text that was only held up is saved by itself', async () => {
  // Faked before the note opens, so the page's delays run on the test's clock. Just the two
  // timeout functions are replaced, which leaves the browser's drawing alone.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  host.files.write('Tea.md', 'Green');
  await openText('Tea.md');
  host.fail('write', 'ORVU_ERROR: the disk is full');
  host.fail('conflictSidecar', 'ORVU_ERROR: the disk is full');
  await typeAtStart('Very ');
  vi.advanceTimersByTime(400);
  await expect.element(page.getByText('Keep this page open')).toBeVisible();
  // The failures are used up by now, so the page's own retry within these five seconds writes the
  // text without a press on the button.
  vi.advanceTimersByTime(5000);
  expect(host.files.read('Tea.md')).toBe('Very Green');
  await expect.element(page.getByText('Not saved')).not.toBeInTheDocument();
});

test('a text that can only be kept in a copy says in which', async () => {
  host.files.write('Tea.md', 'Green');
  await openText('Tea.md');
  host.fail('write', 'ORVU_ERROR: there is no permission');
  await typeAtStart('Very ');
  await expect.element(page.getByText('There is no permission')).toBeVisible();
  // The button carries the path of the copy as its text, so that text can be used to read the copy
  // and find the full version in it.
  const copy = page.getByRole('button', { name: /^Tea\.conflict-/ });
  expect(host.files.read(copy.element().textContent ?? '')).toBe('Very Green');
});

test('a note that is deleted elsewhere stays on the screen, and can be saved again', async () => {
  host.files.write('Drinks/Tea.md', 'Green');
  await openText('Drinks/Tea.md');
  host.files.remove('Drinks');
  // Nothing was typed, so the text equals what was last read, and yet it must be written, since
  // neither the file nor its folder exists any more.
  await page.getByRole('button', { name: 'Save again' }).click();
  expect(host.files.read('Drinks/Tea.md')).toBe('Green');
  await expect.element(page.getByText('Not saved')).not.toBeInTheDocument();
});

// The two rows are a file whose bytes are not valid UTF-8 and a file that is not there. Both must
// end in a notice instead of an editor.
test.each([
  ['is no text', new Uint8Array([0xff, 0xfe, 0x41]), 'Not a text file'],
  ['is gone', null, 'there is no Odd.md'],
])('a note that %s says so, and opens when it has become one', async (_, bytes, notice) => {
  if (bytes) host.files.write('Odd.md', bytes);
  else if (host.files.exists('Odd.md')) host.files.remove('Odd.md');
  orvuContent.mount({ path: 'Odd.md', surface: 'markdown', editable: true });
  await expect.element(page.getByText(notice)).toBeVisible();
  // With no text open there is nothing to save or search, which flush reports as "detached" and
  // the command as false.
  expect(orvuContent.flush()).toBe('{"status":"detached"}');
  expect(orvuContent.command('find')).toBe(false);
  // The page has to notice the new file by itself, as it is not mounted again.
  host.files.write('Odd.md', 'Even');
  await expect.element(textbox()).toHaveTextContent('Even');
  expect(page.getByText(notice).query()).toBeNull();
});

test('the first words on the page of a folder make its note', async () => {
  host.files.write('Trips/Lake.md', '');
  // The folder has no note of its own at first. Trips/Trips.md comes into being with the first
  // save, and the page's list of files must then hold it too.
  await openText('Trips', 'folder');
  const written = host.written('Trips/Trips.md');
  await userEvent.click(textbox());
  await userEvent.keyboard('Where to?');
  expect(await written).toBe('Where to?');
  await expect.poll(() => vaultFiles.value.map(({ path }) => path)).toContain('Trips/Trips.md');
});

test('a heading is found behind letters of several bytes', async () => {
  // The heading line has eight characters but its letters take more room in UTF-8: one byte more
  // for each accented letter and two more for the cup than its two UTF-16 units. An offset counted
  // in bytes would put the caret four places too far.
  host.files.write('Tea.md', `# Tèé 🍵\n\n${longNote}\n\n## Café\n${longNote}`);
  await openText('Tea.md');
  expect(orvuContent.revealHeading('milk')).toBe(false);
  // Upper and lower case do not matter, and a heading that is not there gives false.
  expect(orvuContent.revealHeading('café')).toBe(true);
  const heading = page.getByText('Café');
  await expect.poll(() => Math.abs(heading.element().getBoundingClientRect().top)).toBeLessThan(30);
  // Focus without a click keeps the caret where the reveal has set it, so "Our " goes right before
  // the "##".
  document.querySelector<HTMLElement>('.cm-content')?.focus();
  await userEvent.keyboard('Our ');
  expect(JSON.parse(orvuContent.flush())).toMatchObject({ status: 'saved' });
  expect(host.files.read('Tea.md')).toContain('\nOur ## Café');
});

test('a heading that is asked for right after opening is not left again', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  host.files.write('Long.md', `${longNote}\n# End`);
  // Opens far from the heading, at offset 900. Restoring that place goes on after the opening, and
  // must give way to the heading that is asked for meanwhile.
  await openText('Long.md', 'markdown', '{"topPos": 900, "anchor": 900, "head": 900}');
  expect(orvuContent.revealHeading('end')).toBe(true);
  vi.advanceTimersByTime(250);
  // The start of "# End" is one line break behind the long text. After 250 ms of the test's clock
  // the caret must still be there.
  expect(JSON.parse(orvuContent.viewState()).head).toBe(longNote.length + 1);
});

test('a note opens at the place that it was opened for', async () => {
  host.files.write('Tea.md', `Tèa\n${longNote}\nThe end\n${longNote}`);
  // This offset counts UTF-8 bytes: "Tèa" and its line break are four characters but five bytes,
  // then come the long text, one byte a letter, and its line break. That is the start of "The
  // end", where the typing below begins without a click.
  pendingRevealOffsets.set('Tea.md', 5 + longNote.length + 1);
  await openText('Tea.md');
  await expect.element(page.getByText('The end')).toBeInViewport();
  await userEvent.keyboard('And this is ');
  orvuContent.flush();
  expect(host.files.read('Tea.md')).toContain('\nAnd this is The end\n');
});

test('a note that another window has open can only be read', async () => {
  host.files.write('Tea.md', 'Green');
  await openText('Tea.md');
  // A whole new map is set rather than an entry added to the old one, so that the page notices the
  // change.
  windowOwners.value = new Map([['Tea.md', 1]]);
  await expect.element(textbox()).toHaveAttribute('contenteditable', 'false');
  windowOwners.value = new Map();
  await expect.element(textbox()).toHaveAttribute('contenteditable', 'true');
});

test('the host is told of a text that the disk refused, also once another note is open, until it is saved', async () => {
  for (const name of ['Tea.md', 'Coffee.md']) host.files.write(name, name);
  await openText('Tea.md');
  await typeAtStart('Green ');
  // With both methods failing, Tea.md can be kept neither in its file nor in a copy when Coffee.md
  // takes its place.
  for (const method of ['write', 'conflictSidecar']) host.fail(method, 'ORVU_ERROR: the disk is full', 99);
  await openText('Coffee.md');
  expect(JSON.parse(orvuContent.flush())).toEqual({
    status: 'failed',
    message: 'Tea.md could not be saved',
    files: ['Tea.md'],
  });
  host.reset();
  // The flush itself writes the text that was held back. It still answers "clean", as the note now
  // open has no changes of its own.
  expect(JSON.parse(orvuContent.flush())).toEqual({ status: 'clean' });
  expect(host.files.read('Tea.md')).toBe('Green Tea.md');
});

test('settings are written when the host saves, and when the page is left', () => {
  const stored = () => JSON.parse(host.files.read('.orvu/users/local/preferences.json'));
  orvuContent.mount({ path: 'inbox', surface: 'tasks', editable: false });
  patchPreferences({ slashMenu: false });
  // With a list of tasks open there is no text to save, so the answer is "detached", but waiting
  // settings must be written all the same.
  expect(orvuContent.flush()).toBe('{"status":"detached"}');
  expect(stored().slashMenu).toBe(false);
  patchPreferences({ slashMenu: true });
  // Read directly after the event, since a page being left may get no time for anything delayed.
  dispatchEvent(new PageTransitionEvent('pagehide'));
  expect(stored().slashMenu).toBe(true);
});

test('a note runs as wide as it asks to, else as the user likes', async () => {
  const width = () => document.querySelector('.orvu-note')?.getAttribute('data-width');
  host.files.write('Tea.md', 'Green');
  await openText('Tea.md');
  patchPreferences({ readingWidth: 'full' });
  await expect.poll(width).toBe('full');
  host.files.write('Tea.md', '---\norvu_width: wide\n---\nGreen');
  await expect.poll(width).toBe('wide');
});

test('nothing in a note makes it wider than the screen', async () => {
  const long = 'somewhere-'.repeat(12);
  // Four things that do not break by themselves: a long address, a table cell, inline code and a
  // heading underlined with 99 signs.
  const wide = [`https://${long}.example`, `| ${long} | b |\n|---|---|`, `\`${long}\``, `Title\n${'='.repeat(99)}`];
  host.files.write('Wide.md', `\n\n${wide.join('\n\n')}`);
  await openText('Wide.md');
  await expect.element(page.getByRole('table')).toBeInTheDocument();
  const scroller = document.querySelector('.orvu-note-scroll');
  expect(scroller?.scrollWidth).toBe(scroller?.clientWidth);
});

test('a text moves with its page alone, or nothing could hold it in its place', async () => {
  host.files.write('long.md', longNote);
  await openText('long.md');
  const scroller = document.querySelector('.cm-scroller');
  // Equal heights mean that the editor's scroller has nothing to scroll. The element around it
  // does that for a note, and two scrollers would each hold a part of the place.
  expect(scroller?.scrollHeight).toBe(scroller?.clientHeight);
});

test('the keyboard corrects words as the user likes', async () => {
  host.files.write('Tea.md', 'Green');
  await openText('Tea.md');
  await expect.element(textbox()).toHaveAttribute('autocorrect', 'on');
  patchPreferences({ spellcheck: false });
  await expect.element(textbox()).toHaveAttribute('autocorrect', 'off');
  await expect.element(textbox()).toHaveAttribute('spellcheck', 'false');
  await expect.element(textbox()).toHaveAttribute('autocapitalize', 'sentences');
});

test('the keyboard that comes up with a tap leaves the caret where it was set, and in sight', async () => {
  host.files.write('Long.md', longNote);
  await openText('Long.md');
  const line = page.getByText('Line 7', { exact: true });
  await expect.element(line).toBeInViewport();
  // Shrinks the window at the moment the text gets the focus, as a keyboard that comes up would.
  // It has to be in place before the tap.
  addEventListener('focusin', () => void page.viewport(390, 250), { once: true });
  await tap(line.element());
  await expect.poll(() => window.innerHeight).toBe(250);
  await expect.element(line).toBeInViewport({ ratio: 1 });
  await userEvent.keyboard('{End}!');
  await expect.element(page.getByText('Line 7 !')).toBeVisible();
  await page.viewport(390, 844);
});

test('a conflict in an embedded note is told to the host, and both versions stay', async () => {
  patchPreferences({ embedEditing: true });
  flushPreferencePatch();
  host.files.write('Milk.md', 'White');
  host.files.write('Breakfast.md', 'Today:\n\n![[Milk]]\n\nend');
  await openText('Breakfast.md');
  // The first text box is the note itself, the second the embedded one.
  await userEvent.click(page.getByRole('textbox').nth(1).getByText('White'));
  const told = host.events.next('conflict');
  // Changes the file right before the write arrives, after the page has last read it, so only the
  // comparison made when writing can find the conflict.
  host.before('write', () => host.files.write('Milk.md', 'Oats'));
  await userEvent.keyboard('{End}!');
  const { path, sidecar } = (await told) as { path: string; sidecar: string };
  expect([path, host.files.read(sidecar), host.files.read('Milk.md')]).toEqual(['Milk.md', 'Oats', 'Oats']);
  const lastCopy = () => host.calls.findLast(({ method }) => method === 'conflictSidecar')?.args;
  // The embed's own text gets a copy too, besides the one of "Oats", so "White!" is kept although
  // the file was not overwritten.
  await expect.poll(lastCopy).toEqual(['Milk.md', 'White!', expect.any(String), 'editor']);
});

test('another note adds no style rules to the page', async () => {
  const rules = () => [...document.styleSheets].reduce((sum, sheet) => sum + sheet.cssRules.length, 0);
  host.files.write('Tea.md', 'Green');
  host.files.write('Cup.md', 'Blue');
  await openText('Tea.md');
  // Counted after the first note is open, so the rules needed for any note are already in; a
  // second one must share them.
  const before = rules();
  await openText('Cup.md');
  expect(rules()).toBe(before);
});

test('a note that has changed without a word since it was last open is saved all the same', async () => {
  host.files.write('Tea.md', 'Green');
  await openText('Tea.md');
  host.files.write('Tea.md', 'Black');
  // The file changed and the note is mounted again with no wait, so the command must act on
  // "Black" at once and the save must not take it for a conflict.
  orvuContent.mount({ path: 'Tea.md', surface: 'markdown', editable: true });
  expect(orvuContent.command('bold')).toBe(true);
  expect(JSON.parse(orvuContent.flush())).toMatchObject({ status: 'saved' });
  // The marks may stand on either side of the word, depending on where the caret was.
  expect(host.files.read('Tea.md')).toMatch(/\*\*.*Black|Black.*\*\*/);
});
