import '../support/middayClock';
import { afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import type { VoiceMessage } from '../../src/bridge/records/voice';
import { addDays, localDateTime, todayIso } from '../../src/shared/dates/days';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { closeOverlays } from '../../src/shell/overlays';
import { openAppLink } from '../../src/state/appLinks';
import { askMeetings, closeAsk, currentAsk, defaultAskScope } from '../../src/voice/ask/ask';
import { deleteMeeting, deleteRecording } from '../../src/voice/commands/deleteMeeting';
import { transcribeVaultFile } from '../../src/voice/commands/transcribe';
import { liveTranscript, meetingState, voiceLevels } from '../../src/voice/engine/voiceState';
import { checkAutoRecord, upcomingRecordable } from '../../src/voice/meetingIndex/autoRecord';
import { meetings } from '../../src/voice/meetingIndex/meetings';
import { parseSeekLink, registerSeekPlayer, seekLink } from '../../src/voice/meetingIndex/seekLinks';
import { startPage } from '../support/testPage';
import '../../src/design/sheets/app.css';

beforeAll(() => {
  startPage();
  document.getElementById('surface')?.style.setProperty('height', '100vh');
});
afterEach(() => {
  closeOverlays();
  closeAsk();
  dismissToast();
  host.reset();
});

const today = todayIso();
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const texts = (selector: string) => [...document.querySelectorAll(selector)].map((element) => element.textContent);
const titles = () => texts('.orvu-voice-row-title > bdi');
const note = (properties: string, body = '') => `---\ntype: meeting\n${properties}\n---\n${body}`;

/** Shows a page over exactly these meetings, which lie in the folder "m". */
async function show(view: string, notes: Readonly<Record<string, string>>): Promise<void> {
  if (host.files.exists('m')) host.files.remove('m');
  await expect.poll(() => meetings.value.length).toBe(0);
  for (const [name, text] of Object.entries(notes)) host.files.write(`m/${name}.md`, text);
  await expect.poll(() => meetings.value.length).toBe(Object.keys(notes).length);
  orvuContent.mount({ path: view, surface: 'voice', editable: true });
  await expect.element(page.getByRole('heading', { level: 2 })).toBeInTheDocument();
}

const three = {
  Roof: note(
    `start: ${today}T00:01\nduration: "3900"\nattendees: ["[[Ines|I]]", Bo, C, D, E]\nsource: call`,
    '- [ ] a',
  ),
  'sub/Seeds': note(`start: ${addDays(today, -1)}T09:00\nattendees: Bo\nmoments: [{t: "75"}, {title: x}]`),
  Old: note('start: 2020-01-01\nduration: 1:30\nvoice_status: failed', '**Ines** · 0:00:01\n'),
};

/** Keeps each request to the engine until the test answers it. */
function holdRequests() {
  const asked: { readonly message: VoiceMessage; readonly answer: (data: unknown) => void }[] = [];
  host.answer(
    'host.voiceRequest',
    (message: VoiceMessage) =>
      new Promise((resolve) => asked.push({ message, answer: (data) => resolve({ ok: true, data }) })),
  );
  return asked;
}

test('the home lists meetings by day, and chips and search narrow both the list and a question', async () => {
  await show('meetings', three);
  expect(texts('.orvu-voice-dayrow').slice(0, 2)).toEqual(['Today', 'Yesterday']);
  expect(texts('.orvu-voice-row')).toEqual(['RoofIBC+21h 05mcall1', 'SeedsB1', 'Oldfailed']);
  await button('People ▾').click();
  await page.getByText('Bo (2)').click();
  await expect.poll(titles).toEqual(['Roof', 'Seeds']);
  await page.getByRole('searchbox').fill(' ine');
  await expect.poll(titles).toEqual(['Roof']);
  const asked = holdRequests();
  await page.getByPlaceholder('Ask about your meetings…').fill('Why?');
  await userEvent.keyboard('{Enter}');
  await expect
    .poll(() => asked[0]?.message.scope)
    .toEqual({ ...defaultAskScope, people: ['Bo'], paths: ['m/Roof.md'] });
  await expect.element(page.getByRole('dialog', { name: 'Ask about your meetings' })).toBeVisible();
  expect([orvuContent.dismissOverlay(), currentAsk.value]).toEqual([true, null]);
});

test.each([
  ['2026-03-02T10:00:30Z', Date.UTC(2026, 2, 2, 10, 0, 30)],
  ['2026-03-02T10:00:00.000+02:00', Date.UTC(2026, 2, 2, 8)],
  ['2026-03-02 10:00', new Date(2026, 2, 2, 10).getTime()],
  ['2026-03-02', new Date(2026, 2, 2).getTime()],
  ['in week 2', null],
])('a meeting of "%s" began then', async (start, time) => {
  await show('meetings', { One: note(`start: ${start}`) });
  expect(meetings.value.map((meeting) => meeting.start)).toEqual([time]);
});

test('the keys that scroll reach a page that was just opened, and leave the focus where it is', async () => {
  const notes = Array.from({ length: 60 }, (_, nth) => [`Talk ${nth}`, note(`start: ${today}T08:00`)]);
  await show('meetings', Object.fromEntries(notes));
  const list = document.querySelector('.orvu-voice-view');
  await expect.poll(() => list?.scrollHeight).toBeGreaterThan(innerHeight);
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  await userEvent.keyboard('{PageDown}');
  expect(list?.scrollTop).toBeGreaterThan(innerHeight / 2);
  await userEvent.keyboard('{Home}');
  expect(list?.scrollTop).toBe(0);
  expect(document.activeElement).toBe(document.body);
});

test('"back" finds the list of meetings as it was left, and whoever opens it anew finds all', async () => {
  await show('meetings', three);
  await page.getByRole('searchbox').fill('see');
  await expect.poll(titles).toEqual(['Seeds']);
  const view = orvuContent.viewState();
  const open = (view?: string) => orvuContent.mount({ path: 'meetings', surface: 'voice', editable: true, view });
  open();
  await expect.poll(titles).toEqual(['Roof', 'Seeds', 'Old']);
  open(view);
  await expect.poll(titles).toEqual(['Seeds']);
});

test('a person has a page of their own, which "back" leaves; a long press opens a menu only on a meeting', async () => {
  await show('people', three);
  await page.getByRole('button', { name: /Bo/ }).click({ button: 'right' });
  expect(page.getByRole('menu').elements()).toEqual([]);
  const told = host.events.next('navigate');
  await page.getByRole('button', { name: /Bo/ }).click();
  expect(await told).toEqual({ target: 'person:Bo', kind: 'voice' });
  await show('meetings', three);
  await button('Roof').click({ button: 'right' });
  await expect.element(page.getByRole('menu').getByText('Rename')).toBeVisible();
});

test.each([
  ['person:Ines', ['Roof', 'Old']],
  ['folder:m/sub', ['Seeds']],
  ['folder:m/su', []],
  ['attention', ['Old']],
  ['voice-notes', []],
  ['calendar', ['Roof', 'Seeds', 'Old']],
])('the view %s lists its meetings', async (view, expected) => {
  await show(view, three);
  await expect.poll(titles).toEqual(expected);
});

test('a long list draws only what is near the screen, and keeps its height', async () => {
  const notes = Array.from({ length: 300 }, (_, index) => [
    `n${index}`,
    note(`start: ${addDays('2021-01-01', -(index >> 1))}`),
  ]);
  await show('folder:m', Object.fromEntries(notes));
  const view = document.querySelector('.orvu-voice-view') as HTMLElement;
  await expect.poll(titles).toContain('n0');
  const height = view.scrollHeight;
  view.scrollTop = height;
  await expect.poll(titles).toContain('n299');
  expect(titles().length).toBeLessThan(50);
  expect(view.scrollHeight).toBeCloseTo(height, -1);
});

test('a moment opens its meeting, whose player then stands there; a link plays an open one', async () => {
  await show('moments', three);
  const opened = host.events.next('navigate');
  await button('Seeds @ 1:15').click();
  expect(await opened).toEqual({ target: 'm/sub/Seeds.md', kind: 'note' });
  const seeks: unknown[] = [];
  onTestFinished(registerSeekPlayer('m/sub/Seeds.md', { seek: (...seek) => seeks.push(seek) }));
  openAppLink(seekLink(12.6), 'm/sub/Seeds.md');
  expect(seeks).toEqual([
    [75, false],
    [13, true],
  ]);
  expect(parseSeekLink(seekLink(-4, 'a #&.md'))).toEqual({ t: 0, path: 'a #&.md' });
  for (const rest of ['', 'x?t=1', '?t=-1', '?t=x']) expect(parseSeekLink(`orvu://voice/seek${rest}`)).toBeNull();
});

test('action items are the open tasks that the section links', async () => {
  host.files.write('tasks/Call.md', '---\ntype: task\nstatus: todo\n---\n');
  host.files.write('tasks/Paid.md', '---\ntype: task\nstatus: done\n---\n');
  await show('action-items', {
    A: note('start: 2020-01-02', '## Action items\n[[call|x]] [[Paid]] [[A]]\n## Else\n[[Call]]'),
    B: note('start: 2020-01-01', '## Action items\n[[Later#soon]]'),
  });
  await expect.poll(() => texts('.orvu-task-nav-line')).toEqual(['CallA']);
  host.files.write('tasks/Later.md', '---\ntype: task\nstatus: todo\n---\n');
  await expect.poll(() => texts('.orvu-task-nav-line')).toEqual(['CallA', 'LaterB']);
});

test('only the newest question is answered, and its answer is saved under a free name', async () => {
  await show('meetings', three);
  const asked = holdRequests();
  const asking = ['First', 'What/ did we decide about Q3?'].map((question) => askMeetings(question, defaultAskScope));
  await expect.poll(() => asked.length).toBe(2);
  for (const [index, { message }] of [...asked.entries()].reverse())
    await host.push('voiceEvent', { t: 'progress', req: message.req, done: 0, total: 0, label: `so far ${index}` });
  expect(currentAsk.value?.answer).toBe('so far 1');
  asked[1]?.answer({ answer: 'Tiles. ', citations: [{ path: 'm/Roof', t: 3725 }] });
  asked[0]?.answer({ answer: 'Late', citations: [] });
  await Promise.all(asking);
  await expect.element(button('Roof @ 1:02:05')).toBeInTheDocument();
  await button('Save as note').click();
  await button('Save as note').click();
  expect(host.files.read(`meetings/Ask ${today} What did we decide about (2).md`)).toBe(
    '# What/ did we decide about Q3?\n\nTiles.\n\n## Sources\n\n- [[m/Roof]] @ 62:05\n',
  );
});

test('without an engine, asking and transcribing say so', async () => {
  await askMeetings('Why?', defaultAskScope);
  expect(currentAsk.value?.error).toMatch(/^Ask needs a summary engine/);
  await transcribeVaultFile('a.MP3');
  expect(currentToast.value).toMatchObject({ text: "Voice isn't running.", tone: 'error' });
});

test('a transcription that ends late opens its meeting only where nobody has gone on', async () => {
  await show('meetings', three);
  const asked = holdRequests();
  const opened = () => host.events.all.filter(({ name }) => name === 'navigate').length;
  const before = opened();
  const first = transcribeVaultFile('a.mp3');
  await expect.poll(() => asked.length).toBe(1);
  asked[0]?.answer({ path: 'm/Roof.md' });
  await first;
  expect(opened()).toBe(before + 1);
  const second = transcribeVaultFile('a.mp3');
  await expect.poll(() => asked.length).toBe(2);
  orvuContent.mount({ path: 'people', surface: 'voice', editable: true });
  asked[1]?.answer({ path: 'm/Roof.md' });
  await second;
  expect(opened()).toBe(before + 1);
  expect(currentToast.value).toMatchObject({ text: 'Transcribed Roof', action: { label: 'Open' } });
});

test('deleting takes sound and timing along, but no other file that a note names', async () => {
  for (const path of ['a.opus', 'a.json', 'diary.md']) host.files.write(path, 'x');
  await show('meetings', {
    A: note('audio: "[[a.opus]]"\ntiming: a.json', 'Text'),
    B: note('audio: diary.md\ntiming: diary.md'),
  });
  await Promise.all([deleteRecording('m/A.md'), button('Delete recording').click()]);
  expect(host.files.read('m/A.md')).toBe(note('timing: a.json', 'Text'));
  expect(['a.opus', 'a.json'].filter(host.files.exists)).toEqual(['a.json']);
  for (const path of ['m/A.md', 'm/B.md']) await Promise.all([deleteMeeting(path), button('Delete meeting').click()]);
  expect(['a.json', 'diary.md', 'm/A.md', 'm/B.md'].filter(host.files.exists)).toEqual(['diary.md']);
  expect(currentToast.value?.text).toMatch(/^diary.md stays in the vault/);
});

test('deleting a copy of a meeting leaves it its sound, and what was deleted can be put back', async () => {
  for (const path of ['a.ogg', 'a.json']) host.files.write(path, 'x');
  const text = note('title: A\naudio: "[[a.ogg]]"\ntiming: a.json', 'Text');
  await show('meetings', { A: text, 'A copy': text });
  const there = () => ['a.ogg', 'a.json', 'm/A.md', 'm/A copy.md'].filter(host.files.exists);
  await Promise.all([deleteMeeting('m/A copy.md'), button('Delete meeting').click()]);
  expect(there()).toEqual(['a.ogg', 'a.json', 'm/A.md']);
  await Promise.all([deleteRecording('m/A.md'), button('Delete recording').click()]);
  expect(there()).toEqual(['a.json', 'm/A.md']);
  currentToast.value?.action?.run();
  expect(host.files.read('m/A.md')).toBe(text);
  await expect.poll(() => meetings.value.length).toBe(1);
  host.before('trash', () => host.before('trash', () => host.fail('trash', 'ORVU_ERROR: the disk is full')));
  await Promise.all([deleteMeeting('m/A.md'), button('Delete meeting').click()]);
  expect([there(), currentToast.value?.tone]).toEqual([['a.json', 'm/A.md'], 'error']);
  currentToast.value?.action?.run();
  await Promise.all([deleteMeeting('m/A.md'), button('Delete meeting').click()]);
  expect(there()).toEqual([]);
  currentToast.value?.action?.run();
  expect(there()).toEqual(['a.ogg', 'a.json', 'm/A.md']);
});

test('the end of a recording clears the levels, but not the words of another', async () => {
  await host.push('voiceEvent', { t: 'partial', what: 'dictation', committed: 'a', tentative: 'b' });
  await host.push('voiceEvent', { t: 'level', me: [9], them: null });
  await host.push('voiceEvent', { t: 'state', what: 'meeting', state: 'idle', elapsed_ms: 0 });
  expect([liveTranscript.value?.committed, voiceLevels.value.me]).toEqual(['a', []]);
});

test('events are offered once when they are near, and a switch that is refused goes back', async () => {
  const event = (more: string) => `---\nstart: ${today}T10:00\nend: ${today}T11:00\n${more}\n---\n`;
  for (const mode of ['ask', 'always', 'never'])
    host.files.write(`calendar/${mode}.md`, event(`voice_record: ${mode}`));
  await show('meetings', three);
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const offersAt = (seconds: number) => {
    const offers: string[] = [];
    vi.setSystemTime(localDateTime(today, '10:00') + seconds * 1000);
    checkAutoRecord(({ title, auto }) => offers.push(`${title} ${auto}`));
    return offers;
  };
  expect([-90, -60, -30, 0, 30].map(offersAt)).toEqual([[], ['ask false'], [], ['always true'], []]);
  const toggle = page.getByLabelText('Auto-record').first();
  host.fail('propSet', 'ORVU_ERROR: no');
  await toggle.click();
  await expect.element(toggle).toBeChecked();
  await toggle.click();
  expect(host.files.read('calendar/always.md')).toBe(event('voice_record: ask'));
  offersAt(3601);
  expect(upcomingRecordable.value).toEqual([]);
});

test('of the events that come up, those of tomorrow say so', async () => {
  for (const day of [today, addDays(today, 1)])
    host.files.write(`calendar/${day}.md`, `---\nstart: ${day}T23:58\nend: ${day}T23:59\n---\n`);
  await show('meetings', three);
  const times = [expect.stringMatching(/^\d/), expect.stringMatching(/^Tomorrow \d/)];
  await expect.poll(() => texts('.orvu-voice-event time')).toEqual(times);
});

test('meetings and voice notes are recorded from the menu, and stopped where it says so', async () => {
  await show('meetings', {});
  await button('Record').click();
  await page.getByText('Record a meeting').click();
  await expect.element(button(/^Recording now · /)).toBeInTheDocument();
  await button('Record').click();
  await page.getByText('Stop recording').click();
  await expect.poll(() => [meetingState.value.state, texts('.orvu-voice-badge')]).toEqual(['idle', ['failed']]);
  await button('Record').click();
  await page.getByText('Record a voice note').click();
  await expect.element(button(/^Recording now · /)).toBeInTheDocument();
  await button('Stop').click();
  await expect.element(button(/^Recording now · /)).not.toBeInTheDocument();
});
