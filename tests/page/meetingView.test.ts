/*
 * Drives a meeting note in a browser page against an in-memory host, and checks both what is shown
 * and what ends up in the files. Each test calls openMeeting, which writes a fresh note, waits
 * until the index knows it as a meeting and then opens it. The path of that note is kept in a
 * shared variable, which the helpers and assertions read. The recording is a generated sound of
 * 120 seconds, matched by a timing file with one word per second, so a second in the player and
 * the number of a word can be checked against each other.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { sampleAudioUrl } from '../../host/app/gallery/sampleAudio';
import '../../src/design/tokens.css';
import '../../src/design/sheets/layout.css';
import '../../src/design/sheets/components.css';
import '../../src/design/sheets/content.css';
import '../../src/design/sheets/app.css';
import { host } from '../support/pageHost';
import { voiceHost } from '../../src/bridge/services/voice';
import { currentEditorView } from '../../src/editor/currentEditor';
import { orvuContent } from '../../src/shell/orvuContent';
import { activeDocumentPath } from '../../src/state/leaves';
import { meetingState } from '../../src/voice/engine/voiceState';
import { isMeetingPath } from '../../src/voice/meetingIndex/meetings';
import { seekVoice } from '../../src/voice/meetingIndex/seekLinks';
import { openText, startPage, textbox } from '../support/testPage';

// An audio element can't load from the files in memory.
const addresses = vi.hoisted(() => new Map<string, string>());
// Vitest lifts this call above the imports, so the factory may only use what is lifted too, which
// is why the map comes from vi.hoisted. The rest of the real module is passed through. The map is
// read at each call, so it can be filled later, in beforeAll.
vi.mock('../../src/bridge/fileUrl', async (original) => ({
  ...(await original<object>()),
  // A path without an entry gets a data address that holds plain text. The audio element can't
  // play that, which is how a missing recording is imitated.
  fileUrl: (path: string) => addresses.get(path) ?? 'data:,nothing',
}));

const properties = 'type: meeting\ntitle: Weekly sync\naudio: Audio/a.wav\ntiming: Audio/a.json\n';
const body =
  '## Action items\n\n- [ ] Send the deck [0:03](orvu://voice/seek?t=3)\n- [ ] Call Bo\n\n## My notes\n\nmine\n\n## Transcript\n\n**Cy** · 00:00:04\nFrom the note.\n';
/** Ann and Bo take turns, two words each, every two seconds. */
const words = Array.from({ length: 120 }, (_, s) => ({ w: `w${s}`, s: s + 0.4, e: s + 1, spk: Math.floor(s / 2) % 2 }));

let path = '';
let count = 0;

/**
 * Writes and opens a meeting, on the given tab if there is one. The counter gives every note a
 * folder of its own, so the index can't answer for a note of an earlier test. The properties must
 * end in a line break, because the closing dashes follow them directly.
 */
async function openMeeting(tab?: string, yaml = properties): Promise<void> {
  path = `Meetings/${++count}/2024-05-02 Weekly sync.md`;
  host.files.write(path, `---\n${yaml}---\n${body}`);
  // The index learns of the new file with a delay. Opened before that, the note might not be taken
  // for a meeting, and the title field awaited below would be missing.
  await expect.poll(() => isMeetingPath(path)).toBe(true);
  await openText(path);
  await expect.element(title()).toBeVisible();
  if (tab) await showTab(tab);
}

const title = () => page.getByRole('textbox', { name: 'Meeting title' });
const button = (name: string) => page.getByRole('button', { name, exact: true });
const menuItem = (name: string) => page.getByRole('menu').getByText(name, { exact: true });
const showTab = (name: string) => page.getByRole('tab', { name }).click();
const shows = (text: string | RegExp) => expect.element(page.getByText(text).first()).toBeVisible();
/**
 * The default is evaluated at each call, so it follows a path that a test has set anew. The result
 * is a poll: nothing is checked until a matcher is called on it and awaited.
 */
const saved = (file = path) => expect.poll(() => host.files.read(file));
/**
 * Without a player in the page this gives a new element, paused at 0. A check for "paused" alone
 * would therefore pass with no player at all.
 */
const audio = () => document.querySelector('audio') ?? new Audio();
const currentWord = () => document.querySelector('.orvu-voice-text .is-current')?.textContent;

/**
 * Selects from the start of one word to the end of another. The offsets count child nodes, not
 * letters, so 1 stands for "after the first child" of the last word.
 */
