/*
 * Edits the properties of notes through their fields and compares the files byte for byte, since
 * an edit may touch its own lines and nothing else. `openNote` writes and opens a fresh note,
 * `note` wraps lines in frontmatter that would betray any reformatting, and `field`, `button` and
 * `enter` act on the panel. The declared schema decides which field a property gets. Later tests
 * let the host refuse writes, or let another device change the file while something is being
 * typed, and check that neither side's text is lost unnoticed.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { readTaskPaths, readTaskVocabulary } from '../../src/bridge/indexLookups';
import { registerPropertiesBand } from '../../src/components/properties/propertiesBand';
import { setPropertiesExpanded } from '../../src/components/properties/propertyFolds';
import { orvuContent } from '../../src/shell/orvuContent';
import { renamePath, trashPath } from '../../src/state/files/moveFiles';
import { patchPreferences, preferences } from '../../src/state/settings/preferences';
import { invalidateSchema } from '../../src/state/vault/revisions';
import { workspaceStatePath } from '../../src/state/workspaceState';
import { openText, startPage, textbox } from '../support/testPage';

/**
 * Names one property for each kind of field the tests need. `mood` is a choice without options,
 * and `id` can't be written. Properties not listed here, such as `name`, get a field that suits
 * their value.
 */
const schema = `properties:
  hours: { type: number }
  hardy: { type: checkbox }
  sown: { type: date }
  season: { type: select, options: [spring, autumn] }
  mood: { type: select }
  plot: { type: link }
  near: { type: links }
  tags: { type: tags }
  id: { type: text, readonly: true }
`;

beforeAll(() => {
  startPage();
  host.files.write('.orvu/properties.yaml', schema);
});
beforeEach(() => {
  host.reset();
  // Folds are kept by path in the preferences, so one left over would hide the fields from a later
  // test.
  patchPreferences({ propertiesFolds: {} });
});

let notes = 0;
async function openNote(text: string): Promise<string> {
  // A new path each time keeps drafts, folds and undo steps of one note away from the next.
  const path = `Note ${++notes}.md`;
  host.files.write(path, text);
  // The schema is read afresh, so that keys used by the new note are taken into account.
  invalidateSchema();
  await openText(path);
  return path;
}

/**
 * The comment, the odd quotes and the double spaces are there to be lost: rewriting the whole
 * block as YAML would tidy them, and the comparison would fail.
 */
const note = (lines: string, body = 'Beans') => `---\n# kept\nfirst:   'as is'\n${lines}last: [a,  b]\n---\n${body}`;
const field = (name: string) => page.getByLabelText(name, { exact: true });
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Returns a function, so that it can stand in the table of edits below; elsewhere it is called at
 * once with a second pair of brackets.
 */
const enter = (name: string, text: string) => async () => {
  await field(name).fill(text);
  await userEvent.keyboard('{Enter}');
};

/** The bins come out once somebody is at the properties. */
async function removeName(): Promise<void> {
  await field('name').click();
  await button('Remove name').click();
}

test('a removed property comes back as it was written, and what was typed since stays', async () => {
  const path = await openNote(note("name:   'Bean'  # climbs\n"));
  await removeName();
  await textbox().click();
  await userEvent.keyboard('{Control>}{End}{/Control} and peas');
  await button('Undo').click();
  // Undo has to restore the quotes, spaces and comment of the line, and must not bring back the
  // whole earlier file, which had no `and peas`.
  await expect.poll(() => host.files.read(path)).toBe(note("name:   'Bean'  # climbs\n", 'Beans and peas'));
});

test('bringing back a property writes over nothing that others save in that moment', async () => {
  const path = await openNote(note('name: Bean\n'));
  await removeName();
  // Runs just before the host carries out the write of the undo, so the file changes after the app
  // has read it.
  host.before('write', () => host.files.write(path, note('', 'Peas')));
  await button('Undo').click();
  expect(host.files.read(path)).toBe(note('', 'Peas'));
  // The refused undo is offered again, and now starts from the text with `Peas`.
  await button('Undo').click();
  await expect.poll(() => host.files.read(path)).toBe(note('name: Bean\n', 'Peas'));
});

