/*
 * Drives a whole host over files in memory, asking for methods by name as a page does, and checks
 * answers, error texts and pushes. `openVault` lays the files down before the host is created, so
 * the host finds them at its start. A later `put` or `files.write` changes the store without
 * telling the host, until `changedOutside` or a rescan does. Calls answer at once, while pushes
 * come in later tasks, so tests of pushes have to wait for them.
 */
import { expect, test, vi } from 'vitest';
import type { WatchEvent } from '../../src/bridge/records/vault';
import { baseName, dirName } from '../../src/shared/pathParts';
import { createHost } from './createHost';
import type { Json } from './host';
import { memoryFiles } from './memoryFiles';

/**
 * `files` is the very store that the host works on, so a test can change things behind its back.
 * The page connects without a person and thus acts as the local user.
 */
function openVault(texts: Record<string, string> = {}) {
  const files = memoryFiles();
  const put = (path: string, text: string) => files.write(path, new TextEncoder().encode(text));
  for (const [path, text] of Object.entries(texts)) put(path, text);
  const push = vi.fn();
  const host = createHost(files);
  const page = host.connect(null, push);
  // biome-ignore lint/suspicious/noExplicitAny: answers are looked at, whatever they are
  const call = (method: string, ...args: Json[]): any => page.call(method, args);
  return { files, put, push, host, page, call };
}

/** Paths of a tree, folders with a slash. */
function paths(entries: readonly { path: string; is_dir: boolean; children: readonly never[] }[]): string[] {
  // A folder comes before what it holds, at every depth, and nothing is sorted here. Expected
  // lists therefore check the order of the tree as well.
  return entries.flatMap(({ path, is_dir, children }) => [is_dir ? `${path}/` : path, ...paths(children)]);
}

// `hash` belongs to "one" while the store already holds "two". The conflict shows only if the
// write compares with the bytes in the store, not with what the host last knew.
test('a write names the version it replaces, down to the last moment', () => {
  const { call, put } = openVault({ 'a.md': 'one' });
  const { hash } = call('meta', 'a.md');
  put('a.md', 'two'); // Nobody has told the host yet.
  expect(() => call('write', 'a.md', 'mine', hash)).toThrow('ORVU_CONFLICT: a.md changed on disk');
  expect(() => call('write', 'a.md', 'mine', '')).toThrow('ORVU_CONFLICT: a.md exists already');
  // A file that is gone conflicts too: writing it anew would hide that somebody removed it.
  expect(() => call('write', 'gone.md', 'mine', hash)).toThrow('ORVU_CONFLICT');
  expect(call('readText', 'a.md')).toBe('two');

  const { hash: mine } = call('write', 'a.md', 'mine', call('meta', 'a.md').hash);
  expect(call('meta', 'a.md').hash).toBe(mine);
  // An object with `base64` stands for bytes, and the hash is that of the decoded content. Folders
  // missing on the way are made by the write.
  expect(call('write', 'new/folder/b.md', { base64: btoa('bytes') }, '').hash).toBe(call('host.sha256', btoa('bytes')));
  expect(paths(call('tree'))).toEqual(['new/', 'new/folder/', 'new/folder/b.md', 'a.md']);
});

// Odd paths are refused, not tidied up: "x/../a.md" would lead to a file that exists and fails all
// the same.
test.each(['/a.md', '../a.md', 'x/../a.md', './a.md', 'x//a.md', 'x/', 'x\\a.md', 'a\0.md'])(
  'the path %j is refused everywhere',
  (odd) => {
    const { call } = openVault({ 'a.md': 'text', 'x/b.md': '' });
    // The one method here that answers instead of throwing: an odd path simply doesn't exist.
    expect(call('exists', odd)).toBe(false);
    for (const [method, ...args] of [
      ['readText', odd],
      ['read', odd],
      ['write', odd, 'text'],
      ['createDir', odd],
      ['movePath', 'a.md', odd],
      ['movePath', odd, 'b.md'],
      ['trash', odd],
      ['thumbPut', odd, ''],
      ['conflictSidecar', odd, 'text', '', 'editor'],
      ['host.readBundleFile', odd],
    ] as const) {
      // The method's name goes along as the message, since a failure within the loop wouldn't tell
      // which call it was.
      expect(() => call(method, ...args), method).toThrow('ORVU_ERROR');
    }
    // An error alone isn't enough: a refused call, such as a move with one good path, must leave
    // no trace.
    expect(paths(call('tree'))).toEqual(['x/', 'x/b.md', 'a.md']);
  },
);

