import { afterEach, expect, test, vi } from 'vitest';
import { host } from '../support/pageHost';
import type { ExplorerSnapshot } from '../../src/bridge/records/explorer';
import { noteWritten } from '../../src/bridge/vaultChanges';
import { orvuContent } from '../../src/shell/orvuContent';
import { setIcon } from '../../src/state/explorer/layoutEntries';
import { startPage } from '../support/testPage';

const snapshot = (): ExplorerSnapshot => JSON.parse(orvuContent.explorerSnapshot());
const layout = () => JSON.parse(host.files.read('.orvu/explorer.json'));
const sentCount = () => host.events.all.filter(({ name }) => name === 'explorer').length;

afterEach(() => void vi.useRealTimers());

test('the host is told of the tree as it is shown, with every icon ready to draw', async () => {
  expect(orvuContent.explorerSnapshot()).toBe('null');
  expect(() => orvuContent.pageStyle('a.md')).toThrow('orvuContent.pageStyle: init has not run');
  for (const path of ['Zqx/Zqx.md', 'Zqx/a.md', 'Zqx/b.md', 'c.md']) host.files.write(path, '');
  host.files.write('Banner.md', '---\nbanner: hut.png\nbanner_y: 0.2\nkept: 1\n---\nText\n');
  host.files.write('hut.png', '');
  const icons = {
    '': 'ph:acorn',
    'Zqx/a.md': 'emoji:🍐',
    'Zqx/b.md': 'image:b.png#0.5,0.5,1,1',
    'c.md': 'No icon!',
  };
  const stored = { version: 5, icons, order: { Zqx: ['b.md', 'a.md'] }, folderSort: { Zqx: { sort: 'manual' } } };
  host.files.write('.orvu/explorer.json', JSON.stringify(stored));
  host.files.write('.orvu/users/local/preferences.json', '{"folderNoteRow": false}');
  const told = host.events.next('explorer');
  startPage();

  expect(await told).toEqual(snapshot());
  const { root, icons: exported, ...rest } = snapshot();
  expect(rest).toMatchObject({ v: 1, files: 6, folders: 1, vaultIcon: 'ph:acorn' });
  expect(root[0]).toEqual({
    ...{ p: 'Zqx', n: 'Zqx', d: true, k: 'folder', i: 'folder', io: 'folder-open', fn: 'Zqx/Zqx.md' },
    c: ['b.md', 'a.md'].map((n) => ({ p: `Zqx/${n}`, n, d: false, k: 'md', i: Reflect.get(icons, `Zqx/${n}`) })),
  });
  expect(root.find(({ p }) => p === 'c.md')?.i).toBe('No icon!');
  expect(exported['No icon!']).toBeUndefined();
  expect(exported).toMatchObject({
    'emoji:🍐': { emoji: '🍐' },
    'image:b.png#0.5,0.5,1,1': { image: '.orvu/icons/b.png' },
    'folder-open': { svg: expect.stringMatching(/^<svg xmlns=.* fill="none" stroke="currentColor" .*<path /) },
    'ph:acorn': { svg: expect.stringContaining('viewBox="0 0 256 256" fill="currentColor" stroke="none"') },
  });
});

test("a device's own order is told beside that of the vault", async () => {
  const told = host.events.next('explorer');
  orvuContent.setDeviceOverrides({ treeSort: 'modified' });
  expect(await told).toMatchObject({ sort: 'modified', vaultSort: 'name' });
});

test('a snapshot waits for rest, but no longer than a second, and is not sent twice', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  noteWritten();
  vi.advanceTimersByTime(1000);
  const before = sentCount();
  for (let step = 0; step < 5; step++) {
    expect(sentCount()).toBe(before);
    setIcon('c.md', `emoji:${step}`);
    vi.advanceTimersByTime(200);
  }
  expect(sentCount()).toBe(before + 1);
  noteWritten();
  vi.advanceTimersByTime(2000);
  expect(sentCount()).toBe(before + 1);
});

test('style and cover are in the file when the member returns', () => {
  orvuContent.setPageStyle('c.md', '{"font":"serif"}');
  orvuContent.setCover('Zqx', 'hut.png');
  expect(orvuContent.pageStyle('c.md')).toBe('{"font":"serif"}');
  expect(layout()).toMatchObject({
    pageStyle: { 'c.md': { font: 'serif' } },
    covers: { Zqx: { path: 'hut.png', y: 50 } },
  });

  orvuContent.setPageStyle('c.md');
  orvuContent.setCover('Zqx', '');
  orvuContent.setCover('Banner.md', null);
  expect([orvuContent.pageStyle('c.md'), layout().pageStyle, layout().covers]).toEqual(['null', {}, {}]);
  expect(host.files.read('Banner.md')).toBe('---\nkept: 1\n---\nText\n');
});
