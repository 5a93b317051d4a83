/**
 * Adds, moves and deletes cards, undoes, changes the file from outside, lets the disk fail and closes the board, all at
 * random, and then looks for every card that nobody deleted. More runs, or others:
 *
 *     VITE_RUNS=20000 VITE_SEED=1234 npm test -- noCardLost
 */
import '../../../tests/support/fakeTimers';
import { effect } from '@preact/signals';
import { expect, test, vi } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { board, boardFileText, card, idsOf } from '../../../tests/support/boardRecords';
import { SeededRandom } from '../../../tests/support/seededRandom';
import type { CanvasFile } from '../../bridge/records/boards';
import type { WatchEvent } from '../../bridge/records/vault';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultError } from '../../bridge/vaultTree';
import { currentToast } from '../../shared/toast/toast';
import { parseCanvasText } from '../document/canvasText';
import { deleteCanvasItems, patchNodes } from '../document/editCanvas';
import type { CanvasStore } from './CanvasStore';
import { acquireCanvasStore, releaseCanvasStore } from './canvasStores';
import { flushBoards } from './flushBoards';

const runs = Number(import.meta.env.VITE_RUNS ?? 200);
const seed = Number(import.meta.env.VITE_SEED ?? 1);
const stepsOfOneRun = 40;

function cardsIn(path: string): string[] {
  try {
    return idsOf(parseCanvasText(host.files.read(path)).nodes);
  } catch {
    return [];
  }
}

/** A board, its file, and all cards that were made there. */
class Run {
  readonly path: string;
  store: CanvasStore;
  /** Every card that there was, with those who have taken it away. */
  readonly #cards = new Map<string, Set<string>>();
  readonly #copies = new Set<string>();
  readonly #stop = effect(() => {
    for (const message of [vaultError.value, currentToast.value?.text]) {
      const copy = /is in (.+)$/.exec(message ?? '')?.[1];
      if (copy) this.#copies.add(copy);
    }
  });
  #made = 0;

  constructor(
    readonly folder: string,
    readonly random: SeededRandom,
  ) {
    this.path = `${folder}/board.canvas`;
    for (let cards = 0; cards < 5; cards++) this.editOutside((doc) => this.withNewCard(doc));
    this.store = acquireCanvasStore(this.path);
  }

  withNewCard(doc: CanvasFile): CanvasFile {
    const at = this.random.below(doc.nodes.length + 1);
    return { ...doc, nodes: doc.nodes.toSpliced(at, 0, card(`card${this.#made++}`)) };
  }

  withAnyEdit(doc: CanvasFile): CanvasFile {
    const id = doc.nodes[this.random.below(doc.nodes.length)]?.id ?? '';
    const edit = this.random.pick(['add', 'add', 'add', 'move', 'delete']);
    if (edit === 'add') return this.withNewCard(doc);
    return edit === 'move' ? patchNodes(doc, { [id]: { x: this.random.below(999) } }) : deleteCanvasItems(doc, [id]);
  }

  byUser(act: (store: CanvasStore) => void): void {
    this.#byHand(
      'user',
      () => idsOf(this.store.doc.peek().nodes),
      () => act(this.store),
    );
  }

  outside(act: () => void): void {
    this.#byHand('outside', () => cardsIn(this.path), act);
  }

  editOutside(edit = (doc: CanvasFile) => this.withAnyEdit(doc)): void {
    const doc = cardsIn(this.path).length > 0 ? parseCanvasText(host.files.read(this.path)) : board([]);
    this.outside(() => host.files.write(this.path, boardFileText(edit(doc))));
  }

  reopen(): void {
    releaseCanvasStore(this.store);
    this.store = acquireCanvasStore(this.path);
  }

  /** Closes the board: the cards that nobody took away, and that are neither in the file nor in a copy that was named. */
  lostCards(): string[] {
    releaseCanvasStore(this.store);
    vi.advanceTimersByTime(20_000);
    this.#stop();
    const found = new Set([this.path, ...this.#copies].flatMap(cardsIn));
    host.files.remove(this.folder);
    return [...this.#cards].filter(([id, takers]) => takers.size === 0 && !found.has(id)).map(([id]) => id);
  }

  /** Who took a card away can bring it back by undoing that. */
  #byHand(who: string, read: () => string[], act: () => void): void {
    const before = read();
    act();
    const after = read();
    for (const id of before) if (!after.includes(id)) this.#cards.get(id)?.add(who);
    for (const id of after.filter((id) => !before.includes(id))) {
      const takers = this.#cards.get(id) ?? new Set();
      takers.delete(who);
      this.#cards.set(id, takers);
    }
  }
}

const blockingMethods = ['write', 'readText', 'meta', 'reconcile', 'conflictSidecar', 'canvasFormat'] as const;

/** What may happen, with how often. */
const acts: Readonly<Record<string, readonly [often: number, act: (run: Run) => void]>> = {
  edit: [30, (run) => run.byUser((store) => store.apply('Edit', (doc) => run.withAnyEdit(doc)))],
  undo: [4, (run) => run.byUser((store) => store.undo())],
  redo: [3, (run) => run.byUser((store) => store.redo())],
  wait: [18, ({ random }) => vi.advanceTimersByTime(random.pick([1, 30, 60, 399, 500, 6000]))],
  flush: [3, flushBoards],
  reopen: [4, (run) => run.reopen()],
  editOutside: [12, (run) => run.editOutside()],
  breakOutside: [1, (run) => run.outside(() => host.files.write(run.path, '{"nodes": ['))],
  removeOutside: [1, (run) => run.outside(() => host.files.remove(run.path))],
  beQuicker: [4, (run) => host.before(run.random.pick(blockingMethods), () => run.editOutside())],
  refuse: [4, ({ random }) => host.fail(random.pick(blockingMethods), 'ORVU_ERROR: no answer', 1 + random.below(2))],
  fullDisk: [2, ({ random }) => failWrites(1 + random.below(4))],
  loseAnswer: [1, loseAnswer],
};

function failWrites(times: number): void {
  for (const method of ['write', 'conflictSidecar']) host.fail(method, 'ORVU_ERROR: the disk is full', times);
}

/** The host writes the file, but the page never hears of it. */
function loseAnswer(): void {
  host.before('write', (path: string, text: string, expected: string) => {
    vaultStore().write(path, text, expected);
    throw new Error('ORVU_ERROR: no answer');
  });
}

function resetHost(): void {
  host.reset();
  host.onPush('applyWatchEvents', (events) => fanOutWatchEvents(events as readonly WatchEvent[]));
}

setVaultSettings(host.initOptions());

test('whatever happens, every card that nobody deleted can be found', { timeout: 600_000 }, () => {
  const names = Object.entries(acts).flatMap(([name, [often]]) => Array<string>(often).fill(name));
  resetHost();
  for (let number = seed; number < seed + runs; number++) {
    const run = new Run(`run${number}`, new SeededRandom(number * 7919));
    const steps = Array.from({ length: stepsOfOneRun }, () => names[run.random.below(names.length)] ?? 'wait');
    for (const step of steps) acts[step]?.[1](run);
    resetHost();
    expect(run.lostCards(), `seed ${number}: ${steps.join(' ')}`).toEqual([]);
  }
});