// Each row gives a name, the lines before, the edit and the lines after. Spaces around a text are
// cut off, and emptying a text or removing the last link takes the whole key away. `#b, c d,a` is
// split at its commas into `b`, `c d` and `a`; the hash goes and `a` is there already, so two tags
// are added.
test.each([
  ['a text', 'name: Bean\n', enter('name', ' Pea '), 'name: Pea\n'],
  ['an emptied text', 'name: Bean\n', enter('name', ''), ''],
  ['a number', 'hours: 1\n', enter('hours', '2.5'), 'hours: 2.5\n'],
  ['a day', 'sown: 2026-01-02\n', () => field('sown').fill('2026-03-04'), 'sown: 2026-03-04\n'],
  ['a choice', 'season: winter\n', () => field('season').selectOptions('autumn'), 'season: autumn\n'],
  ['a choice that lists nothing to choose', 'mood: fine\n', enter('mood', 'hungry'), 'mood: hungry\n'],
  ['a box that held a word', 'hardy: maybe\n', () => field('hardy').click(), 'hardy: true\n'],
  ['a link', 'plot:\n', enter('Add to plot', 'Plot 14'), 'plot: "[[Plot 14]]"\n'],
  ['tags in one go', 'tags: [a]\n', enter('Add to tags', '#b, c d,a'), 'tags: [a, b, c d]\n'],
  ['a link taken out', 'plot: "[[Plot 14|ours]]"\n', () => button('Remove Plot 14').click(), ''],
  ['a link out of three', 'plot: [A, B, C]\n', () => button('Remove C').click(), 'plot: [A, B]\n'],
  ['a text that should be a number', 'hours: " 12 "\n', () => button('Set as number').click(), 'hours: 12\n'],
  ['a removed property', 'name: Bean\n', removeName, ''],
])('%s changes its own lines and nothing else', async (_, before, edit, after) => {
  const path = await openNote(note(before));
  await edit();
  await expect.poll(() => host.files.read(path)).toBe(note(after));
  // An edit of the file must not make the app open the note again.
  expect(host.events.all.filter(({ name }) => name === 'navigate')).toEqual([]);
});

test('a list that holds a record among its texts has no chips that would flatten it', async () => {
  await openNote('---\nbeds:\n  - north\n  - { rows: 3 }\n---\nBeans');
  // Chips hold plain texts, so saving the list from them would turn the record into a string.
  await expect.element(page.getByRole('group', { name: 'beds' })).toHaveTextContent('rows: 3');
  await expect.element(field('Add to beds')).not.toBeInTheDocument();
});

test('a link is added once, and its chip opens the note', async () => {
  host.files.write('People/Greta.md', '');
  const path = await openNote('---\nnear: []\n---\nBeans');
  await enter('Add to near', 'Greta')();
  // The same name again must leave the list as it is; the count of links below shows it.
  await enter('Add to near', 'Greta')();
  expect(host.files.read(path).match(/\[\[Greta]]/g)).toHaveLength(1);
  // Listened for before the click, as the event may come at once.
  const navigation = host.events.next('navigate');
  await page.getByTitle('Open Greta').getByText('Greta').click();
  expect(await navigation).toEqual({ target: 'People/Greta.md', kind: 'note' });
});

test('what is typed just before and after a property changes is kept with it', async () => {
  const path = await openNote('---\nhardy: false\n---\nBeans');
  await textbox().click();
  await userEvent.keyboard('{Control>}{End}{/Control} and');
  // As a finger does it: the editor keeps the focus.
  field('hardy').element().dispatchEvent(new MouseEvent('click'));
  // The focus never left the editor, so these words follow the first without another click. Both
  // pieces and the property have to end up in one file, with none of the writes undoing another.
  await userEvent.keyboard(' peas');
  await expect.poll(() => host.files.read(path)).toBe('---\nhardy: true\n---\nBeans and peas');
});

