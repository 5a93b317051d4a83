import { expect, test, vi } from 'vitest';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { createHost } from '../createHost';
import { memoryFiles } from '../memoryFiles';

const folders = ['', 'a/', 'b/', 'a/b/', 'b/a/'] as const;
const names = ['x', 'y', 'z'] as const;
const forms = [
  (folder: string, name: string) => `[[${folder}${name}]]`,
  (_: string, name: string) => `[[${name}]]`,
  (_: string, name: string) => `[[${name}.md#Part|shown]]`,
  (folder: string, name: string) => `[[../${folder}${name}]]`,
  (folder: string, name: string) => `![[/${folder}${name}]]`,
] as const;

test('on a full disk a file keeps its name, and every link its target', () => {
  const files = memoryFiles();
  let writesLeft = Number.POSITIVE_INFINITY;
  const write: typeof files.write = (...args) => {
    if (writesLeft-- === 0) throw new Error('the disk is full');
    return files.write(...args);
  };
  const page = createHost({ ...files, write }).connect(null, vi.fn());
  const texts = {
    'a/Plan.md': '[[./b]]',
    'a/b.md': '[[Plan]]',
    'c.md': '[[a/Plan]]',
    'd.canvas': '{"file":"a/Plan.md"}',
    'e.base': 'filters: file.inFolder("a")\n',
  };
  for (const [path, text] of Object.entries(texts)) page.call('write', [path, text]);
  const moves = [
    ['a/Plan.md', 'c/Goals.md'],
    ['a', 'z'],
  ] as const;
  for (const [from, to] of moves) {
    for (const room of [0, 1, 2]) {
      writesLeft = room;
      expect(() => page.call('movePath', [from, to])).toThrow('the disk is full');
      const now = Object.keys(texts).map((path) => [path, page.call('readText', [path])]);
      expect(Object.fromEntries(now), `${from} with ${room} writes`).toEqual(texts);
    }
    expect(page.call('exists', [to])).toBe(false);
  }
});

test('whatever is renamed or moved among files of the same names, every link means what it meant', () => {
  const random = new SeededRandom(7);
  for (let round = 0; round < 300; round++) {
    const files = memoryFiles();
    const page = createHost(files).connect(null, vi.fn());
    const call = (method: string, ...args: string[]) => page.call(method, args);
    const paths = folders
      .flatMap((folder) => names.map((name) => `${folder}${name}.md`))
      .filter(() => random.below(10) < 6);
    const links = () => Array.from({ length: 3 }, () => random.pick(forms)(random.pick(folders), random.pick(names)));
    const texts = new Map(paths.map((path) => [path, links().join('\n')]));
    for (const [path, text] of texts) call('write', path, text);
    const linking = (path: string) => (call('backlinks', path) as { from: string }[]).map(({ from }) => from);
    const before = paths.map((path) => [path, linking(path)] as const);

    const from = random.below(10) < 3 ? random.pick(['a', 'b', 'a/b'] as const) : random.pick(paths as [string]);
    const to = from.endsWith('.md')
      ? `${random.pick(folders)}${random.pick(names)}.md`
      : `${random.pick(['', 'a/', 'n/'] as const)}${random.pick(['b', 'm'] as const)}`;
    try {
      call('movePath', from, to);
    } catch {
      continue;
    }
    const moved = (path: string) =>
      path === from || path.startsWith(`${from}/`) ? to + path.slice(from.length) : path;
    const told = [...texts].map(([path, text]) => `${path}: ${text.replaceAll('\n', ' ')}`).join('\n');
    for (const [path, notes] of before) {
      // A link that led nowhere may lead to a new name.
      expect(linking(moved(path)), `${path} after ${from} → ${to}\n${told}`).toEqual(
        expect.arrayContaining(notes.map(moved)),
      );
    }
  }
});