function select(first: number, last: number): void {
  const word = (index: number) => document.querySelector(`[data-w="${index}"]`) ?? document.body;
  getSelection()?.setBaseAndExtent(word(first), 0, word(last), 1);
}

beforeAll(async () => {
  await page.viewport(390, 844);
  startPage();
  addresses.set('Audio/a.wav', sampleAudioUrl(120));
});

// The timing file is written again after each reset, so a test that spoils it leaves the next one
// a sound copy.
beforeEach(() => {
  host.reset();
  host.files.write('Audio/a.json', JSON.stringify({ version: 1, speakers: { 0: 'Ann', 1: 'Bo' }, words }));
});

test('moments, quotes and tasks change only their own lines of a note that is being written in', async () => {
  await openMeeting();
  await page.getByText('mine').click();
  await userEvent.keyboard('{End} too');
  await showTab('Transcript');
  for (const action of ['Add moment', 'Quote in notes', 'Create task']) {
    select(0, 1);
    await page.getByRole('toolbar', { name: 'Selection' }).getByText(action).click();
    // The toolbar has to be gone before the next round selects the same words, or the click could
    // land on the one left from the round before.
    await expect.element(page.getByRole('toolbar', { name: 'Selection' })).not.toBeInTheDocument();
  }
  await showTab('Moments');
  await button('Quote in notes').click();
  const link = '[0:00](orvu://voice/seek?t=0)';
  // The additions stand in the order of the actions that make them, except that the moment's quote
  // is made last, from the Moments tab, and carries the star. Words 0 and 1 run from 0.4 to 2
  // seconds, which is stored as t: 0 and d: 2 and linked as 0:00.
  const added = `mine too\n> w0 w1 ${link}\n- [[w0 w1]] ${link}\n> ★ w0 w1 ${link}`;
  await saved().toBe(
    `---\n${properties}moments:\n  - {t: 0, d: 2, title: "w0 w1"}\n---\n${body.replace('mine', added)}`,
  );
});

test('an action item becomes a task and loses its button', async () => {
  await openMeeting();
  await button('→ Create task').first().click();
  await saved().toContain('seek?t=3) → [[Send the deck]]\n- [ ] Call Bo\n');
  expect(button('→ Create task').elements()).toHaveLength(1);
});

test('the transcript follows the sound until it is scrolled by hand', async () => {
  await openMeeting('Transcript');
  await shows('/ 2:00');
  await page.getByRole('slider').click();
  // A click lands in the middle of the slider, at about 60 of 120 seconds. Word 59 ends at 60 and
  // word 60 starts at 60.4, so either may be current. The arrow key then adds 15 seconds, which
  // gives word 74 or 75 in the same way.
  await expect.poll(currentWord).toMatch(/^w(59|60)$/);
  await userEvent.keyboard('{ArrowRight}');
  await expect.poll(currentWord).toMatch(/^w(74|75)$/);
  await expect.element(page.getByText('w75')).toBeInViewport();
  await expect.element(button('↓ Return to playing')).not.toBeInTheDocument();
  await userEvent.wheel(page.getByText('w75'), { delta: { y: 100 } });
  await button('↓ Return to playing').click();
  await expect.element(button('↓ Return to playing')).not.toBeInTheDocument();
});

test('one speaker alone is played from turn to turn, and no further than the last', async () => {
  await openMeeting('Transcript');
  await page.getByTitle('Play only Ann').click();
  const jumps: number[] = [];
  audio().addEventListener('seeking', () => jumps.push(Math.floor(audio().currentTime)));
  await page.getByRole('slider').click();
  await userEvent.keyboard('........');
  await shows('3×');
  // Drops the jumps that the click on the slider caused, so that only those made while playing are
  // counted.
  jumps.length = 0;
  // Words 114 and 115 are Bo's, so playing from here must jump to Ann's next turn, words 116 and
  // 117. That is her last one and ends at 118, where the player has to pause instead of going on
  // into Bo's words 118 and 119.
  audio().currentTime = 114.5;
  await userEvent.keyboard(' ');
  await expect.poll(() => audio().paused && audio().currentTime >= 118).toBe(true);
  expect(jumps).toContain(116);
  await button('3×').click();
  expect(audio().playbackRate).toBe(0.75);
});

test('a meeting that is opened for a place in its recording shows that place', async () => {
  await openMeeting();
  host.files.write('Other.md', '');
  await openText('Other.md');
  // The place is asked for while another note is open, so it must be kept until the meeting is
  // mounted. Word 9 lasts from 9.4 to 10 and so covers 9.5. Mounting the same path once more must
  // not lose the place.
  seekVoice(path, 9.5);
  orvuContent.mount({ path, surface: 'markdown', editable: true });
  await expect.element(page.getByRole('tab', { name: 'Transcript', selected: true }).first()).toBeVisible();
  await expect.poll(currentWord).toBe('w9');
  orvuContent.mount({ path, surface: 'markdown', editable: true });
  await expect.poll(currentWord).toBe('w9');
});

