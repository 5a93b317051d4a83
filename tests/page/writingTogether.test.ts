import '../support/fakeTimers';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import * as Y from 'yjs';
import { host } from '../support/pageHost';
import { toBase64 } from '../../host/core/base64';
import type { Json } from '../../host/core/host';
import { PeerPage, pass } from '../support/peerPages';
import { plainPeer } from '../support/plainPeer';
import { SeededRandom } from '../support/seededRandom';
import { sharedFolderFiles } from '../support/sharedFolderFiles';

let ines: PeerPage;
let tomas: PeerPage;
/** Tomas again, on another device. */
let tablet: PeerPage;
let notes = 0;

vi.setConfig({ testTimeout: 240_000 });

beforeAll(async () => {
  for (const [path, text] of sharedFolderFiles) host.files.write(path, text);
  for (const path of ['private.md', 'shared/first.md']) host.files.write(path, 'text');
  [ines, tomas, tablet] = await Promise.all([PeerPage.load('first'), PeerPage.load('second'), PeerPage.load('second')]);
  for (const page of [ines, tomas, tablet]) page.start();
  await pass(1000);
  // The first session of a page waits for its script, in real time.
  for (const page of [ines, tomas, tablet]) await loadCoediting(page);
}, 240_000);

beforeEach(async () => {
  for (const page of [ines, tomas, tablet]) {
    page.lagMs = 0;
    page.confirmationsToLose = 0;
    page.failing.clear();
    page.show('private.md');
  }
  await pass(1000);
});

async function loadCoediting(page: PeerPage): Promise<void> {
  let hasJoined = false;
  const watcher = host.connectAnother('first', (_, event) => {
    hasJoined ||= Object(event).type === 'eph';
  });
  await watcher.request('host.liveDocJoin', ['shared/first.md']);
  page.show('shared/first.md');
  while (!hasJoined) {
    await new Promise(requestAnimationFrame);
    await pass(50);
  }
  watcher.close();
  page.show('private.md');
  await pass(1000);
}

/** A new shared note, opened by these pages at the same moment. */
async function together(text: string, pages = [ines, tomas]): Promise<string> {
  const path = `shared/${++notes}/note.md`;
  host.files.write(path, text);
  await pass(100);
  for (const page of pages) page.show(path);
  await pass(5000);
  return path;
}

function copiesOf(path: string): string[] {
  const told = [ines, tomas, tablet]
    .flatMap(({ events }) => events)
    .map(({ payload }) => String(Object(payload).message));
  const named = told.filter((message) => message.startsWith(path)).map((message) => / is in (.+)$/.exec(message)?.[1]);
  return [...new Set(named)].flatMap((copy) => (copy ? host.files.read(copy) : []));
}

function press(page: PeerPage, key: string): void {
  page.view.contentDOM.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
}

const undo = (page: PeerPage) => page.insides.orvuContent.command('undo');

test('edits reach the others before any save, undo takes back only one’s own, line ends and mark stay', async () => {
  const path = await together('\uFEFFone\r\ntwo\r\n');
  ines.typeAfter('one', ' Ines');
  tomas.typeAfter('two', ' Tomas');
  await pass(100);
  expect([ines.text, tomas.text]).toEqual(Array(2).fill('\uFEFFone Ines\r\ntwo Tomas\r\n'));
  expect([undo(ines), undo(ines)]).toEqual([true, false]);
  await pass(2000);
  expect([tomas.text, host.files.read(path)]).toEqual(Array(2).fill('\uFEFFone\r\ntwo Tomas\r\n'));
});

test('who opens a note that others write in, types, and pauses keeps the word in its place, without a copy', async () => {
  const path = await together('one\n', [ines]);
  ines.lagMs = tomas.lagMs = 100;
  tomas.show(path);
  await pass(150);
  tomas.typeAfter('one', ' two');
  for (let ms = 0; ms < 2000; ms += 50) {
    await pass(50);
    expect(tomas.text, `after ${ms} ms`).toBe('one two\n');
  }
  expect([ines.text, host.files.read(path)]).toEqual(Array(2).fill('one two\n'));
  expect(copiesOf(path)).toEqual([]);
});

test.each([0, 100, 500])(
  'two who type at one place as a note opens get no copy (news late by %i ms)',
  async (lagMs) => {
    const path = `shared/${++notes}/note.md`;
    host.files.write(path, 'We meet\n\nend\n');
    await pass(100);
    for (const page of [ines, tomas]) {
      page.lagMs = lagMs;
      page.show(path);
    }
    for (let letters = 1; letters <= 7; letters++) {
      const wordOf = (typed: string) =>
        [`We meet${typed.slice(0, letters - 1)}`, typed.slice(letters - 1, letters)] as const;
      ines.typeAfter(...wordOf(' at ten'));
      await pass(30);
      tomas.typeAfter(...wordOf(' by bus'));
      await pass(30);
    }
    await pass(10_000);
    expect([ines.text, tomas.text]).toEqual(Array(2).fill(host.files.read(path)));
    expect(ines.text).toMatch(/^We meet( at ten by bus| by bus at ten)\n\nend\n$/);
    expect(copiesOf(path)).toEqual([]);
  },
);

test.each([
  ['tapped', 0, '\n'],
  ['tapped', 100, '\r\n'],
  ['tapped', 300, '\n'],
  ['written', 0, '\n'],
  ['written', 300, '\r\n'],
])(
  'a line that is begun behind a word that another is writing leaves it whole (%s there, news late by %i ms, ends %j)',
  async (how, lagMs, lineEnd) => {
    await together(`the fi${lineEnd}${lineEnd}end${lineEnd}`);
    (how === 'written' ? tomas : ines).typeAfter('the fi', 'r');
    await pass(100);
    if (how === 'tapped') tomas.view.dispatch({ selection: { anchor: 'the fir'.length } });
    ines.lagMs = tomas.lagMs = lagMs;
    for (const [at, letter] of [...'st speaker'].entries()) {
      ines.typeAfter(`the fir${'st speaker'.slice(0, at)}`, letter);
      await pass(80);
      if (at === 4) press(tomas, 'Enter');
      if (at > 4) tomas.view.dispatch(tomas.view.state.replaceSelection('hello'.charAt(at - 5)));
    }
    await pass(5000);
    const typed = ['the first speaker', 'hello', '', 'end', ''].join(lineEnd);
    expect([ines.text, tomas.text]).toEqual(Array(2).fill(typed));
  },
);

test('who mends a slip behind which another writes on hits the own place', async () => {
  await together('milkk\n');
  tomas.view.dispatch({ selection: { anchor: 5 } });
  ines.typeAfter('milkk', ' and tea');
  await pass(100);
  press(tomas, 'Backspace');
  await pass(100);
  expect([ines.text, tomas.text]).toEqual(Array(2).fill('milk and tea\n'));
});

test.each([50, 300])(
  'words that two put behind the same one as a note opens come after it (news late by %i ms)',
  async (lagMs) => {
    const path = `shared/${++notes}/note.md`;
    host.files.write(path, 'one\n\ntwo\n');
    await pass(100);
    ines.lagMs = tomas.lagMs = lagMs;
    tomas.show(path);
    await pass(200);
    ines.show(path);
    await pass(150);
    ines.typeAfter('one', ' Ines');
    await pass(750);
    tomas.typeAfter('one', ' Tomas');
    await pass(10_000);
    expect(ines.text).toMatch(/^one( Ines Tomas| Tomas Ines)\n\ntwo\n$/);
    expect([tomas.text, host.files.read(path)]).toEqual(Array(2).fill(ines.text));
  },
);