test('what the host refuses stays in its field, and is written when that is left again', async () => {
  const path = await openNote(note('name: Bean\nnear: [A]\n'));
  // `times` says how many writes fail in a row before the host accepts them again.
  const refuse = (times: number) => host.fail('propSet', 'ORVU_ERROR: the disk is full', times);
  const isTold = () => expect.element(page.getByRole('alert')).toHaveTextContent('the disk is full');
  const leave = () => textbox().click();
  refuse(1);
  await field('name').fill('Runner bean');
  await leave();
  await isTold();
  await expect.element(field('name')).toHaveValue('Runner bean');
  await field('name').click();
  // Nothing was typed this time: leaving the field is enough to try the waiting value again.
  await leave();
  await expect.poll(() => host.files.read(path)).toBe(note('name: Runner bean\nnear: [A]\n'));

  // Two refusals, as Enter tries to write once and leaving the field tries again.
  refuse(2);
  await enter('Add to near', 'B')();
  await leave();
  await isTold();
  await enter('Add to near', 'B')();
  await expect.poll(() => host.files.read(path)).toBe(note('name: Runner bean\nnear: [A, "[[B]]"]\n'));

  refuse(2);
  await button('Add property').click();
  await field('New property name').fill('colour');
  await enter('colour', 'red')();
  await leave();
  await isTold();
  // The property isn't in the file yet, but its row has to stay, or there would be no field to
  // come back to.
  await field('colour').click();
  await leave();
  await expect.poll(() => host.files.read(path)).toContain('colour: red\n');

  refuse(2);
  await field('colour').fill('dark red');
  await openNote('Left');
  // With the note gone there is no field left to hold the value, so a message has to name it.
  await expect.element(page.getByText('“dark red” was not written')).toBeVisible();
});

test('an item is added to, or taken out of, the list as another device has left it', async () => {
  const path = await openNote('---\ntags: [a, b, c]\n---\nBeans');
  await expect.element(button('Remove b')).toBeInTheDocument();
  // Swallows the news of changed files, so the page goes on showing the old list while the file
  // moves on.
  host.onPush('applyWatchEvents', () => {});
  host.files.write(path, '---\ntags: [new, a, b, c]\n---\nBeans');
  await enter('Add to tags', 'mine')();
  // Writing back the list on the screen with `mine` added would have dropped `new`.
  expect(host.files.read(path)).toContain('tags: [new, a, b, c, mine]');
  host.files.write(path, '---\ntags: [b, c, mine]\n---\nBeans');
  await button('Remove b').click();
  // `b` stood third when the page last wrote the list, and the third item is now `mine`. Taking it
  // out by its place would remove the wrong one.
  expect(host.files.read(path)).toContain('tags: [c, mine]');
});

test('a value that is still being typed outlasts a change from outside, and is stored when the page goes', async () => {
  const path = await openNote(note('name: Bean\n'));
  await field('name').click();
  await userEvent.keyboard('{End}stalk');
  host.files.write(path, note('name: Bean\nhours: 2\n'));
  // Shows that the change from outside has been drawn, so the half-typed value did survive it.
  await expect.element(field('hours')).toBeInTheDocument();
  host.files.write('Other.md', '');
  orvuContent.mount({ path: 'Other.md', surface: 'markdown', editable: true });
  // There is no waiting here on purpose: the value has to be stored while the old note is being
  // taken down, and beside the `hours` that came from outside.
  expect(host.files.read(path)).toBe(note('name: Beanstalk\nhours: 2\n'));
});