// The byte-order mark and the CRLF line ends have to survive, or saving an untouched note would
// change its bytes.
test('text comes back to the byte, and only text does', () => {
  const text = '\uFEFF---\r\na: 1\r\n---\r\nü';
  const { call, files } = openVault({ 'a.md': text });
  expect(call('readText', 'a.md')).toBe(text);
  // The byte 0xfc can't begin a character in UTF-8. `read` still gives such a file, as base64: fc
  // 20 becomes "/CA=".
  files.write('latin.md', Uint8Array.of(0xfc, 0x20));
  expect(() => call('readText', 'latin.md')).toThrow('not valid UTF-8');
  expect(call('read', 'latin.md')).toBe('/CA=');
  expect(() => call('readText', 'none.md')).toThrow('ORVU_NOT_FOUND');
});

test('files are listed as the app shows them', () => {
  const { call } = openVault({
    'Note 10.md': '',
    'note 9.md': '',
    'b/x.canvas': '',
    '.orvu/preferences.json': '',
    '.git/config': '',
    'A/Plan.TABLE': '',
    'node_modules/readme.md': '',
    'packed\\badly.md': '',
  });
  // Folders come first, letter case doesn't count, and numbers sort by value, so 9 stands before
  // 10. Left out are folders with a leading dot, node_modules and a name with a backslash, which
  // no valid path could address.
  expect(paths(call('tree'))).toEqual(['A/', 'A/Plan.TABLE', 'b/', 'b/x.canvas', 'note 9.md', 'Note 10.md']);
  expect(call('tree')[0].children[0]).toMatchObject({ name: 'Plan.TABLE', kind: 'table', is_dir: false });
  // Just the two listed Markdown files count as notes, not the canvas or the table.
  expect(call('stats')).toEqual({ notes: 2 });
});

test('moving keeps what stands in the way', () => {
  const { call } = openVault({ 'a/b.md': 'b', 'c.md': 'c', 'd/e.md': 'e' });
  expect(() => call('movePath', 'a/b.md', 'c.md')).toThrow('exists already');
  expect(() => call('movePath', 'a', 'd')).toThrow('exists already');
  // A folder moved below itself would lose its place in the tree, so this is refused before
  // anything moves.
  expect(() => call('movePath', 'a', 'a/inside')).toThrow('into itself');
  expect(() => call('movePath', 'none', 'x')).toThrow('ORVU_NOT_FOUND');
  // A new letter case alone is a proper move, and folders missing at the target are made, here
  // "deep" and "deep/er".
  call('movePath', 'c.md', 'C.md');
  call('movePath', 'a', 'deep/er/a');
  expect(paths(call('tree'))).toEqual(['d/', 'd/e.md', 'deep/', 'deep/er/', 'deep/er/a/', 'deep/er/a/b.md', 'C.md']);
});

test('where letter case makes no difference, a file is listed once, by its own name', async () => {
  const files = memoryFiles();
  // Finds the stored spelling folder by folder, from the root down; a name without a match stays
  // as given. Once "Daily/Note.md" exists, "daily/note.md" leads to it, while a new name keeps its
  // own case.
  const ownName = (path: string): string => {
    const folder = path.includes('/') ? `${ownName(dirName(path))}/` : '';
    const isSame = ({ name }: { name: string }) => name.toLowerCase() === baseName(path).toLowerCase();
    return folder + (files.list(folder.slice(0, -1)).find(isSame)?.name ?? baseName(path));
  };
  const page = createHost({
    ...files,
    // These four accept any spelling, as a disk that ignores case does. `list` stays as it is and
    // gives the names as they are stored.
    stat: (path) => files.stat(ownName(path)),
    read: (path) => files.read(ownName(path)),
    write: (path, bytes, check) => files.write(ownName(path), bytes, check),
    makeFolder: (path) => files.makeFolder(ownName(path)),
  }).connect(null, () => {});
  const listed = () => paths(page.call('tree', []) as never);

  page.call('write', ['Daily/Note.md', '']);
  // This goes to the file written just before, under another spelling. The tree and the type index
  // must keep the stored name and not gain a second entry.
  const { hash } = page.call('write', ['daily/note.md', '---\ntype: day\n---\n']) as { hash: string };
  expect(page.call('meta', ['DAILY/note.md'])).toMatchObject({ hash });
  expect(page.call('typeIndex', [])).toEqual({ 'Daily/Note.md': 'day' });
  expect(listed()).toEqual(['Daily/', 'Daily/Note.md']);
  // On such a disk the old spelling still answers `stat` after the rename, so asking whether the
  // path exists can't reveal the change; the listed name does.
  files.move('Daily/Note.md', 'Daily/note.md');
  files.changedOutside(['Daily/Note.md', 'Daily/note.md']);
  await vi.waitFor(() => expect(listed()).toEqual(['Daily/', 'Daily/note.md']));

  page.call('write', ['Daily/other.md', '']);
  // "NOTE.md" is another file that stands in the way, whereas "Other.md" is the moved file itself,
  // so only the first move fails.
  expect(() => page.call('movePath', ['Daily/other.md', 'Daily/NOTE.md'])).toThrow('exists already');
  page.call('movePath', ['Daily/other.md', 'Daily/Other.md']);
  expect(listed()).toEqual(['Daily/', 'Daily/note.md', 'Daily/Other.md']);
});