test('a change of the file that all find at once stands once', async () => {
  const path = await together('one\ntwo\n', [ines, tomas, tablet]);
  host.files.write(path, 'one\nnew\ntwo\nend');
  await pass(2000);
  expect([ines.text, tomas.text, tablet.text, host.files.read(path)]).toEqual(Array(4).fill('one\nnew\ntwo\nend'));
});

test('changes of the file that each finds at another moment stand once', async () => {
  const path = await together('one\ntwo\n', [ines, tomas, tablet]);
  [ines.lagMs, tomas.lagMs, tablet.lagMs] = [900, 0, 300];
  for (const line of ['a', 'b', 'c']) {
    host.files.write(path, host.files.read(path).replace('two', `${line}\ntwo`));
    await pass(400);
  }
  await pass(10_000);
  expect([ines.text, tomas.text, tablet.text, host.files.read(path)]).toEqual(Array(4).fill('one\na\nb\nc\ntwo\n'));
});

test('a save that is found seconds before its edits arrive stands once', async () => {
  const path = await together('one\n\ntwo\n');
  tomas.lagMs = 3000;
  ines.typeAfter('one', ' Ines');
  await pass(500);
  tomas.typeAfter('two', ' Tomas');
  await pass(10_000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one Ines\n\ntwo Tomas\n'));
});

test.each([
  ['told to save', () => ines.insides.orvuContent.flush()],
  ['hidden', () => ines.document.defaultView?.dispatchEvent(new Event('pagehide'))],
])('a page that is %s adds no letters of others that are still on their way', async (_, leave) => {
  const path = await together('one\n\ntwo\n');
  ines.lagMs = 1000;
  tomas.typeAfter('two', ' Tomas');
  await pass(450);
  ines.typeAfter('one', ' Ines');
  leave();
  expect(host.files.read(path)).toBe('one Ines\n\ntwo Tomas\n');
  tomas.typeAfter('Tomas', 'z');
  await pass(5000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one Ines\n\ntwo Tomasz\n'));
});

test.each([
  [300, 1000, 11],
  [1000, 1000, 16],
  [2500, 0, 23],
])(
  'two who mend slips keep their lines as typed (news late by %i and %i ms, told to save after each %i keys)',
  async (inesLagMs, tomasLagMs, keysBetween) => {
    const path = await together('Ines:\n\nTomas:\n');
    [ines.lagMs, tomas.lagMs] = [inesLagMs, tomasLagMs];
    const lines = new Map([
      [ines, 'Ines:'],
      [tomas, 'Tomas:'],
    ]);
    for (const [at, key] of [...' we meett< at tne<<he hut, then we walx<k to the lale<<ke and swin<m'].entries()) {
      for (const [page, line] of lines) {
        const end = page.text.indexOf(line) + line.length;
        page.view.dispatch({ changes: key === '<' ? { from: end - 1, to: end } : { from: end, insert: key } });
        lines.set(page, key === '<' ? line.slice(0, -1) : line + key);
      }
      if (at % keysBetween === 5) tomas.insides.orvuContent.flush();
      if (at % keysBetween === keysBetween - 1) ines.insides.orvuContent.flush();
      await pass(at % 8 === 7 ? 450 : 80);
    }
    await pass(10_000);
    const typed = `${[...lines.values()].join('\n\n')}\n`;
    expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill(typed));
  },
);

test('one who has fallen silent holds a change of the file up only once', async () => {
  const path = await together('one\n');
  tomas.setOffline(true);
  tomas.failing.add('host.liveDocLeave');
  host.files.write(path, 'one\ntwo\n');
  await pass(6000);
  host.files.write(path, 'one\ntwo\nthree\n');
  await pass(300);
  expect(ines.text).toBe('one\ntwo\nthree\n');
  tomas.failing.clear();
  tomas.setOffline(false);
  await pass(1000);
});

test('words typed as the connection drops are merged when it is back, without a copy', async () => {
  const path = await together('one\n\ntwo\n');
  tomas.typeAfter('one', ' sent');
  await pass(100);
  tomas.typeAfter('sent', ' unsent');
  tomas.setOffline(true);
  ines.typeAfter('two', ' meanwhile');
  await pass(100);
  tomas.setOffline(false);
  await pass(5000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one sent unsent\n\ntwo meanwhile\n'));
  expect(copiesOf(path)).toEqual([]);
});

test.each([false, true])(
  'words that another has taken from the file stand once when their writer is back (as the other one goes: %s)',
  async (isOtherCutOff) => {
    const path = await together('Ines:\n\nTomas:\n');
    tomas.lagMs = 50;
    ines.setOffline(true);
    ines.typeAfter('Ines:', ' one two');
    await pass(460);
    ines.typeAfter('two', ' ');
    tomas.typeAfter('Tomas:', ' four');
    ines.setOffline(false);
    await pass(45);
    tomas.setOffline(isOtherCutOff);
    await pass(2000);
    tomas.setOffline(false);
    ines.typeAfter('two ', 'three');
    await pass(10_000);
    const texts = [ines.text, tomas.text, host.files.read(path)];
    expect(texts).toEqual(Array(3).fill('Ines: one two three\n\nTomas: four\n'));
  },
);

test.each([
  ['2 s', 0, []],
  ['2 s, from the files, too,', 0, ['write', 'readText', 'meta', 'exists', 'conflictSidecar']],
  ['20 s, from the files, too,', 18_000, ['write', 'readText', 'meta', 'exists', 'conflictSidecar']],
])(
  'two who write in one line while one is cut off for %s get no copy, and go on saving',
  async (_, longerMs, failing) => {
    const path = await together('A line.\n');
    tomas.setOffline(true);
    for (const method of failing) tomas.failing.add(method);
    for (const [typed, letter] of [
      ['', ' '],
      [' ', 'o'],
      [' o', 'n'],
      [' on', 'e'],
    ] as const) {
      tomas.typeAfter(`line${typed}`, letter);
      ines.typeAfter(`A${typed}`, letter);
      await pass(450);
    }
    await pass(longerMs);
    tomas.failing.clear();
    tomas.setOffline(false);
    await pass(4000);
    expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('A one line one.\n'));
    expect(copiesOf(path)).toEqual([]);
    expect(tomas.document.body.textContent).not.toContain('Not saved');
  },
);

function replaceIn(page: PeerPage, old: string, typed: string): void {
  const from = page.text.indexOf(old);
  page.view.dispatch({ changes: { from, to: from + old.length, insert: typed }, userEvent: 'input.type' });
}

test('two who change words of one Japanese line while the live connection is away get both', async () => {
  const path = await together('今日は朝から山に登りました。昼ごはんはおにぎりと味噌汁です。\n');
  for (const page of [ines, tomas]) page.setOffline(true);
  await pass(100);
  replaceIn(tomas, '登り', '行き');
  replaceIn(ines, '味噌汁', '味噌汁とお茶');
  await pass(20_000);
  for (const page of [ines, tomas]) page.setOffline(false);
  await pass(10_000);
  const merged = '今日は朝から山に行きました。昼ごはんはおにぎりと味噌汁とお茶です。\n';
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill(merged));
});