test('the search goes round the turns that match', async () => {
  await openMeeting('Transcript');
  page.getByRole('document', { name: 'Transcript' }).element().focus();
  await userEvent.keyboard('{Control>}f{/Control}');
  // Case is ignored. The text is found in w11 and in w110 to w119, eleven words in six turns, as a
  // turn holds two words: w10 and w11 make one, the other ten words five. Going back from the
  // first match leads round to the sixth.
  await page.getByRole('searchbox').fill('W11');
  await shows('1 / 6');
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}');
  await shows('6 / 6');
  await expect.element(page.getByText('w119')).toBeInViewport();
  expect(document.querySelectorAll('.is-match')).toHaveLength(6);
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => document.querySelector('.is-match')).toBeNull();
});

test('the title renames the file behind its date, unless nothing of it can be a name', async () => {
  await openMeeting();
  // None of these characters can stand in a file name, so the title goes back to the stored one.
  await title().fill('?:.');
  await userEvent.keyboard('{Enter}');
  await expect.element(title()).toHaveValue('Weekly sync');
  await title().fill('Team: sync');
  await userEvent.keyboard('{Enter}');
  // The colon is dropped from the file name but kept in the property, where it forces quotes. The
  // date in front of the name stays.
  await saved(path.replace('Weekly', 'Team')).toBe(
    `---\n${properties.replace('Weekly sync', '"Team: sync"')}---\n${body}`,
  );
  await expect.element(title()).toHaveValue('Team: sync');
  expect(host.files.exists(path)).toBe(false);
});

test('whoever writes in a meeting goes on when another program renames it, though the new name comes late', async () => {
  await openMeeting(undefined, `${properties}place: the office\n`);
  const view = currentEditorView();
  const text = host.files.read(path);
  // Another program's rename reaches the app as a removal and, some time later, a new file with
  // the same text. In between, the meeting must stay on screen. That the view is the same object
  // at the end proves that the editor was not built anew.
  host.files.remove(path);
  await expect.poll(() => isMeetingPath(path)).toBe(false);
  await expect.element(title()).toBeVisible();
  const renamed = path.replace('Weekly', 'Team');
  host.files.write(renamed, text);
  await expect.poll(() => activeDocumentPath.value).toBe(renamed);
  await expect.element(title()).toBeVisible();
  expect(currentEditorView()).toBe(view);
});

test('a title whose file the host does not rename goes back', async () => {
  await openMeeting();
  host.fail('movePath', 'ORVU_ERROR: locked');
  await title().fill('Other');
  await userEvent.keyboard('{Enter}');
  await saved().toBe(`---\n${properties}---\n${body}`);
  await expect.element(title()).toHaveValue('Weekly sync');
});

test('a speaker is renamed by the engine, whose failure is told; two are joined only when that is meant', async () => {
  await openMeeting('Transcript');
  const rename = async (from = 'Ann', to = 'Anna') => {
    await button(from).first().click();
    await menuItem('Rename in this meeting').click();
    await page.getByRole('textbox', { name: 'Name', exact: true }).fill(to);
    await button('Rename').click();
  };
  host.answer('host.voiceRequest', () => ({ ok: false, error: { code: 'busy', detail: 'Try later' } }));
  await rename();
  await shows('Try later');
  // Takes back the "busy" answer, so that the next rename gets through.
  host.reset();
  await rename();
  await expect.element(button('Anna').first()).toBeVisible();
  await rename('Anna', 'Bo');
  await button('Cancel').click();
  await rename('Anna', 'Bo');
  await button('Join').click();
  await expect.element(button('Anna')).not.toBeInTheDocument();
});

test('subtitles are saved beside the recording, an earlier text of theirs goes to the trash, and "Open as note" leaves the plain note', async () => {
  host.files.write('Audio/2024-05-02 Weekly sync.srt', 'corrected');
  await openMeeting();
  await button('More').first().click();
  await menuItem('Export transcript').click();
  await menuItem('SRT').click();
  await saved('Audio/2024-05-02 Weekly sync.srt').toMatch(/^1\n00:00:00,400 --> 00:00:02,000\nAnn: w0 w1\n/);
  await shows(/The earlier one is in the trash/);
  await button('More').first().click();
  await menuItem('Open as note').click();
  await expect.element(title()).not.toBeInTheDocument();
  await expect.element(textbox()).toHaveTextContent('mine');
});