test('a text goes over the value that another device gives meanwhile only with Enter, once that is told', async () => {
  const path = await openNote(note('name: Bean\n'));
  const saved = () => host.files.read(path);
  // Types first and lets the other device write afterwards, so the typed text started from a value
  // that is no longer stored.
  const typeWhile = async (text: string, theirs: string) => {
    await field('name').click();
    await userEvent.keyboard(`{Control>}a{/Control}${text}`);
    host.files.write(path, note(theirs));
  };
  const isTold = (change: string) => expect.element(page.getByText(`Others have ${change}.`)).toBeVisible();

  await typeWhile('Pea', 'name: Fig\n');
  await textbox().click();
  await isTold('changed name to “Fig”');
  expect(saved()).toBe(note('name: Fig\n'));
  await expect.element(field('name')).toHaveValue('Pea');
  // Leaving a second time isn't consent either, although the user has been told by now.
  await field('name').click();
  await textbox().click();
  expect(saved()).toBe(note('name: Fig\n'));
  await field('name').click();
  // Enter after the message is a decision, so this time the typed text wins.
  await userEvent.keyboard('{Enter}');
  expect(saved()).toBe(note('name: Pea\n'));
  await expect.element(button('Discard')).not.toBeInTheDocument();

  await typeWhile('Kale', 'name: Leek\n');
  // Here Enter comes before the user could have seen the other value, so it tells instead of
  // writing.
  await userEvent.keyboard('{Enter}');
  await isTold('changed name to “Leek”');
  await button('Discard').click();
  await expect.element(field('name')).toHaveValue('Leek');

  // Both sides chose the same text, so there is nothing to settle and no message. Waiting for
  // `hours` makes sure that the change has arrived.
  await typeWhile('Corn', 'name: Corn\nhours: 2\n');
  await textbox().click();
  await expect.element(field('hours')).toBeInTheDocument();
  await expect.element(button('Discard')).not.toBeInTheDocument();

  // Its field goes, as a number has another.
  await typeWhile('Rye', 'name: 12\n');
  await expect.element(page.getByText('“Rye” was not written')).toBeVisible();
  expect(saved()).toBe(note('name: 12\n'));
});

test('a value that is being typed goes with its note when another device renames that', async () => {
  const path = await openNote(note('name: Bean\n'));
  await field('name').click();
  await userEvent.keyboard('{End}stalk');
  // A rename on another device shows up as a new file with the same text and the loss of the old
  // one. The half-typed value has to land in the new file and not recreate the old.
  host.files.write(`Other ${path}`, host.files.read(path));
  host.files.remove(path);
  await expect.poll(() => host.files.read(`Other ${path}`)).toBe(note('name: Beanstalk\n'));
});

test('a new property gets the field of its declared type; a cancelled one writes nothing', async () => {
  const path = await openNote('---\na: b\n---\nBeans');
  await button('Add property').click();
  // Typed without a click, since the name's field takes the focus when it opens.
  await userEvent.keyboard('name');
  await field('name').click();
  await userEvent.keyboard('never');
  await button('Cancel').click();
  await button('Add property').click();
  await userEvent.keyboard('hours');
  await enter('hours', '3')();
  // `3` stands without quotes because `hours` is declared a number, and no trace of the cancelled
  // `name` is left.
  expect(host.files.read(path)).toBe('---\na: b\nhours: 3\n---\nBeans');
  await expect.element(field('New property name')).not.toBeInTheDocument();
});

test('a day that is typed for a new property is written once its year is whole', async () => {
  const path = await openNote('---\na: b\n---\nBeans');
  await button('Add property').click();
  // The digits go into month, day and year in turn. While the year is typed the field passes
  // through dates such as year 2 or 202, which are valid and must not be written.
  await userEvent.keyboard('sown{Enter}03042026');
  await expect.poll(() => host.files.read(path)).toBe('---\na: b\nsown: 2026-03-04\n---\nBeans');
});

test('adding a property that is there already keeps what it holds', async () => {
  const path = await openNote('---\ncrops: [beans, peas]\n---\nBeans');
  await button('Add property').click();
  await userEvent.keyboard('crops{Enter}');
  // Naming an existing property leads to its list instead of starting an empty one, which would
  // replace the beans and peas. `last()` takes the later of the fields that carry this label.
  await expect.element(field('Add to crops').last()).toHaveFocus();
  await field('Add to crops').last().fill('kale');
  await userEvent.keyboard('{Enter}');
  expect(host.files.read(path)).toBe('---\ncrops: [beans, peas, kale]\n---\nBeans');
});