test('who comes back from a journey, to a room that began anew, brings new words along and no old ones', async () => {
  const path = await together('We meet at ten.\n\n- bread\n- wine\n\nTomas brings the boat.\n');
  tomas.own.set(path, tomas.text);
  tomas.setOffline(true);
  await pass(1000);
  replaceIn(ines, 'ten', 'eleven');
  replaceIn(ines, '- wine\n', '');
  await pass(2000);
  ines.show('private.md');
  await pass(3000);
  ines.show(path);
  await pass(5000);
  tomas.typeAfter('the boat', ' and a rope');
  await pass(5000);
  tomas.setOffline(false);
  await pass(8000);
  tomas.own.clear();
  const merged = 'We meet at eleven.\n\n- bread\n\nTomas brings the boat and a rope.\n';
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill(merged));
  expect(copiesOf(path)).toEqual([]);
});

test.each([
  ['the file can be reached', false],
  ['the room begins anew', true],
])('a line that both have got through the room, and both go on with, stands once when %s', async (_, isFar) => {
  const path = await together('one\n');
  ines.typeAfter('one\n', '\ntwo three');
  await pass(100);
  if (isFar) setFar(tomas, true);
  else tomas.setOffline(true);
  tomas.typeAfter('three', ' Tomas\n\nfour');
  ines.typeAfter('three', ' Ines\n\nfive');
  await pass(1000);
  if (isFar) ines.show('private.md');
  await pass(1000);
  if (isFar) ines.show(path);
  await pass(20_000);
  setFar(tomas, false);
  await pass(10_000);
  const file = host.files.read(path);
  expect([ines.text, tomas.text]).toEqual([file, file]);
  expect(file.split(/\s+/).toSorted()).toEqual(['Ines', 'Tomas', 'five', 'four', 'one', 'three', 'two']);
});

/** Neither the others nor the files are reached. */
function setFar(page: PeerPage, isFar: boolean): void {
  for (const method of ['write', 'readText', 'meta', 'exists']) {
    if (isFar) page.failing.add(method);
    else page.failing.delete(method);
  }
  page.setOffline(isFar);
}

test('a new item stands once when the one above is emptied far away', async () => {
  const path = await together('- lap\n- negen\n');
  replaceIn(ines, 'negen', 'zonilo');
  await pass(100);
  setFar(tomas, true);
  replaceIn(ines, 'lap', '');
  tomas.typeAfter('zonilo', '\n- tea');
  await pass(700);
  ines.show('private.md');
  await pass(1500);
  ines.show(path);
  await pass(20_000);
  setFar(tomas, false);
  await pass(10_000);
  expect([ines.text, tomas.text]).toEqual(Array(2).fill('- \n- zonilo\n- tea\n'));
});

test('a line that reached one through the file only stands once when both go on with it', async () => {
  const path = await together('one\n');
  setFar(ines, true);
  tomas.typeAfter('one', ' two three');
  await pass(1000);
  setFar(tomas, true);
  tomas.typeAfter('three', ' Tomas');
  setFar(ines, false);
  await pass(10_000);
  ines.typeAfter('three', ' Ines');
  await pass(10_000);
  setFar(tomas, false);
  await pass(10_000);
  expect([ines.text, tomas.text]).toEqual(Array(2).fill(host.files.read(path)));
  expect(ines.text).toMatch(/^one two three( Ines Tomas| Tomas Ines)\n$/);
});

test('a word that another program adds and takes out again stays away after somebody has left', async () => {
  const path = await together('one\n\nend\n');
  tomas.show('private.md');
  await pass(3000);
  for (const text of ['one word\n\nend\n', 'one\n\nend more\n']) {
    ines.own.set(path, text);
    ines.push('applyWatchEvents', [{ type: 'modified', kind: 'modified', path }]);
    await pass(10_000);
  }
  expect(ines.text).toBe('one\n\nend more\n');
});

test('an item that was deleted after somebody left stays when another program brings it back', async () => {
  const path = await together('- eggs\n- bread\n');
  ines.typeAfter('eggs', '\n- milk');
  await pass(3000);
  tomas.show('private.md');
  await pass(3000);
  replaceIn(ines, '- milk\n', '');
  await pass(3000);
  host.files.write(path, '- eggs\n- milk\n- bread\n');
  await pass(10_000);
  expect([ines.text, host.files.read(path)]).toEqual(Array(2).fill('- eggs\n- milk\n- bread\n'));
});

test('a caret stays behind its word when a room that began anew brings words into the lines around it', async () => {
  const path = await together('one\ntwo\nthree\n');
  ines.typeAfter('three', ' four');
  await pass(1000);
  tomas.setOffline(true);
  ines.show('private.md');
  await pass(1000);
  ines.show(path);
  await pass(5000);
  for (const mark of ['one\n', 'one', 'three']) ines.typeAfter(mark, ' Ines ');
  tomas.typeAfter('two', ' Tomas');
  tomas.setOffline(false);
  await pass(8000);
  expect(tomas.text).toContain('Ines two Tomas\n');
  expect(tomas.text.slice(0, tomas.view.state.selection.main.head)).toMatch(/ Tomas$/);
});