test('nothing is overwritten in the trash or by a copy', () => {
  const { call } = openVault({ 'a/n.md': '1', 'b/n.md': '2' });
  expect(call('trash', 'a/n.md')).toBe('.orvu/trash/n.md');
  expect(call('trash', 'b/n.md')).toBe('.orvu/trash/n 2.md');
  // Months count from 0, so 2 is March. The clock stands still from here on, which makes the
  // second copy of "Your version" clash with the first and take a number.
  vi.setSystemTime(new Date(2025, 2, 7, 9, 5, 3));
  expect(call('conflictSidecar', 'a/n.md', 'mine', '', 'editor')).toBe('a/n.conflict-20250307-090503 Your version.md');
  expect(call('conflictSidecar', 'a/n.md', 'theirs', '', 'external')).toBe(
    'a/n.conflict-20250307-090503 Other version.md',
  );
  expect(call('conflictSidecar', 'a/n.md', 'again', '', 'editor')).toBe(
    'a/n.conflict-20250307-090503 Your version 2.md',
  );

  // Disks take 255 bytes for a name.
  const long = `${'ü'.repeat(126)}.md`;
  // Each ü takes two bytes: 126 * 2 + 3 for ".md" makes 255, so anything added means cutting the
  // stem. The second round meets the names of the first, and " 2" has to fit too.
  for (const end of ['.md', ' 2.md']) {
    call('write', long, '');
    const copy = call('conflictSidecar', long, 'mine', '', 'editor');
    // Nothing but whole letters may stand before the ending, so the cut can't fall between the two
    // bytes of an ü.
    expect(copy).toMatch(new RegExp(`^ü+\\.conflict-20250307-090503 Your version${end}$`));
    const trashed = baseName(call('trash', long));
    expect(trashed).toMatch(new RegExp(`^ü+${end}$`));
    for (const name of [copy, trashed]) expect(new TextEncoder().encode(name).length).toBeLessThan(256);
  }
  // The set date would otherwise hold for the tests that follow.
  vi.useRealTimers();
});

test('every change reaches every page, once, with the last that happened to a path', async () => {
  const { call, files, put, push, host } = openVault({ 'f/a.md': '', 'f/g/b.md': '', 'c.md': '' });
  const other = vi.fn();
  host.connect(null, other);
  // All of this happens in one go, without an await, so the changes can be gathered into a single
  // push.
  call('movePath', 'f', 'h');
  call('write', 'c.md', 'x');
  call('trash', 'c.md');
  put('outside.md', 'x');
  files.changedOutside(['outside.md', 'h/a.md']);
  // A page must not get a push in the middle of its own call; delivery waits for a later task.
  expect(push).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(other).toHaveBeenCalled());

  // A push takes the member's name first and its value second, hence index 1.
  const events: WatchEvent[] = push.mock.calls[0]?.[1];
  expect(push.mock.calls).toEqual(other.mock.calls);
  expect(push).toHaveBeenCalledTimes(1);
  // A moved folder is reported for each path in it, gone at the old place and new at the other.
  // "c.md" was written and then trashed, and only the deletion counts.
  expect(Object.fromEntries(events.map(({ path, kind }) => [path, kind]))).toEqual({
    f: 'delete',
    'f/a.md': 'delete',
    'f/g': 'delete',
    'f/g/b.md': 'delete',
    h: 'create',
    'h/a.md': 'create',
    'h/g': 'create',
    'h/g/b.md': 'create',
    'c.md': 'delete',
    '.orvu': 'create',
    '.orvu/trash': 'create',
    '.orvu/trash/c.md': 'create',
    'outside.md': 'create',
  });
});

