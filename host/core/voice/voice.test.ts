/*
 * Tests the voice methods through a whole host on files in memory, calling them by name as a page
 * does. Each test opens a host of its own with the files it needs, sends messages, and then checks
 * the answers or the text of the files.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { todayIso } from '../../../src/shared/dates/days';
import { createHost } from '../createHost';
import type { Json, SetUpArea } from '../host';
import { memoryFiles } from '../memoryFiles';
import { dictationsPath } from './history';

function open(texts: Readonly<Record<string, string>> = {}) {
  const files = memoryFiles();
  for (const [path, text] of Object.entries(texts)) files.write(path, new TextEncoder().encode(text));
  const host = createHost(files);
  const connect = (notSetUp: SetUpArea[] = []) => host.connect(null, () => {}, false, notSetUp);
  const page = connect();
  return {
    page,
    connect,
    // Decodes the stored bytes directly, so line ends and spacing are compared exactly.
    read: (path: string) => new TextDecoder().decode(files.read(path)),
    control: (t: string) => page.call('host.voiceControl', [{ t }]),
    ask: (message: Json) => page.call('host.voiceRequest', [message, 1000]),
  };
}

test('a recording counts without its pauses, follows its note when that moves, and ends as failed', () => {
  // Only `Date` is faked, so the recorder's clock stands still until `after` moves it.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 5, 10, 0) });
  onTestFinished(() => void vi.useRealTimers());
  const { page, read, control } = open({ '.orvu/preferences.json': '{"meetingsFolder":"calls"}' });
  const after = (seconds: number, t: string) => {
    vi.setSystemTime(Date.now() + seconds * 1000);
    control(t);
  };
  // 12 and 3 seconds run before the pause, 5 and 10 after it. That puts the moments at 12 and 15 +
  // 5 = 20 and the duration at 30; the 100 seconds of the pause don't count.
  control('meeting-start');
  after(12, 'meeting-moment');
  after(3, 'meeting-pause');
  // Both folder and name change, and the recorder is paused, so only the properties can lead it to
  // the note.
  page.call('movePath', ['calls/2026-03-05 Meeting.md', 'Roof.md']);
  after(100, 'meeting-resume');
  after(5, 'meeting-moment');
  after(10, 'meeting-stop');
  expect(read('Roof.md')).toContain(
    'start: 2026-03-05T10:00\nvoice_status: failed\nmoments:\n  - {t: 12, d: 0, title: ""}\n  - {t: 20, d: 0, title: ""}\nduration: 30\n',
  );
  expect(page.call('host.voiceSnapshot', [])).toMatchObject({ meeting: { state: 'idle', path: null } });
});

test('a moment changes only its own lines, and a recording whose note is gone takes no other', () => {
  // Looks like a note under recording, though no recorder has it.
  const stale = '---\ntype: meeting\nvoice_status: recording\n---\n';
  const { page, read, control } = open({ 'old.md': stale });
  control('meeting-start');
  const path = `meetings/${todayIso()} Meeting.md`;
  // Parsing and writing these properties anew would show: the number is too large for a JavaScript
  // number to hold exactly, and the spaces, the list style and the CRLF line ends would be at
  // risk.
  const note = (added: string) => `---\r\nid:   12345678901234567890\r\ntags:\r\n- a\r\n${added}---\r\n`;
  page.call('write', [path, note('')]);
  control('meeting-moment');
  // The clock is real in this test, so the second is set to 0 before comparing.
  expect(read(path).replace(/t: \d+/, 't: 0')).toBe(note('moments:\r\n  - {t: 0, d: 0, title: ""}\r\n'));
  page.call('trash', [path]);
  // This note has the right properties, but its change comes without a delete of the recorded
  // path, so the recorder must not take it up. The stop then finds no note to write to.
  page.call('write', ['old.md', `${stale}more`]);
  control('meeting-stop');
  expect(read('old.md')).toBe(`${stale}more`);
});

test('those who were not told apart get a name too', () => {
  // One word has the number 1 and one has none. The latter gets the highest number plus one, which
  // is 2, and the new name goes to that number.
  const words = [1, null].map((spk) => ({ w: 'Hi', s: 1, e: 2, spk }));
  const { read, ask } = open({ 'm.md': '---\ntiming: m.json\n---\n', 'm.json': JSON.stringify({ words }) });
  ask({ t: 'speakers-rename', path: 'm.md', from: 'Speaker', to: 'Bo' });
  expect(JSON.parse(read('m.json'))).toMatchObject({ speakers: { 2: 'Bo' }, words: [{ spk: 1 }, { spk: 2 }] });
});

test('a speaker is renamed in the transcript and the timing file, and nowhere else', () => {
  // The same turn also stands under "My notes", where it must keep the old name.
  const note = (name: string) =>
    `---\r\ntiming: "[[m.json]]"\r\n---\r\n## My notes\r\n**Speaker 2** · said\r\n## Transcript\r\n**${name}** · 0:00:01\r\nHi\r\n`;
  const timing = { version: 1, speakers: { 1: 'Bo' }, words: [{ w: 'Hi', s: 1, e: 2, spk: 2 }] };
  const { read, ask } = open({ 'm.md': note('Speaker 2'), 'm.json': JSON.stringify(timing) });
  // `$&` would insert the matched text if the name were used as a replacement pattern, and the
  // line break would tear the turn's line apart. The name has to arrive as `A$& B`.
  expect(ask({ t: 'speakers-rename', path: 'm.md', from: 'Speaker 2', to: 'A$&\nB' })).toMatchObject({ ok: true });
  expect(read('m.md')).toBe(note('A$& B'));
  // Number 2 had no name in the file, so it was found by its fallback, `Speaker 2`.
  expect(JSON.parse(read('m.json'))).toEqual({ ...timing, speakers: { 1: 'Bo', 2: 'A$& B' } });
  expect(ask({ t: 'speakers-rename', path: 'gone.md', from: 'a', to: 'b' })).toMatchObject({ ok: false });
  expect(ask({ t: 'summarize', path: 'm.md' })).toEqual({ ok: false, error: { code: 'engine_unavailable' } });
});

test('the history is searched, newest first, without what was deleted or is broken', () => {
  const entries = [1, 2, 3].map((at) => ({ id: `d${at}`, at, text: `Pears ${at}` }));
  // The last two are broken: one lacks text and time, the other isn't an object.
  const { ask } = open({ [dictationsPath]: JSON.stringify({ entries: [...entries, { id: 'x' }, 7] }) });
  ask({ t: 'history-delete', id: 'd2' });
  expect(ask({ t: 'history-list', query: 'pEars' })).toMatchObject({ data: { entries: [{ id: 'd3' }, { id: 'd1' }] } });
  expect(ask({ t: 'history-list', query: 'plums' })).toMatchObject({ data: { entries: [] } });
  expect(open().ask({ t: 'history-list' })).toEqual({ ok: true, data: { entries: [] } });
});

test('a page before the setup has settings of its own, and a person once a vault is named', () => {
  const { page, connect } = open();
  const fresh = connect(['voice']);
  // Null because no vault is named yet; the call below names one, and the person appears in its
  // answer.
  expect(fresh.call('host.voiceGetPerson', [])).toBeNull();
  expect(fresh.call('host.voiceSetDevice', [{ voiceVault: { id: 'v', root: '/v' }, micId: 'm' }])).toMatchObject({
    device: { setupDone: false, micId: 'm' },
    person: { dictionary: [] },
  });
  // The other page still has the shared settings, untouched by the new microphone.
  expect(page.call('host.voiceGetDevice', [])).toMatchObject({ setupDone: true, micId: null });
});