test('a date that has a time shows both, also where only a day is declared', async () => {
  const path = await openNote(note('sown: 2026-03-02 08:15:30\n'));
  // The stored time decides on the kind of field. A plain day field would drop 08:15 at the next
  // edit, although the schema declares a date.
  await expect.element(field('sown')).toHaveValue('2026-03-02T08:15');
  await enter('sown', '2026-03-09T08:15')();
  // The field shows no seconds, yet the 30 and the space before the time are kept from the stored
  // text.
  expect(host.files.read(path)).toBe(note('sown: 2026-03-09 08:15:30\n'));
});

test('an event that lasted all day is given hours', async () => {
  const path = await openNote(note('start: 2026-03-02\nall_day: true\n'));
  await expect.element(field('start')).toHaveValue('2026-03-02');
  await field('all_day').click();
  // Unticking the box alone gives `start` a time field, which begins at midnight as the file holds
  // no hour yet.
  await expect.element(field('start')).toHaveValue('2026-03-02T00:00');
  await enter('start', '2026-03-02T15:00')();
  expect(host.files.read(path)).toBe(note('start: 2026-03-02T15:00\nall_day: false\n'));
});

test('the lines of a text stay apart in its field', async () => {
  await openNote(note('about: |-\n  Broad\n  beans\n'));
  // A one-line input strips line breaks, which would run the words together as `Broadbeans`; a
  // space has to take their place.
  await expect.element(field('about')).toHaveValue('Broad beans');
});

test('a refused write says why and shows the stored value again; a read-only one has no field', async () => {
  const path = await openNote(note('hardy: false\nid: x1\n'));
  host.fail('propSet', 'the disk is full');
  await field('hardy').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('the disk is full');
  // A tick box keeps no draft, unlike a text: after a refusal it has to go back to what the file
  // says.
  await expect.element(field('hardy')).not.toBeChecked();
  expect(host.files.read(path)).toBe(note('hardy: false\nid: x1\n'));
  await expect.element(field('id (read-only)')).toHaveTextContent('x1');
  // Removing a read-only value would be a change too, so it gets no bin.
  await expect.element(button('Remove id')).not.toBeInTheDocument();
});

test('while a note is read, no finger changes its properties', async () => {
  const path = await openNote(
    note('name: Oca\nhours: 1.5\nhardy: true\nsown: 2026-03-01\ntags: [root]\nseason: spring\n'),
  );
  const stored = host.files.read(path);
  orvuContent.setEditable(false);
  await expect.element(page.getByText('Oca')).toBeVisible();
  const panel = document.querySelector('.orvu-props-body');
  // The values are looked for in the order of the file, with the day written out by its month.
  expect(panel?.textContent).toMatch(/1\.5.*Mar.*root.*spring/);
  expect(panel?.querySelectorAll('input:enabled, select, .orvu-chip-remove, .mod-danger')).toHaveLength(0);
  // Counts whatever could alter a value: inputs that are enabled, selects, and the buttons that
  // remove chips or properties.
  expect(host.files.read(path)).toBe(stored);
});

test('a block that the host cannot edit key by key is offered as text', async () => {
  await openNote(note('hardy: false\n'));
  // The code at the front tells this refusal from an ordinary failure, which would merely raise an
  // alert. The part after the last colon is shown as the reason.
  host.fail('propSet', 'ORVU_FM_UNSUPPORTED: cannot safely edit frontmatter of a.md: it has anchors');
  await field('hardy').click();
  await expect.element(page.getByText('it has anchors', { exact: true })).toBeVisible();
  await button('Cancel').click();
  // Cancelling the raw text brings the fields back, as the block itself can still be read.
  await expect.element(field('hardy')).toBeVisible();
});