test('what is known in memory stays the same as what a new start finds', async () => {
  const { call, files, put, page } = openVault();
  let seed = 7;
  const random = (below: number) => {
    // The fixed seed makes each run take the same steps. The product stays below 2 ** 53, so it is
    // exact. The first draw is 7 * 48271 = 337897, and 337897 % 6 = 1 picks `movePath`.
    seed = (seed * 48271) % 2147483647;
    return seed % below;
  };
  // One to three names out of five letters give just 155 paths, so steps often hit the same files
  // and folders.
  const somePath = () => Array.from({ length: 1 + random(3) }, () => 'abcdE'[random(5)]).join('/');
  const steps: ((path: string) => void)[] = [
    (path) => call('write', path, String(seed)),
    (path) => call('movePath', path, somePath()),
    (path) => call('trash', path),
    (path) => call('createDir', path),
    (path) => {
      put(path, 'outside');
      files.changedOutside([path]);
    },
    (path) => files.remove(path), // Missed by the watcher; the rescan finds out.
  ];
  for (let i = 0; i < 600; i++) {
    try {
      steps[random(steps.length)]?.(somePath());
    } catch (error) {
      // Many steps can't succeed, such as moving what doesn't exist. They may fail only with the
      // host's own errors; a TypeError, for one, fails the test.
      expect(String(error)).toMatch(/ORVU_/);
    }
  }
  // Brings in the removals that nobody reported, before the comparison.
  call('reindexPath', '');
  await page.request('host.rescan', [false]);
  // A new host over the same store knows only what it reads there, so its tree is the measure for
  // the one kept up through 600 steps.
  expect(call('tree')).toEqual(createHost(files).connect(null, vi.fn()).call('tree', []));
});

test('folders of the app come from the vault, and a broken file gives the usual ones', () => {
  const { call, put } = openVault();
  expect(call('vaultConfig')).toEqual({
    eventsFolder: 'calendar',
    dailyFolder: 'daily',
    dailyFormat: 'YYYY-MM-DD',
    dailyTemplate: '',
  });
  // The host isn't told of this file, yet the next call must follow it. The number 3 is no folder
  // name, so that setting alone falls back to "daily".
  put('.orvu/vault.json', '{"eventsFolder": "", "attachmentsFolder": "files", "dailyFolder": 3}');
  expect(call('vaultConfig')).toMatchObject({ eventsFolder: '', dailyFolder: 'daily' });
  expect(call('attachmentsDir')).toBe('files');
  // JSON cut short must not throw, and "files" from the former state must not linger either.
  put('.orvu/vault.json', '{"attachmentsFolder": ');
  expect(call('attachmentsDir')).toBe('attachments');
});

test('a thumbnail belongs to one state of its picture', () => {
  const { call } = openVault({ 'p.png': 'one' });
  // The lookup gives the name under which the page then stores the small picture; `thumbPut` takes
  // that name, not the picture's path.
  const { name, hit } = call('thumbLookup', 'p.png');
  expect(hit).toBe(false);
  call('thumbPut', name, btoa('small'));
  expect(call('thumbLookup', 'p.png')).toEqual({ name, hit: true });
  // The path is the same but the content isn't, so the thumbnail made from "one" no longer counts.
  call('write', 'p.png', 'two');
  expect(call('thumbLookup', 'p.png').hit).toBe(false);
});

test('a web address is known only from the vault', () => {
  const { call, put } = openVault();
  // The number in `iconPath` is of the wrong kind and comes back as null, without spoiling the
  // rest of the record.
  put('.orvu/link-previews.json', '{"https://a.example/": {"title": "A", "iconPath": 3, "status": "ok"}}');
  const nothing = { description: null, siteName: null, iconPath: null, cardPath: null };
  const known = { url: 'https://a.example/', title: 'A', ...nothing, status: 'ok' };
  expect(call('host.linkPreview', 'https://a.example/')).toEqual(known);
  // Plain objects inherit a "constructor", so a careless lookup by key would find something here.
  // An unknown address gives a full record with the status "error".
  expect(call('host.linkPreview', 'constructor')).toEqual({
    url: 'constructor',
    title: null,
    ...nothing,
    status: 'error',
  });
});

test('what no area answers fails by name', () => {
  const { call } = openVault();
  // The last two names exist on any plain object; the host looks methods up in a Map, where they
  // aren't found.
  for (const method of ['nothing', 'constructor', 'toString']) {
    expect(() => call(method)).toThrow(`ORVU_ERROR: ${method} is not a method of this host`);
  }
});