test('a template that is refused is told, and the stored one comes back', async () => {
  for (const name of ['General', 'Lecture']) host.files.write(`templates/meetings/${name}.md`, '');
  await openMeeting();
  const template = page.getByRole('combobox', { name: 'Template' });
  // The test counts on this failure being used up by one call: the second choice of "Lecture" is
  // saved without a reset in between.
  host.fail('propSet', 'The disk is full');
  await template.selectOptions('Lecture');
  await shows('The disk is full');
  await expect.element(template).toHaveValue('General');
  await template.selectOptions('Lecture');
  await saved().toContain('template: Lecture');
});

test('what is broken is named, and the rest of the meeting shows', async () => {
  host.files.write('Audio/a.json', '{"version": 1, "wor');
  // Three faults at once: a recording without an address, a list where a duration belongs, and a
  // timing file that breaks off. With no times to read, the transcript comes from the note's own
  // text.
  await openMeeting('Transcript', `${properties.replace('a.wav', 'gone.wav')}duration: [long]\nvoice_status: failed\n`);
  await shows("The recording can't be played: Audio/gone.wav");
  await shows("The times of the words can't be read: Audio/a.json");
  await shows("Properties that can't be read: duration");
  await shows('Something went wrong with this meeting.');
  await expect.element(page.getByRole('document').getByText('From the note.')).toBeVisible();
});

test('without a recording, a press on a word does not open the meeting anew', async () => {
  await openMeeting('Transcript', properties.replace('audio: Audio/a.wav\n', ''));
  await shows('No recording kept for this meeting.');
  // The words still come from the timing file, whose property is kept. The match must be exact, or
  // w20 would fit as well.
  await page.getByText('w2', { exact: true }).click();
  expect(host.events.all.map(({ name }) => name)).not.toContain('navigate');
});

test('what is typed while the engine marks a moment and stops is kept', async () => {
  await openMeeting();
  await voiceHost.control({ t: 'meeting-start' });
  await expect.poll(() => isMeetingPath(meetingState.value.path ?? '')).toBe(true);
  path = meetingState.value.path ?? '';
  host.files.write(path, host.files.read(path).replace('## My notes\n', '## My notes\nmine\n'));
  await openText(path);
  await page.getByText('mine').click();
  await userEvent.keyboard('{End} too');
  await voiceHost.control({ t: 'meeting-moment', title: null });
  // Typing goes on without waiting for a save, so the engine's changes to the properties meet text
  // that is still being written. Both must be in the file at the end.
  await userEvent.keyboard(' and');
  await voiceHost.control({ t: 'meeting-stop' });
  await userEvent.keyboard(' more');
  await saved().toMatch(
    /voice_status: failed\nmoments:\n {2}- \{t: .*\nduration: \d+\n---\n[\s\S]*\nmine too and more\n/,
  );
});

test('a recording that the note places outside the vault is not exported', async () => {
  await openMeeting(undefined, properties.replace('Audio/a.wav', '../../secret.wav'));
  await button('More').first().click();
  await expect.element(page.getByRole('menuitem', { name: 'Export recording' })).toBeDisabled();
  await userEvent.keyboard('{Escape}');
});

test('a recording shows its clock and what is being said', async () => {
  await openMeeting('Transcript', 'type: meeting\n');
  // The host only takes note of the commands here. What the page shows of the recording comes from
  // the events pushed below, and the Stop button stays until the idle state is pushed.
  host.answer('host.voiceControl', () => null);
  await host.push('voiceEvent', { t: 'meeting-started', path });
  await host.push('voiceEvent', { t: 'state', what: 'meeting', state: 'listening', elapsed_ms: 65_000 });
  // Committed text adds up from event to event, so the first sentence must still be there after
  // the second has come.
  for (const committed of ['Good morning.', 'All here?']) {
    await host.push('voiceEvent', { t: 'partial', what: 'meeting', committed, tentative: 'then let' });
    await shows(committed);
  }
  for (const text of ['Good morning.', 'then let', '1:05', "Let everyone know you're recording."]) await shows(text);
  await button('Stop').click();
  expect(host.calls.findLast(({ method }) => method === 'host.voiceControl')?.args).toEqual([{ t: 'meeting-stop' }]);
  await host.push('voiceEvent', { t: 'state', what: 'meeting', state: 'idle', elapsed_ms: 0 });
  await expect.element(button('Stop')).not.toBeInTheDocument();
});
