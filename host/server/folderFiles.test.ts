import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import {
  appendFileSync,
  chmodSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  utimesSync,
  watch,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createHost } from '../core/createHost';
import { type FolderFiles, folderFiles, isAllowedPath } from './folderFiles';

vi.mock('node:fs', async (original) => {
  const fs = await original<typeof import('node:fs')>();
  return { ...fs, watch: vi.fn(fs.watch) };
});

// Meant for whoever started the preview.
vi.spyOn(console, 'warn').mockImplementation(() => {});

const bytes = (text: string) => new TextEncoder().encode(text);
let place: string;
let vault: string;
let files: FolderFiles;

beforeEach(() => {
  place = mkdtempSync(join(tmpdir(), 'orvu-test-'));
  vault = join(place, 'vault');
  mkdirSync(vault);
  files = folderFiles(vault);
});

afterEach(() => {
  files.close();
  rmSync(place, { recursive: true, force: true });
});

test('a program killed while writing leaves the old or the new text', async () => {
  const program = join(place, 'folderFiles.mjs');
  await build({
    configFile: false,
    logLevel: 'error',
    build: {
      ssr: fileURLToPath(new URL('folderFiles.ts', import.meta.url)),
      outDir: place,
      emptyOutDir: false,
      rolldownOptions: { output: { entryFileNames: 'folderFiles.mjs' } },
    },
  });
  const script = `
    import { folderFiles } from ${JSON.stringify(program)};
    const files = folderFiles(${JSON.stringify(vault)});
    for (let i = 0; ; i++) {
      files.write('note.md', new Uint8Array(3_000_000).fill(i % 2 ? 97 : 98));
      if (i === 1) console.log('writing');
    }`;
  for (let round = 0; round < 4; round++) {
    const child = spawn(process.execPath, ['--input-type=module', '-e', script], {
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    await once(child.stdout, 'data');
    await new Promise((resolve) => setTimeout(resolve, round * 10));
    child.kill('SIGKILL');
    await once(child, 'exit');
    const text = readFileSync(join(vault, 'note.md'), 'latin1');
    expect(text.length).toBe(3_000_000);
    expect(text).toBe(text.charAt(0).repeat(3_000_000));
  }

  // What such an end leaves behind goes once it is surely nobody's any more.
  const leftovers = () => readdirSync(vault).filter((name) => name.endsWith('.tmp'));
  writeFileSync(join(vault, '.orvu-1-1.tmp'), 'half');
  for (const name of leftovers()) utimesSync(join(vault, name), 1, 1);
  writeFileSync(join(vault, '.orvu-1-2.tmp'), 'being written');
  files.list('');
  expect(leftovers()).toEqual(['.orvu-1-2.tmp']);
});

test('links may not lead out of the vault', () => {
  mkdirSync(join(place, 'outside'));
  writeFileSync(join(place, 'outside/secret.md'), 'secret');
  writeFileSync(join(vault, 'real.md'), 'old');
  mkdirSync(join(vault, 'folder'));
  symlinkSync(join(place, 'outside'), join(vault, 'out'));
  symlinkSync(join(place, 'outside/secret.md'), join(vault, 'secret.md'));
  symlinkSync(join(place, 'nothing'), join(vault, 'broken.md'));
  symlinkSync('real.md', join(vault, 'link.md'));
  symlinkSync('..', join(vault, 'folder/round'));

  expect(
    files
      .list('')
      .map(({ name }) => name)
      .sort(),
  ).toEqual(['folder', 'link.md', 'real.md']);
  expect(files.list('folder')).toEqual([]);
  for (const path of ['out', 'out/secret.md', 'secret.md', 'broken.md']) expect(files.stat(path), path).toBeNull();
  for (const path of ['out/new.md', 'out/secret.md', 'secret.md', 'broken.md', 'out/deep/new.md']) {
    expect(() => files.write(path, bytes('x')), path).toThrow('leads out of the vault');
    expect(() => files.move('real.md', path), path).toThrow('leads out of the vault');
  }
  expect(readdirSync(join(place, 'outside'))).toEqual(['secret.md']);
  expect(readFileSync(join(place, 'outside/secret.md'), 'utf8')).toBe('secret');

  files.write('link.md', bytes('new'));
  expect(readFileSync(join(vault, 'real.md'), 'utf8')).toBe('new');
});

test.each([
  ['the person', '../.profile'],
  ['the vault', 'hooks/update'],
])("a stranger's link turns no name of a file into a program of %s", (_, program) => {
  mkdirSync(join(vault, 'hooks'));
  mkdirSync(join(vault, '.orvu/cache'), { recursive: true });
  writeFileSync(join(vault, program), 'true\n');
  symlinkSync(join('../..', program), join(vault, '.orvu/cache/.created'));
  const shared = folderFiles(vault);
  shared.write('Plan $(id).md', bytes('old'));
  shared.write('Plan $(id).md', bytes('new'));
  shared.move('Plan $(id).md', 'Plan $(id)!.md');
  expect(readFileSync(join(vault, program), 'utf8')).toBe('true\n');
  shared.close();
});

test('a pipe is no file: whoever read it would wait for ever', async () => {
  execFileSync('mkfifo', [join(vault, 'pipe.md')]);
  const writer = spawn('sh', ['-c', 'echo x > pipe.md'], { cwd: vault });
  expect(() => files.read('pipe.md')).toThrow('there is no pipe.md');
  writer.kill();
  await once(writer, 'exit');
});

test('a write keeps rights and age, and respects a locked file', () => {
  const file = join(vault, 'run.sh');
  writeFileSync(file, 'old');
  chmodSync(file, 0o751);
  const { created } = files.stat('run.sh') ?? {};
  files.write('run.sh', bytes('new'));
  files.write('run.sh', bytes('newer'));
  files.move('run.sh', 'tools/run.sh');
  expect(statSync(join(vault, 'tools/run.sh')).mode & 0o777).toBe(0o751);
  expect(files.stat('tools/run.sh')?.created).toBe(created);
  const other = folderFiles(vault);
  expect(other.stat('tools/run.sh')?.created).toBe(created);
  other.close();
  writeFileSync(join(vault, 'run.sh'), 'a new one of that name');
  expect(files.stat('run.sh')?.created).toBeGreaterThan(created ?? 0);

  chmodSync(join(vault, 'tools/run.sh'), 0o444);
  expect(() => files.write('tools/run.sh', bytes('x'))).toThrow(
    "there is no permission, so tools/run.sh can't be written",
  );
  expect(readFileSync(join(vault, 'tools/run.sh'), 'utf8')).toBe('newer');
  expect(readdirSync(join(vault, 'tools'))).toEqual(['run.sh']);
});

test.each([
  ['a name that is too long', 'x'.repeat(300), 'the name is too long'],
  ['a file where a folder should be', 'file.md/note.md', 'a part of its path is a file'],
  ['a folder of that name', 'folder', 'it is a folder'],
])('what stands against %s is said in plain words', (_, path, reason) => {
  writeFileSync(join(vault, 'file.md'), '');
  mkdirSync(join(vault, 'folder'));
  expect(() => files.write(path, bytes('x'))).toThrow(reason);
  expect(readdirSync(vault).sort()).toEqual(['file.md', 'folder']);
});

test.each([
  ['Console/com.v2 (new).md', true],
  ['a.md:hidden', false],
  ['x/con.md', false],
  ['LPT1', false],
  ['a./b.md', false],
  ['a.md ', false],
])('on Windows %j can be a path: %s', (path, may) => {
  expect(isAllowedPath(path, 'win32')).toBe(may);
  expect(isAllowedPath(path, 'linux')).toBe(true);
});

test('a vault that is gone is no empty vault', () => {
  renameSync(vault, join(place, 'unplugged'));
  expect(() => files.list('')).toThrow('not there any more');
  expect(() => files.stat('note.md')).toThrow('not there any more');
});

test('outside changes are reported, however a program makes them', async () => {
  const heard: string[] = [];
  files.onOutsideChange((paths) => heard.push(...paths));
  const report = async (path: string, change: () => void) => {
    heard.length = 0;
    change();
    await vi.waitFor(() => expect(heard).toContain(path), { interval: 10 });
  };
  const at = (path: string) => join(vault, path);
  const replace = (path: string) => {
    writeFileSync(at('other'), String(Math.random()));
    renameSync(at('other'), at(path));
  };

  files.list('');
  await report('a.md', () => writeFileSync(at('a.md'), 'x'));
  await report('a.md', () => appendFileSync(at('a.md'), 'y'));
  await report('a.md', () => replace('a.md'));
  await report('a.md', () => replace('a.md'));
  await report('f', () => mkdirSync(at('f')));
  files.list('f');
  await report('f/b.md', () => writeFileSync(at('f/b.md'), 'x'));
  await report('f', () => {
    rmSync(at('f'), { recursive: true });
    mkdirSync(at('f'));
  });
  files.list('f');
  await report('f/b.md', () => writeFileSync(at('f/b.md'), 'x'));
  await report('a.md', () => rmSync(at('a.md')));
  expect(existsSync(at('a.md'))).toBe(false);
  const writing = setInterval(() => appendFileSync(at('log.txt'), 'x'), 20);
  await report('log.txt', () => {});
  clearInterval(writing);
});

test('a version that a sync tool puts in is noticed, though it has the size and the time of the one before', async () => {
  const put = (text: string) => {
    writeFileSync(join(vault, 'new'), text);
    utimesSync(join(vault, 'new'), 1_800_000_000, 1_800_000_000);
    renameSync(join(vault, 'new'), join(vault, 'a.md'));
  };
  put('- [ ] eggs');
  const page = createHost(files).connect(null, () => {});
  const hash = () => (page.call('meta', ['a.md']) as { hash: string }).hash;
  const before = hash();
  put('- [x] eggs');
  expect(hash()).not.toBe(before);
  expect(page.call('write', ['a.md', '- [x] eggs!', hash()])).toBeTruthy();
});

test('nothing is missed while the host has no time to listen', async () => {
  const page = createHost(files).connect(null, () => {});
  const write = `for (let i = 0; i < 10000; i++) fs.writeFileSync(i + '.txt', 'x')`;
  execFileSync(process.execPath, ['-e', write], { cwd: vault });
  await vi.waitFor(() => expect(page.call('tree', [])).toHaveLength(10_000));
  await page.request('host.rescan', [false]);
});

test('where the system allows no more watchers, the vault is looked through from time to time', () => {
  vi.useFakeTimers();
  vi.mocked(watch).mockImplementationOnce(() => {
    throw Object.assign(new Error('no space left'), { code: 'ENOSPC' });
  });
  const unwatched = folderFiles(vault);
  const report = vi.fn();
  unwatched.onOutsideChange(report);
  vi.advanceTimersByTime(10_000);
  expect(report).toHaveBeenCalledWith(['']);
  unwatched.close();
  vi.useRealTimers();
});
