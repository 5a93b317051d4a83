import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { loadVault } from '../../src/bridge/vaultChanges';
import { filePathSet } from '../../src/bridge/vaultTree';
import { currentEditorView } from '../../src/editor/currentEditor';
import { orvuContent } from '../../src/shell/orvuContent';
import { flushExplorerLayout } from '../../src/state/explorer/explorerLayout';
import { iconOf, setIcon } from '../../src/state/explorer/layoutEntries';
import { renamePath } from '../../src/state/files/moveFiles';
import { openText, startPage } from '../support/testPage';

const lines = Array.from({ length: 60 }, (_, line) => `Line ${line}.\n`).join('\n');

beforeAll(async () => {
  startPage();
  await loadVault();
});

beforeEach(() => {
  host.reset();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
});
afterEach(() => void vi.useRealTimers());

/** The page's clock goes on with each look, so that a busy machine lets none of its waits run out. */
const soon = <Found>(look: () => Found) =>
  expect.poll(() => {
    vi.advanceTimersByTime(50);
    return look();
  });

const mount = (path: string, surface = 'markdown') => orvuContent.mount({ path, surface, editable: true });

/** As the app does when the page tells where the file is. */
async function follow(path: string, surface?: string): Promise<void> {
  await soon(() => host.events.all).toContainEqual({ name: 'navigate', payload: { target: path, kind: 'note' } });
  mount(path, surface);
}

function copy(from: string, to: string): void {
  host.files.write(to, host.files.read(from));
}

test.each<[string, (from: string, to: string) => unknown]>([
  ['the page, and the host mounts it', (from, to) => [renamePath(from, to), follow(to)][1]],
  [
    'another program, and the host tells, then mounts it',
    (from, to) => {
      copy(from, to);
      host.files.remove(from);
      return follow(to);
    },
  ],
  [
    'the host, which mounts it and then tells',
    (from, to) => {
      copy(from, to);
      host.files.remove(from);
      mount(to);
    },
  ],
  [
    'a sync that brings the new name late',
    async (from, to) => {
      const text = host.files.read(from);
      host.files.remove(from);
      await expect.poll(() => filePathSet.peek().has(from)).toBe(false);
      vi.advanceTimersByTime(1000);
      host.files.write(to, text);
      await follow(to);
    },
  ],
  [
    'a sync that takes the old name away late',
    async (from, to) => {
      copy(from, to);
      await expect.poll(() => filePathSet.peek().has(to)).toBe(true);
      vi.advanceTimersByTime(1000);
      host.files.remove(from);
      await follow(to);
    },
  ],
])('who writes in a note goes on when it is renamed by %s', async (by, rename) => {
  const [from, to] = [`${by}.md`, `${by}, renamed.md`];
  host.files.write(from, lines);
  await openText(from);
  const view = currentEditorView();
  const scroller = document.querySelector('.orvu-note-scroll');
  view?.focus();
  view?.dispatch({ selection: { anchor: lines.indexOf(' 30') }, scrollIntoView: true });
  await userEvent.keyboard(' one');
  await new Promise(requestAnimationFrame);
  const place = scroller?.scrollTop;
  setIcon(from, 'leaf');
  flushExplorerLayout();
  await rename(from, to);
  await userEvent.keyboard(' two');
  await soon(() => host.files.exists(to) && /^.*30\.$/m.exec(host.files.read(to))?.[0]).toBe('Line one two 30.');
  vi.advanceTimersByTime(5000);
  expect([currentEditorView(), scroller?.isConnected, scroller?.scrollTop]).toEqual([view, true, place]);
  expect(host.files.exists(from)).toBe(false);
  expect([iconOf(from), iconOf(to)]).toEqual([undefined, 'leaf']);
  expect(host.calls.filter(({ method }) => method === 'conflictSidecar')).toEqual([]);
  expect(document.body.textContent).not.toContain('Not saved');
  while (orvuContent.command('undo'));
  expect(view?.state.sliceDoc()).toBe(lines);
});

test('whoever has to choose between two versions is still asked once the file has another name', async () => {
  host.files.write('Rent.md', lines);
  await openText('Rent.md');
  currentEditorView()?.dispatch({ changes: { from: 0, insert: 'My ' }, userEvent: 'input.type' });
  host.files.write('Rent.md', `Your ${lines}`);
  const asked = () =>
    host.events.all
      .filter(({ name }) => name === 'conflict')
      .map(({ payload }) => Reflect.get(Object(payload), 'path'));
  await soon(asked).toEqual(['Rent.md']);
  copy('Rent.md', 'Lease.md');
  host.files.remove('Rent.md');
  await follow('Lease.md');
  await soon(asked).toEqual(['Rent.md', 'Lease.md']);
  const names = host.events.all.map(({ name }) => name);
  expect(names.lastIndexOf('conflict')).toBeGreaterThan(names.lastIndexOf('navigate'));
  orvuContent.resume();
  await soon(() => host.files.read('Lease.md')).toBe(`My ${lines}`);
});
