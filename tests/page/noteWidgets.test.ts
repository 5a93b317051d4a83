/*
 * Opens real notes in a browser page and checks what their widgets draw and write: task boxes,
 * charts, embeds, tables, and the caret and undo in task lines. A test writes its note to the
 * host, opens it with `openText`, acts as a user would, and then looks at the document or at what
 * the host was given. The app's style sheets are loaded because several checks measure heights and
 * positions.
 */
import { beforeAll, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { vaultRevision } from '../../src/bridge/vaultChanges';
import { orvuContent } from '../../src/shell/orvuContent';
import { tapMiddle } from '../support/tapAt';
import { openText, startPage } from '../support/testPage';
import '../../src/design/sheets/app.css';
import '../../src/design/sheets/design-components.css';

beforeAll(startPage);

// In two places: a second tap at one place, right after another note has opened there, counts for nothing.
test.each([
  ['can be written on', true, 'center'],
  ['is read', false, 'start'],
] as const)(
  'in a note that %s, a finger ticks a box without calling the keyboard or scrolling',
  async (kind, editable, block) => {
    const path = `Tasks of a note that ${kind}.md`;
    // Thirty lines above and forty below leave room to scroll either way, so that a jump would
    // show in `scrollTop`.
    host.files.write(path, `${'- [ ] one\n'.repeat(30)}- [ ] feed the cat\n${'- [ ] more\n'.repeat(40)}`);
    await openText(path);
    orvuContent.setEditable(editable);
    // Lines change their height when the font arrives, and nobody taps a thing that moves.
    await new Promise(requestAnimationFrame);
    // A frame before lets the new state be drawn and so ask for its fonts, and a frame after lets
    // the lines settle at their final height.
    await document.fonts.ready;
    await new Promise(requestAnimationFrame);
    const scroller = document.querySelector('.orvu-note-scroll') ?? document.body;
    const line = page.getByText('feed the cat');
    await expect.element(line).toBeInTheDocument();
    line.element().scrollIntoView({ block });
    const { scrollTop } = scroller;
    // Guards the check below: a note that had not scrolled at all would keep its place trivially.
    expect(scrollTop).toBeGreaterThan(100);
    // Taken before the tap, so that a write which follows at once isn't missed.
    const written = host.written(path);
    await tapMiddle(line.element().querySelector('input') ?? document.body);
    expect(await written).toContain('- [x] feed the cat');
    expect(scroller.scrollTop).toBe(scrollTop);
    // Focus inside the editor's content is what would bring up the keyboard on a phone.
    expect(document.activeElement?.closest('.cm-content')).toBeNull();
  },
);

test('a chart shows what was changed in its file while no note was open', async () => {
  const chart = () => document.querySelector('.orvu-w-chart')?.textContent;
  host.files.write('rain.csv', 'month,rain\nMay,4\n');
  host.files.write('rain.txt', 'no note');
  host.files.write('Rain.md', 'Rain\n\n```chart\ntype: bar\nsource: { file: rain.csv }\nx: month\ny: [rain]\n```\n');
  await openText('Rain.md');
  await expect.poll(chart).toContain('May');
  // Another surface takes the place of the note, so no chart is there to hear of the change that
  // follows.
  await openText('rain.txt', 'code');
  const before = vaultRevision.peek();
  host.files.write('rain.csv', 'month,rain\nJune,6\n');
  // Opening the note before the page has learnt of the write would prove nothing about the chart's
  // stored data.
  await expect.poll(() => vaultRevision.peek()).toBeGreaterThan(before);
  await openText('Rain.md');
  await expect.poll(chart).toContain('June');
});

test('an embedded PDF that the web view can’t draw isn’t said to be missing', async () => {
  host.files.write('lease.pdf', '%PDF-1.4');
  host.files.write('Lease.md', 'See\n\n![[lease.pdf]]\n');
  await openText('Lease.md');
  await expect.element(page.getByText('no preview: lease.pdf')).toBeVisible();
});

test('no column of a table is narrower than its longest word', async () => {
  host.files.write('Plots.md', `a\n\n| Plot | Grows |\n| - | - |\n| 11 | ${'tomatoes '.repeat(30)}|\n`);
  await openText('Plots.md');
  const heightOf = (selector: string) => document.querySelector(selector)?.getBoundingClientRect().height ?? 0;
  await expect.poll(() => heightOf('th')).toBeGreaterThan(0);
  // The second column asks for far more width than there is. Were `Plot` squeezed below its own
  // width, it would break into several lines and the header would grow past 40 pixels.
  expect(heightOf('th')).toBeLessThan(40);
});

test('the caret at the end of a task stays with its text, and not with the button at the edge', async () => {
  host.files.write('Buy.md', '- [ ] Eggs\n');
  await openText('Buy.md');
  await userEvent.click(page.getByText('Eggs'));
  // The typed bracket takes the place of the one that was completed.
  await userEvent.keyboard('{End} (7)');
  const line = page.getByText('Eggs (7)').element();
  const caretX = () => document.querySelector('.cm-cursor-primary')?.getBoundingClientRect().x ?? 0;
  const range = document.createRange();
  // Measures the text node and not the line, whose box reaches to the button at the edge. Without
  // a text node the line itself is taken.
  range.selectNode(Array.from(line.childNodes).find((node) => node instanceof Text) ?? line);
  // Four pixels allow for the caret's own width and for rounding.
  await expect.poll(() => Math.abs(caretX() - range.getBoundingClientRect().right)).toBeLessThan(4);
});

test('undoing what made a task of a line takes its note back, too, unless it was written in since', async () => {
  host.files.write('List.md', '- [ ] Bread\n');
  await openText('List.md');
  await userEvent.click(page.getByText('Bread'));
  await userEvent.click(page.getByRole('button', { name: 'Convert to a task note' }));
  const made = host.files.read('Bread.md');
  expect(made).toContain('type: task');
  orvuContent.command('undo');
  expect(host.files.exists('Bread.md')).toBe(false);
  orvuContent.command('redo');
  // Redo must give back the note exactly as it was made, not a freshly built one.
  expect(host.files.read('Bread.md')).toBe(made);
  host.files.write('Bread.md', `${made}Rye`);
  orvuContent.command('undo');
  // The added `Rye` makes the text differ from what was made, so undo has to leave the note alone
  // rather than lose somebody's words.
  expect(host.files.read('Bread.md')).toBe(`${made}Rye`);
});