test('raw YAML replaces only the block, also after a rename, and keeps what was typed below meanwhile', async () => {
  // The open bracket makes the block unreadable as YAML, so there are no fields, just the raw
  // text. The line ends are CRLF, which has to last through the save.
  const oldPath = await openNote('---\r\na: [\r\n---\r\nBeans');
  await field('Frontmatter YAML').fill('a: 1\nb: 2');
  await openNote('Left for a moment');
  const path = `Renamed ${oldPath}`;
  // The draft was left unsaved under the old path, so it has to move with the note to be found
  // again.
  renamePath(oldPath, path);
  await openText(path);
  // There for the next start of the app, too.
  await expect.poll(() => host.files.read(workspaceStatePath)).toContain(`"yaml:${path}": "a: 1\\nb: 2"`);
  await textbox().click();
  await userEvent.keyboard('{Control>}{End}{/Control} and peas');
  await button('Save').click();
  // The draft's plain line breaks become CRLF like the rest, and the body is the one typed since,
  // not the one from when the draft was begun.
  expect(host.files.read(path)).toBe('---\r\na: 1\r\nb: 2\r\n---\r\nBeans and peas');
  await expect.element(field('b')).toHaveValue(2);
});

test('raw YAML is not put over a block that has changed meanwhile', async () => {
  const path = await openNote('---\na: [\n---\nBeans');
  await field('Frontmatter YAML').fill('a: 1');
  host.files.write(path, '---\ntheirs: [\n---\nBeans');
  // The draft was based on another block, so saving it would wipe out `theirs`. It is refused and
  // kept in the field for the user to sort out.
  await button('Save').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('changed elsewhere');
  expect(host.files.read(path)).toBe('---\ntheirs: [\n---\nBeans');
  await expect.element(field('Frontmatter YAML')).toHaveValue('a: 1');
});

const Band = () => <p>Band</p>;

test('a task offers the keys it lacks, and folded it leads with its status', async () => {
  // The panel learns from outside what a task is and which words it may use; without this
  // registration it would treat the note like any other.
  registerPropertiesBand({
    isTask: (path) => readTaskPaths().includes(path),
    vocabulary: readTaskVocabulary,
    Band,
  });
  const path = await openNote(
    '---\nbanner: x\nnear: ["[[a/A.md]]", B, C, D]\nhours: 2\nhardy: true\ntype: task\nstatus: todo\n---\nDig',
  );
  await expect.element(page.getByText('Band')).toBeVisible();
  // `priority` isn't in the file. Its field is offered because the note is a task, and the key is
  // written on the first choice.
  await field('priority').selectOptions('high');
  expect(host.files.read(path)).toContain('\npriority: high\n');
  await button('Collapse properties').click();
  // Seven are the six written keys and the priority that was just chosen.
  const chips = [...page.getByTitle('Show all 7 properties').element().children];
  // Status and priority lead although the file has them last. `near` shows three of its four links
  // by their bare names and counts the fourth as `+1`.
  expect(chips.map((chip) => chip.textContent)).toEqual(['todo', 'high', 'A B C +1', 'hours 2', '+2']);
});

test('only folds that differ are remembered, at most 500, and they follow their notes', () => {
  const folds = () => Object.keys(preferences.value.propertiesFolds);
  // This makes 501 folds, one more than is kept, so the oldest, `Beds/0.md`, is dropped.
  for (let index = 0; index <= 500; index++) setPropertiesExpanded(`Beds/${index}.md`, false, 'pointer');
  // Open is how a note stands anyway, so this entry is deleted rather than stored as true.
  setPropertiesExpanded('Beds/2.md', true, 'pointer');
  expect(folds().slice(0, 2)).toEqual(['Beds/1.md', 'Beds/3.md']);
  // The folder needs a real file in it before it can be renamed.
  host.files.write('Beds/1.md', '');
  renamePath('Beds', 'Rows');
  expect(folds()[0]).toBe('Rows/1.md');
  trashPath('Rows');
  // Trashing the folder forgets the folds of the notes below it, so they don't use up places among
  // the 500.
  expect(folds()).toEqual([]);
});