test('a word that was saved and replaced before its writer is in the room stays away', async () => {
  const path = await together('one\n', [ines]);
  tomas.lagMs = 2000;
  tomas.show(path);
  await pass(300);
  tomas.typeAfter('one', ' slip');
  await pass(600);
  replaceIn(tomas, 'slip', 'word');
  await pass(30_000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one word\n'));
});

test('who comes back just as the other leaves, who had opened the note anew, has each line once', async () => {
  const path = await together('one\n\ntwo\n');
  ines.typeAfter('one', ' Ines');
  await pass(1000);
  tomas.setOffline(true);
  ines.show('private.md');
  await pass(1000);
  ines.show(path);
  await pass(5000);
  tomas.setOffline(false);
  await pass(60);
  ines.show('private.md');
  await pass(5000);
  expect([tomas.text, host.files.read(path)]).toEqual(Array(2).fill('one Ines\n\ntwo\n'));
});

test('an outdated file of a newcomer goes to a copy, and changes nothing for the others', async () => {
  const [current, outdated] = ['- [x] call Ben\n- bread\n', '- [ ] call Ben\n- bread\n- wine\n'];
  const path = await together(current, [ines]);
  tomas.own.set(path, outdated);
  tomas.show(path);
  await pass(8000);
  tomas.own.clear();
  expect([ines.text, tomas.text, host.files.read(path), ...copiesOf(path)]).toEqual([
    ...Array(3).fill(current),
    outdated,
  ]);
});

test('a word in quotation marks that is typed as a shared note opens stays', async () => {
  const path = await together('It is "the manual".\n', []);
  ines.show(path);
  await pass(700);
  replaceIn(ines, 'manual', 'garden');
  await pass(5000);
  expect([ines.text, host.files.read(path)]).toEqual(Array(2).fill('It is "the garden".\n'));
});

test('files that can be reached again before the others are merged without a copy', async () => {
  const path = await together('one\ntwo\n');
  for (const method of ['host.liveStatus', 'write', 'conflictSidecar']) tomas.failing.add(method);
  tomas.push('liveEvent', { type: 'status', state: 'stopped' });
  tomas.typeAfter('two', ' Tomas');
  ines.typeAfter('one', ' Ines');
  await pass(1000);
  for (const method of ['write', 'conflictSidecar']) tomas.failing.delete(method);
  tomas.typeAfter('Tomas', ' again');
  await pass(1000);
  tomas.failing.clear();
  tomas.setOffline(false);
  await pass(5000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one Ines\ntwo Tomas again\n'));
  expect(copiesOf(path)).toEqual([]);
});

test('who writes on while the folder is no longer shared, and shared again, gets no copy', async () => {
  const path = await together('one\n\ntwo\n');
  const [first, second] = [
    ' The quick brown fox jumps over a lazy dog.',
    ' Nobody knows which train they will take home',
  ];
  const share = (text?: string) => {
    for (const [file, stored] of sharedFolderFiles.slice(1)) host.files.write(file, text ?? stored);
    for (const page of [ines, tomas]) page.document.defaultView?.dispatchEvent(new Event('focus'));
  };
  for (let at = 0; at < first.length; at++) {
    if (at === 14) share('{"spaces": []}');
    if (at === 30) {
      await pass(2000);
      share();
    }
    ines.typeAfter(`one${first.slice(0, at)}`, first.charAt(at));
    await pass(60);
    tomas.typeAfter(`two${second.slice(0, at)}`, second.charAt(at));
    await pass(60);
  }
  await pass(20_000);
  const merged = `one${first}\n\ntwo${second.slice(0, first.length)}\n`;
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill(merged));
  expect(copiesOf(path)).toEqual([]);
});

test('the last words of a page that is left are saved, though it can ask for nothing else any more', async () => {
  const path = await together('one\n');
  ines.typeAfter('one', ' last');
  for (const method of ['host.sha256', 'host.liveSend', 'readText', 'meta']) ines.failing.add(method);
  ines.view.dom.ownerDocument.defaultView?.dispatchEvent(new Event('pagehide'));
  expect(host.files.read(path)).toBe('one last\n');
});

test('a note that is deleted is not taken for an older copy of it', async () => {
  const path = await together('one\n', [ines]);
  const copy = path.replace('note', 'copy');
  host.files.write(copy, 'one\n');
  ines.typeAfter('one', ' more');
  await pass(5000);
  host.files.remove(path);
  await pass(5000);
  expect(ines.document.body.textContent).toContain('the file was deleted');
  ines.typeAfter('more', ' and more');
  ines.show(copy);
  await pass(2000);
  expect([host.files.read(copy), ines.text]).toEqual(['one\n', 'one\n']);
});

test.each([false, true])(
  'a note that is left offline, and deleted, stays away (with unsaved text: %s)',
  async (isUnsaved) => {
    const path = await together('one\n');
    tomas.setOffline(true);
    if (isUnsaved) {
      tomas.failing.add('write');
      tomas.typeAfter('one', ' two');
    }
    tomas.show('private.md');
    host.files.remove(path);
    await pass(8000);
    tomas.failing.clear();
    tomas.setOffline(false);
    await pass(8000);
    tomas.insides.orvuContent.flush();
    expect(copiesOf(path)).toEqual(isUnsaved ? ['one two\n'] : []);
    expect(host.files.exists(path)).toBe(false);
  },
);

test('a box that two tick within the same moment is ticked once', async () => {
  const path = await together('- [ ] eggs\n');
  for (const page of [ines, tomas]) {
    page.lagMs = 300;
    page.view.dispatch({ changes: { from: 3, to: 4, insert: 'x' }, userEvent: 'input.task' });
  }
  await pass(5000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('- [x] eggs\n'));
});

test('two who tick a box and take that back within the same moment still see the same text', async () => {
  const path = await together('- [ ] eggs\n');
  for (const mark of ['x', ' ']) {
    for (const page of [ines, tomas]) {
      page.lagMs = 150;
      page.view.dispatch({ changes: { from: 3, to: 4, insert: mark }, userEvent: 'input.task' });
    }
    await pass(30);
  }
  await pass(5000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('- [ ] eggs\n'));
});

test.each([
  [74, ['Tomas', 400, 'Tomas undoes it', 'Ines', 100, 'Tomas']],
  [90, ['Tomas', 'Ines', 400, 'Ines', 100, 'Ines undoes it']],
])('a box that two tick again and again while news is late keeps one mark (%i)', async (seed, steps) => {
  PeerPage.random = new SeededRandom(seed);
  const path = await together('- [ ] eggs\n');
  for (const page of [ines, tomas]) page.lagMs = 300;
  for (const step of steps) {
    const page = String(step).startsWith('Ines') ? ines : tomas;
    const insert = page.text.startsWith('- [x]') ? ' ' : 'x';
    if (typeof step === 'number') await pass(step);
    else if (step.endsWith('undoes it')) undo(page);
    else page.view.dispatch({ changes: { from: 3, to: 4, insert }, userEvent: 'input.task' });
  }
  await pass(5000);
  expect(ines.text).toMatch(/^- \[[ x]\] eggs\n$/);
  expect([tomas.text, host.files.read(path)]).toEqual(Array(2).fill(ines.text));
});

test('a tick leaves nothing behind of a task that another removes in the same moment', async () => {
  const path = await together('- [ ] eggs\n- [ ] milk\n');
  for (const page of [ines, tomas]) page.lagMs = 150;
  ines.view.dispatch({ changes: { from: 3, to: 4, insert: 'x' }, userEvent: 'input.task' });
  tomas.view.dispatch({ changes: { from: 0, to: 11 }, userEvent: 'delete' });
  await pass(5000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('- [ ] milk\n'));
  undo(tomas);
  await pass(5000);
  expect([ines.text, tomas.text]).toEqual(Array(2).fill('- [ ] eggs\n- [ ] milk\n'));
});

test('a new task that another has ticked is undone as a whole', async () => {
  const path = await together('- [ ] eggs\n');
  ines.typeAfter('eggs', '\n- [ ] milk');
  await pass(1000);
  tomas.view.dispatch({ changes: { from: 14, to: 15, insert: 'x' }, userEvent: 'input.task' });
  await pass(1000);
  expect(ines.text).toBe('- [ ] eggs\n- [x] milk\n');
  undo(ines);
  await pass(5000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('- [ ] eggs\n'));
  ines.insides.orvuContent.command('redo');
  await pass(5000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('- [ ] eggs\n- [x] milk\n'));
});

test('what was undone just before the connection dropped stays undone', async () => {
  const path = await together('one\n');
  tomas.typeAfter('one', ' two');
  await pass(100);
  undo(tomas);
  tomas.typeAfter('one', ' three');
  tomas.setOffline(true);
  await pass(100);
  tomas.setOffline(false);
  await pass(5000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one three\n'));
});

test('a word that is deleted just before its writer is back among the others stays away', async () => {
  const path = await together('one\n\ntwo\n');
  ines.typeAfter('two', ' Ines');
  await pass(100);
  tomas.typeAfter('one', ' word');
  tomas.setOffline(true);
  await pass(1000);
  tomas.setOffline(false);
  await pass(50);
  tomas.view.dispatch({ changes: { from: 3, to: 8 }, userEvent: 'delete' });
  await pass(5000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one\n\ntwo Ines\n'));
});

test('a saved word that is undone while another program writes stays away', async () => {
  const path = await together('one\n\nend\n');
  ines.lagMs = tomas.lagMs = 800;
  tomas.typeAfter('one', ' two');
  await pass(450);
  host.files.write(path, host.files.read(path).replace('end', 'end new'));
  undo(tomas);
  await pass(10_000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one\n\nend new\n'));
});

test('who closes a note puts no words of others into a file that has changed, which they may undo', async () => {
  const path = await together('one\n\nend\n');
  tomas.typeAfter('one', ' two');
  await pass(100);
  ines.typeAfter('end', ' Ines');
  host.files.write(path, 'one\n\nend new\n');
  ines.show('private.md');
  undo(tomas);
  await pass(5000);
  expect([tomas.text, host.files.read(path)]).toEqual(Array(2).fill('one\n\nend Ines new\n'));
});

test('what is undone offline in a note that is then closed stays undone', async () => {
  const path = await together('one\n\nend\n');
  tomas.typeAfter('one', ' two');
  await pass(100);
  tomas.setOffline(true);
  undo(tomas);
  tomas.show('private.md');
  ines.typeAfter('end', ' Ines');
  await pass(3000);
  tomas.setOffline(false);
  await pass(5000);
  expect([ines.text, host.files.read(path)]).toEqual(Array(2).fill('one\n\nend Ines\n'));
});

test.each([100, 600])('a line that is deleted offline, and is back %i ms later, stays', async (ms) => {
  const path = await together('one\ntwo\nthree\n');
  tomas.setOffline(true);
  tomas.view.dispatch({ changes: { from: 4, to: 8 }, userEvent: 'delete' });
  await pass(ms);
  tomas.typeAfter('one\n', 'two\n');
  await pass(1000);
  tomas.setOffline(false);
  await pass(5000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one\ntwo\nthree\n'));
});

test.each([
  ['as the connection drops, for 1.5 s,', 100, 0, 'open', 1500],
  ['as the connection drops, for 20 s,', 100, 0, 'open', 20_000],
  ['as the connection drops', 1000, 0, 'closed', 1500],
  ['long after the connection dropped', 1000, 1500, 'open', 1500],
  ['long after the connection dropped', 1000, 1500, 'closed', 1500],
] as const)(
  'a line that is cut, and pasted %s stays (%i, %i ms; the note is %s)',
  async (_, sentMs, cutOffMs, then, ms) => {
    const path = await together('one\ntwo\nthree\n');
    tomas.view.dispatch({ changes: { from: 4, to: 8 }, userEvent: 'delete.cut' });
    await pass(sentMs);
    if (cutOffMs > 0) tomas.setOffline(true);
    await pass(cutOffMs);
    tomas.typeAfter('one\n', 'two\n');
    tomas.setOffline(true);
    if (then === 'closed') tomas.show('private.md');
    await pass(350);
    ines.typeAfter('three', ' Ines');
    await pass(ms);
    tomas.setOffline(false);
    if (then === 'closed') tomas.show(path);
    await pass(5000);
    expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one\ntwo\nthree Ines\n'));
  },
);

test('a line that another program deletes and brings back stays', async () => {
  const path = await together('one\ntwo\nthree\n', [ines, tomas, tablet]);
  for (const text of ['one\nthree\n', 'one\ntwo\nthree\n']) {
    host.files.write(path, text);
    await pass(1000);
  }
  ines.typeAfter('one', ' more');
  await pass(1000);
  const texts = [ines.text, tomas.text, host.files.read(path)];
  expect(texts).toEqual(Array(3).fill('one more\ntwo\nthree\n'));
});

test('when all are cut off, the last letters outlast the new seed, without a copy', async () => {
  const path = await together('one\n\ntwo\n');
  ines.typeAfter('two', ' saved');
  await pass(1000);
  tomas.typeAfter('one', ' wo');
  await pass(100);
  tomas.typeAfter('wo', 'rd');
  for (const page of [ines, tomas]) page.setOffline(true);
  await pass(10);
  // Nothing is saved meanwhile, as when the whole host is away.
  for (const page of [ines, tomas]) page.failing.add('write').add('conflictSidecar');
  ines.typeAfter('saved', ' more');
  ines.setOffline(false);
  await pass(1000);
  for (const page of [ines, tomas]) page.failing.clear();
  tomas.setOffline(false);
  await pass(500);
  expect([ines.text, tomas.text]).toEqual(Array(2).fill('one word\n\ntwo saved more\n'));
  expect(copiesOf(path)).toEqual([]);
});

test('a room whose text takes long to arrive is not seeded a second time', async () => {
  const path = await together('one', []);
  const slow = host.connectAnother('first', () => {});
  const room = (await slow.request('host.liveDocJoin', [path])) as Json;
  const send = (...bytes: number[]) => slow.call('host.liveSend', [room, toBase64(Uint8Array.from(bytes))]);
  tomas.show(path);
  await pass(500);
  send(2, 0, 0, 1, 0);
  await pass(8000);
  const shared = new Y.Doc();
  shared.getText('md').insert(0, 'one two');
  const update = Y.encodeStateAsUpdate(shared);
  send(2, 0, 1, update.length, ...update);
  slow.close();
  await pass(2000);
  expect([tomas.text, host.files.read(path)]).toEqual(['one two', 'one two']);
});

test('who comes to an empty note does not wait for a text', async () => {
  const path = await together('', [ines]);
  tomas.show(path);
  await pass(4000);
  tomas.typeAfter('', 'one');
  await pass(100);
  expect(ines.text).toBe('one');
});

test('a build that calls no roll, and tells of a save only after it, writes along', async () => {
  const path = await together('one\n\ntwo\n', [ines]);
  const other = await plainPeer(path);
  await pass(1000);
  other.text.insert(3, ' other');
  host.files.write(path, other.text.toString());
  ines.typeAfter('two', ' Ines');
  await pass(1500);
  host.files.write(path, `${host.files.read(path)}outside\n`);
  await pass(1500);
  const texts = [ines.text, other.text.toString(), host.files.read(path)];
  other.close();
  expect(texts).toEqual(Array(3).fill('one other\n\ntwo Ines\noutside\n'));
});

test('a note that is moved while the others are asked keeps the file’s words and the typed ones', async () => {
  const path = await together('one\n\ntwo\n');
  const moved = path.replace('note', 'moved');
  tomas.lagMs = 2000;
  host.files.write(path, 'one\n\ntwo outside\n');
  await pass(300);
  ines.typeAfter('one', ' Ines');
  ines.insides.renamePath(path, 'moved.md');
  await pass(10_000);
  expect([ines.text, host.files.read(moved)]).toEqual(Array(2).fill('one Ines\n\ntwo outside\n'));
});

test('who reads or writes a note that somebody renames goes on in the renamed one', async () => {
  const path = await together('one\n\ntwo\n', [ines, tomas, tablet]);
  const moved = path.replace('note', 'moved');
  tomas.typeAfter('two', ' Tomas');
  await pass(2000);
  ines.insides.renamePath(path, 'moved.md');
  await pass(6000);
  tomas.typeAfter('Tomas', ' writes');
  tomas.typeAfter('writes', ' on');
  await pass(2000);
  const texts = [ines.text, tomas.text, tablet.text, host.files.read(moved)];
  expect(texts).toEqual(Array(4).fill('one\n\ntwo Tomas writes on\n'));
  expect([host.files.exists(path), copiesOf(path)]).toEqual([false, []]);
  for (const page of [tomas, tablet]) expect(page.document.body.textContent).not.toContain('Not saved');
});

test.each([300, 1000])('a note that is renamed again and again is found (news late by %i ms)', async (lag) => {
  const lines = Array.from({ length: 20 }, (_, line) => `Line ${line} is there to be recognised.\n`).join('');
  const names = [...'abcdefghijklmnop'];
  let path = await together(`title\n\nTomas\n${lines}`);
  tomas.lagMs = lag;
  for (const name of names) {
    ines.typeAfter('title', name);
    ines.insides.renamePath(path, `${name}.md`);
    path = path.replace(/[^/]*$/, `${name}.md`);
    tomas.typeAfter('Tomas', name);
    await pass(350);
  }
  await pass(15_000);
  const typed = names.toReversed().join('');
  const text = `title${typed}\n\nTomas${typed}\n${lines}`;
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill(text));
});

/** Both add this letter by letter to their names, which stand in the note. */
async function writeOn(text: string, restMs: number): Promise<void> {
  for (let length = 0; length < text.length; length++) {
    const typed = text.slice(0, length);
    const letter = text.charAt(length);
    ines.typeAfter(`Ines${typed}`, letter);
    tomas.typeAfter(`Tomas${typed}`, letter);
    await pass(restMs);
  }
}

function renameOnDisk(path: string, to = path.replace('note', 'moved')): void {
  host.files.write(to, host.files.read(path));
  host.files.remove(path);
}

test.each([0, 300])(
  'two write on in one line while another program takes the note out of the shared folder',
  async (lag) => {
    const path = await together('one end\n');
    const moved = path.replace('shared', 'private');
    ines.lagMs = tomas.lagMs = lag;
    ines.typeAfter('one', ' Ines');
    tomas.typeAfter('one', ' Tomas');
    await pass(100);
    renameOnDisk(path, moved);
    await writeOn('abc', 450);
    await pass(6000);
    const file = host.files.read(moved);
    expect([ines.text, tomas.text]).toEqual(Array(2).fill(file));
    expect(file.split(/\s/).toSorted()).toEqual(['', 'Inesabc', 'Tomasabc', 'end', 'one']);
    expect([host.files.exists(path), copiesOf(path), copiesOf(moved)]).toEqual([false, [], []]);
  },
);

test.each(
  (['in the app', 'on the disk'] as const).flatMap((where) =>
    [0, 300].flatMap((lag) => [0, 100, 300, 1500].map((rest) => [where, lag, rest] as const)),
  ),
)('two write on while a note is renamed %s (news late by %i ms, %i ms after a word)', async (where, lag, rest) => {
  const path = await together('one end\n\ntwo end\n');
  const editors = [ines.view, tomas.view];
  ines.lagMs = tomas.lagMs = lag;
  ines.typeAfter('one', ' Ines');
  tomas.typeAfter('two', ' Tomas');
  await pass(rest);
  if (where === 'in the app') ines.insides.renamePath(path, 'moved.md');
  else renameOnDisk(path);
  await writeOn(' on', 150);
  await pass(6000);
  const texts = [ines.text, tomas.text, host.files.read(path.replace('note', 'moved'))];
  expect(texts).toEqual(Array(3).fill('one Ines on end\n\ntwo Tomas on end\n'));
  expect([host.files.exists(path), copiesOf(path)]).toEqual([false, []]);
  expect([ines.view, tomas.view]).toEqual(editors);
  for (const page of [ines, tomas]) expect(page.document.body.textContent).not.toContain('Not saved');
  expect([undo(tomas), tomas.text.includes('Ines on'), tomas.text.includes('Tomas on')]).toEqual([true, true, false]);
});

test.each([true, false])(
  'a renamed note whose new room has a document already stands there once (it asks: %s)',
  async (asks) => {
    const path = await together('one\n\ntwo\n', [ines]);
    const moved = path.replace('note', 'moved');
    const other = await plainPeer(moved);
    other.text.insert(0, 'one\n\ntwo\n');
    ines.insides.renamePath(path, 'moved.md');
    await pass(100);
    if (asks) other.ask();
    ines.typeAfter('one', ' Ines');
    await pass(12_000);
    const texts = [ines.text, other.text.toString(), host.files.read(moved)];
    other.close();
    expect(texts).toEqual(Array(3).fill('one Ines\n\ntwo\n'));
    expect(copiesOf(moved)).toEqual([]);
  },
);

test('two editors of a note share its session, which outlasts the first', async () => {
  const path = await together('one');
  const peek = ines.document.body.appendChild(ines.document.createElement('div'));
  const closePeek = ines.insides.mountNoteEditor(peek, path, true, () => {});
  await pass(10);
  tomas.typeAfter('one', ' two');
  await pass(100);
  expect([ines.text, peek.textContent]).toEqual(['one two', 'one two']);
  ines.show('private.md');
  tomas.typeAfter('two', ' three');
  await pass(100);
  expect(peek.textContent).toBe('one two three');
  closePeek?.();
  peek.remove();
});

test('a selection shows with its name, which fades, and goes with its owner', async () => {
  await together('one two three');
  ines.view.focus();
  ines.view.dispatch({ selection: { anchor: 7, head: 4 } });
  await pass(200);
  const shown = (selector: string) => tomas.document.querySelector(selector)?.textContent;
  expect([shown('.orvu-peer-sel'), shown('.is-fresh .orvu-peer-label')]).toEqual(['two', 'Ines']);
  await pass(1600);
  expect([shown('.is-fresh'), shown('.orvu-peer-label')]).toEqual([undefined, 'Ines']);
  ines.show('private.md');
  await pass(100);
  expect(shown('.orvu-peer-caret')).toBeUndefined();
});

test('who taps into a note as it opens shows a caret without another key', async () => {
  const path = await together('one', [ines]);
  tomas.show(path);
  tomas.view.focus();
  await pass(5000);
  expect(ines.document.querySelectorAll('.orvu-peer-caret')).toHaveLength(1);
});

test.each([
  ['elsewhere are merged', [0, 0, 'new '], 'new one two THREE', []],
  ['that overlap go to a copy', [8, 13, 'drei'], 'one two THREE', ['one two drei']],
] as const)('edits made offline %s', async (_, [from, to, insert], merged, copies) => {
  const path = await together('one two three');
  tomas.setOffline(true);
  await pass(100);
  tomas.view.dispatch({ changes: { from, to, insert } });
  ines.view.dispatch({ changes: { from: 8, to: 13, insert: 'THREE' } });
  tomas.setOffline(false);
  await pass(5000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill(merged));
  expect(copiesOf(path)).toEqual(copies);
});

test('an overlapping text stays in its editor until a copy of it can be written', async () => {
  const path = await together('one two three');
  tomas.setOffline(true);
  await pass(100);
  tomas.failing.add('conflictSidecar');
  tomas.view.dispatch({ changes: { from: 8, to: 13, insert: 'drei' } });
  ines.view.dispatch({ changes: { from: 8, to: 13, insert: 'THREE' } });
  tomas.setOffline(false);
  await pass(5000);
  expect(tomas.text).toBe('one two drei');
  tomas.failing.clear();
  await pass(20_000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one two THREE'));
  expect(copiesOf(path)).toContain('one two drei');
});

test('a session whose messages can’t be sent still closes, and the editor has its own undo again', async () => {
  const path = await together('one', [ines]);
  ines.failing.add('host.liveSend').add('host.liveDocLeave');
  ines.typeAfter('one', ' two');
  ines.push('liveEvent', { type: 'error', room: `team:${notes}/note.md`, code: 'no_access' });
  ines.typeAfter('two', ' three');
  expect(undo(ines)).toBe(true);
  await pass(1000);
  expect(host.files.read(path)).toBe('one two');
});

test.each([
  ['could not be sent', () => ines.failing.add('host.liveSend')],
  ['was lost on the way', () => (ines.framesToLose = 1)],
])('a word that %s outlasts its writer’s leaving', async (_, disturb) => {
  const path = await together('one\n\ntwo\n');
  disturb();
  ines.typeAfter('one', ' first');
  await pass(60);
  ines.failing.clear();
  ines.typeAfter('two', ' second');
  ines.show('private.md');
  await pass(2000);
  expect([tomas.text, host.files.read(path)]).toEqual(Array(2).fill('one first\n\ntwo second\n'));
});

test('a file that another program never stops changing still gets what is typed', async () => {
  const path = await together('one\n\nlog\n');
  tomas.lagMs = 200;
  ines.typeAfter('one', ' two');
  for (let line = 0; line < 180; line++) {
    host.files.write(path, `${host.files.read(path)}${line}\n`);
    await pass(130);
  }
  expect(host.files.read(path)).toContain('one two');
});

test('who is told of the joined room before the host answers writes with the others at once', async () => {
  ines.answerMs = 300;
  await together('one\n');
  ines.answerMs = 0;
  ines.typeAfter('one', ' two');
  await pass(100);
  expect(tomas.text).toBe('one two\n');
});

test('who leaves a note and opens it again before the host has answered still writes with the others', async () => {
  const path = await together('one\n', [ines]);
  tomas.answerMs = 1000;
  tomas.show(path);
  await pass(500);
  tomas.show('private.md');
  await pass(100);
  tomas.show(path);
  await pass(6000);
  tomas.answerMs = 0;
  tomas.typeAfter('one', ' two');
  await pass(100);
  expect(ines.text).toBe('one two\n');
});

test.each([0, 300, 900])(
  'two who both open a note again before the host has answered soon write together (news late by %i ms)',
  async (lagMs) => {
    const path = await together('one\n\ntwo\n', []);
    for (const page of [ines, tomas]) Object.assign(page, { lagMs, answerMs: 100 });
    for (const place of [path, 'private.md', path]) {
      for (const page of [ines, tomas]) page.show(place);
      await pass(40);
    }
    await pass(5000);
    for (const page of [ines, tomas]) page.answerMs = 0;
    ines.typeAfter('one', ' Ines');
    await pass(200 + lagMs);
    expect(tomas.text).toBe('one Ines\n\ntwo\n');
  },
);

test.each([
  ['stays', 40],
  ['comes back to it', 1000],
])('one who opens a note first and %s has each line once, though news is late by 4 s', async (what, ms) => {
  const path = await together('one\n\ntwo\n', []);
  tomas.lagMs = 4000;
  tomas.show(path);
  await pass(ms);
  if (what !== 'stays') tomas.show('private.md');
  ines.show(path);
  await pass(1000);
  ines.typeAfter('two', ' Ines');
  await pass(1000);
  if (what !== 'stays') tomas.show(path);
  await pass(20_000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one\n\ntwo Ines\n'));
});

test.each([
  ['the host never answers', 10_000, 'open'],
  ['the host never answers, and tells only that it connects', 10_000, 'connecting'],
  ['the host refuses', 300, 'open'],
])(
  'who loses the connection as a note opens writes with the others once it is back, though %s',
  async (what, answerMs, state) => {
    const path = await together('one\n', [ines]);
    tomas.answerMs = answerMs;
    if (what === 'the host refuses') tomas.failing.add('host.liveDocJoin');
    tomas.show(path);
    await pass(100);
    tomas.setOffline(true);
    await pass(500);
    tomas.failing.clear();
    tomas.answerMs = 0;
    tomas.setOffline(false, state);
    tomas.typeAfter('one', ' Tomas');
    await pass(3000);
    ines.typeAfter('one', ' Ines');
    await pass(200);
    expect([ines.text, tomas.text]).toEqual(Array(2).fill('one Ines Tomas\n'));
  },
);

test('who writes as a note opens, leaves it and comes back keeps the words, though news is late by 2 s', async () => {
  PeerPage.random = new SeededRandom(1);
  const path = await together('one\n\ntwo\n', []);
  tomas.lagMs = 2000;
  for (const page of [ines, tomas]) page.show(path);
  await pass(200);
  ines.typeAfter('one', ' Ines');
  tomas.typeAfter('two', ' Tomas');
  await pass(700);
  ines.show('private.md');
  await pass(100);
  ines.show(path);
  await pass(1000);
  ines.typeAfter('Ines', ' again');
  await pass(25_000);
  expect([ines.text, tomas.text, host.files.read(path)]).toEqual(Array(3).fill('one Ines again\n\ntwo Tomas\n'));
});

test('a join that fails is tried again after 15 s', async () => {
  tomas.failing.add('host.liveDocJoin');
  await together('one');
  tomas.failing.clear();
  const reachesInes = async (word: string) => {
    tomas.typeAfter('one', word);
    await pass(100);
    return ines.text.includes(word);
  };
  expect(await reachesInes(' early')).toBe(false);
  await pass(11_000);
  expect(await reachesInes(' late')).toBe(true);
  expect(ines.text).toBe('one late early');
});

test.each([
  [1, 5000],
  [2, 25_000],
])('a join that stays unconfirmed %i times succeeds after %i ms', async (times, ms) => {
  const path = await together('one', [ines]);
  tomas.confirmationsToLose = times;
  tomas.show(path);
  const reachesTomas = async (word: string) => {
    ines.typeAfter('one', word);
    await pass(100);
    return tomas.text.includes(word);
  };
  await pass(ms - 1500);
  expect(await reachesTomas(' early')).toBe(false);
  await pass(2500);
  expect(await reachesTomas(' late')).toBe(true);
});

test('hostile frames and names do no harm', async () => {
  const path = await together('one', [ines]);
  const stranger = host.connectAnother('second', () => {});
  await stranger.request('host.liveStatus', []);
  const room = (await stranger.request('host.liveDocJoin', [path])) as Json;
  const send = (to: Json, ...bytes: number[]) => stranger.call('host.liveSend', [to, toBase64(Uint8Array.from(bytes))]);
  for (const frame of [[2], [2, 9], [2, 0, 7], [2, 0, 2, 50, 1], [2, 1, 9, 9], [2, 2, 1]]) send(room, ...frame);
  for (let id = 0; id < 100; id++) send(room, 2, 3, 0, 0, 0, id, 0, 0, 4, 2, 0);
  const withPicture = new Y.Doc();
  withPicture.getText('md').insertEmbed(0, { picture: true });
  const update = Y.encodeStateAsUpdate(withPicture);
  send(room, 2, 0, 2, update.length, ...update);
  const name = '<img src=x onerror=alert(1)>';
  send('team', 1, ...new TextEncoder().encode(JSON.stringify({ account_id: 'x', name, path: `${notes}/note.md` })));
  await pass(100);
  ines.document.querySelector<HTMLElement>('.orvu-presence-avatar')?.click();
  ines.typeAfter('one', ' two');
  await pass(1000);
  expect(ines.document.querySelector('.orvu-presence-card-name')?.textContent).toBe(name);
  expect(host.files.read(path)).toBe('one two');
  stranger.close();
});

test('one frame neither fills a note with carets nor keeps newcomers out', async () => {
  const path = await together('one', [ines]);
  const stranger = host.connectAnother('second', () => {});
  const room = (await stranger.request('host.liveDocJoin', [path])) as Json;
  const send = (...bytes: number[]) => stranger.call('host.liveSend', [room, toBase64(Uint8Array.from(bytes))]);
  const doc = new Y.Doc();
  doc.getText('md').insert(0, 'never sent');
  const sent = Y.encodeStateVector(doc);
  doc.getText('md').delete(0, 5);
  const update = Y.encodeStateAsUpdate(doc, sent);
  send(2, 0, 2, update.length, ...update);
  const json = new TextEncoder().encode('{"cursor":{"anchor":{"tname":"md"},"head":{"tname":"md"}}}');
  const caret = (client: number) => [client, 1, json.length, ...json];
  send(2, 1, 2, ...caret(1), ...caret(2));
  for (let client = 3; client < 9; client++) send(2, 1, 1, ...caret(client));
  await pass(1000);
  expect(ines.document.querySelectorAll('.orvu-peer-caret')).toHaveLength(1);
  tomas.show(path);
  await pass(1000);
  tomas.typeAfter('one', ' two');
  await pass(100);
  expect(ines.text).toBe('one two');
  stranger.close();
});

test('the app is told who is where, and following goes from note to note until one turns away', async () => {
  const before = tomas.events.length;
  const told = (name: string) =>
    tomas.events.flatMap(({ name: other, payload }, index) => (index >= before && other === name ? [payload] : []));
  const first = await together('one', [ines]);
  expect(told('presence').at(-1)).toMatchObject({ people: [{ name: 'Ines', path: first, mode: 'viewing' }] });
  for (const person of tomas.insides.presencePeople.value) tomas.insides.startFollowing(person);
  const second = await together('two', [ines]);
  // The app is slower to open notes than the other person.
  for (const path of [first, second]) {
    tomas.show(path);
    await pass(100);
  }
  const third = await together('three', [ines]);
  tomas.show(first);
  await together('four', [ines]);
  expect(told('navigate')).toMatchObject([{ target: first }, { target: second }, { target: third }]);
  await pass(180_000);
  expect(told('presence').at(-1)).toMatchObject({ people: [{ name: 'Ines', idle: true }] });
});

const seed = Number(import.meta.env.VITE_SEED ?? 100);
const runs = Number(import.meta.env.VITE_RUNS ?? 3);

test('whatever three people and another program do, all agree, and each word stands once', async () => {
  console.log(`writing together: seed ${seed}; VITE_SEED sets another, VITE_RUNS how many follow it`);
  for (let run = 0; run < runs; run++) {
    const words = await randomRun(seed + run, ['A:', 'B:', 'C:'], 50);
    expect.soft(words, `seed ${seed + run}`).toEqual([...new Set(words)]);
  }
});

test('no word is lost when they type at one spot, and news takes seconds', async () => {
  for (let run = 0; run < runs; run++)
    await randomRun(seed + run, run % 2 ? ['A:', 'B:', 'C:'] : ['A:', 'A:', 'A:'], 400);
});

/** Longer than a frame, so that joining needs chunks. */
const filler = Array.from({ length: 400 }, (_, line) => `Line ${line} of a rather long note.\n`).join('');

const tasks = '- [ ] eggs\n- [ ] milk\n- [ ] bread\n';

/** Checks that all agree, and the note has every word and task. Answers its words. Pushes take up to four `lagStepMs`. */
async function randomRun(runSeed: number, places: readonly string[], lagStepMs: number): Promise<string[]> {
  const random = new SeededRandom(runSeed);
  PeerPage.random = new SeededRandom(runSeed);
  const pages = [ines, tomas, tablet] as const;
  for (const page of pages) page.lagMs = 0;
  const path = await together(`${tasks}\nA:\n\nB:\n\nC:\n\nOutside:\n\n${filler}`, [...pages]);
  const words = new Set<string>();
  const wordsIn = (text: string): string[] => text.match(/\[\d+\]/g) ?? [];
  let count = 0;
  const newWord = () => {
    words.add(`[${++count}]`);
    return `[${count}]`;
  };
  const type = (page: PeerPage) => page.typeAfter(places[pages.indexOf(page)] ?? '', newWord());
  const erasing = (page: PeerPage, erase: () => void) => {
    const before = wordsIn(page.text);
    erase();
    for (const word of before) if (!page.text.includes(word)) words.delete(word);
  };
  const tick = (page: PeerPage) => {
    const at = page.text.indexOf(random.pick(['] eggs', '] milk', '] bread'])) - 1;
    const insert = page.text[at] === 'x' ? ' ' : 'x';
    page.view.dispatch({ changes: { from: at, to: at + 1, insert }, userEvent: 'input.task' });
  };
  const steps: [Step, ...Step[]] = [
    type,
    type,
    type,
    tick,
    tick,
    (page) => erasing(page, () => undo(page)),
    (page) => page.insides.orvuContent.flush(),
    (page) => {
      page.lagMs = random.below(5) * lagStepMs;
    },
    () => host.files.write(path, host.files.read(path).replace('Outside:', `Outside:\n${newWord()}`)),
    async (page) => {
      page.show('private.md');
      await pass(random.below(1000));
      page.show(path);
      await pass(300);
    },
    async (page) => {
      type(page);
      page.setOffline(true);
      await pass(random.below(2000));
      page.setOffline(false);
      await pass(300);
    },
  ];
  for (let step = 0; step < 40; step++) {
    await random.pick(steps)(random.pick(pages));
    await pass(random.pick([10, 60, 200, 600]));
  }
  await pass(6000);
  for (const page of pages) page.typeAfter('A:', newWord());
  await pass(10_000);
  const file = host.files.read(path);
  const head = (text: string) => text.replace(filler, '…');
  expect
    .soft(
      pages.map(({ text }) => head(text)),
      `seed ${runSeed}`,
    )
    .toEqual(pages.map(() => head(file)));
  expect.soft(file.split(filler).length - 1, `seed ${runSeed}`).toBe(1);
  expect.soft(file.slice(0, tasks.length).replaceAll('[x]', '[ ]'), `seed ${runSeed}`).toBe(tasks);
  const kept = wordsIn(file);
  expect
    .soft(
      [...words].filter((word) => !kept.includes(word)),
      `seed ${runSeed}`,
    )
    .toEqual([]);
  return kept;
}

type Step = (page: PeerPage) => unknown;
