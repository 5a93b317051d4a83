/**
 * Two people add, move, colour and delete cards, write in them and draw; one undoes, closes the board and has a failing
 * disk, all at random. Then every card, word and stroke that nobody took away is looked for. More runs, or others:
 *
 *     VITE_RUNS=20000 VITE_SEED=1234 npm test -- noCardLost
 */
import '../../../tests/support/fakeTimers';
import { effect } from '@preact/signals';
import { expect, test, vi } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { board, boardFileText, card, idsOf, stroke } from '../../../tests/support/boardRecords';
import { SeededRandom } from '../../../tests/support/seededRandom';
import type { CanvasFile } from '../../bridge/records/boards';
import type { WatchEvent } from '../../bridge/records/vault';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultError } from '../../bridge/vaultTree';
import { currentToast } from '../../shared/toast/toast';
import { parseCanvasText } from '../document/canvasText';
import { appendStrokes, deleteCanvasItems, patchNodes } from '../document/editCanvas';
import { canvasNodeIndex, inkStrokesOf } from '../document/readCanvas';
import type { CanvasStore } from './CanvasStore';
import { acquireCanvasStore, releaseCanvasStore } from './canvasStores';
import { flushBoards } from './flushBoards';

/**
 * Both tests take the seeds from `seed` up to `seed + runs`, without the last. A failing
 * expectation names its seed, so VITE_SEED with that number and VITE_RUNS=1 repeats that run
 * alone.
 */
const runs = Number(import.meta.env.VITE_RUNS ?? 200);
const seed = Number(import.meta.env.VITE_SEED ?? 1);
const stepsOfOneRun = 40;

/** Cards and strokes by their ids, and every word. A torn word counts as another one. */
function thingsOn(doc: CanvasFile): string[] {
  // Splitting an empty text gives one empty string, which the filter drops; otherwise every blank
  // card would seem to hold a word.
  const words = doc.nodes.flatMap(({ text = '' }) => text.split(/\s+/).filter((word) => word !== ''));
  return [...idsOf(doc.nodes), ...idsOf(inkStrokesOf(doc)), ...words];
}

/**
 * A file that can't be read or parsed holds nothing. So when an act from outside breaks or removes
 * it, all that was in it is noted as taken away by others.
 */
function thingsIn(path: string): string[] {
  try {
    return thingsOn(parseCanvasText(host.files.read(path)));
  } catch {
    return [];
  }
}

/** Programs lay a board out in their own ways. */
const layouts = [boardFileText, JSON.stringify, (doc: CanvasFile) => JSON.stringify(doc, null, 2)] as const;

/** A board, its file, and all that was made there. */
class Run {
  readonly path: string;
  /**
   * Replaced by `reopen`, so acts have to read it from the run each time and not keep it.
   */
  store: CanvasStore;
  /** All that there was, with those who have taken it away. */
  readonly #things = new Map<string, Set<string>>();
  readonly copies = new Set<string>();
  /**
   * Reads both signals, so it runs again when either changes. A message that ends in "is in
   * run3/x.canvas" adds that path, and one about a folder of another run is passed over.
   */
  readonly #stop = effect(() => {
    for (const message of [vaultError.value, currentToast.value?.text]) {
      const copy = /is in (.+)$/.exec(message ?? '')?.[1];
      if (copy?.startsWith(this.folder)) this.copies.add(copy);
    }
  });
  /**
   * One counter for cards, words and strokes. It never goes back, so a thing that was deleted
   * can't be mistaken for a later one.
   */
  #made = 0;

  constructor(
    readonly folder: string,
    readonly random: SeededRandom,
  ) {
    this.path = `${folder}/board.canvas`;
    // Done before the store is acquired, so that card0 to card4 are already in the file when the
    // board opens, and are known as things to look for.
    for (let cards = 0; cards < 5; cards++) this.editOutside((doc) => this.withNewCard(doc));
    this.store = acquireCanvasStore(this.path);
  }

  withNewCard(doc: CanvasFile): CanvasFile {
    const at = this.random.below(doc.nodes.length + 1);
    return { ...doc, nodes: doc.nodes.toSpliced(at, 0, card(`card${this.#made++}`, { text: '' })) };
  }

  /**
   * Only adds to the end, behind white space: "word5" becomes "word5 word6". The words already
   * there stay whole, so writing takes nothing away.
   */
  withNewWord(doc: CanvasFile, id: string): CanvasFile {
    const text = canvasNodeIndex(doc).get(id)?.text ?? '';
    return patchNodes(doc, { [id]: { text: `${text}${this.random.pick([' ', '\n'])}word${this.#made++}` } });
  }

  withAnyEdit(doc: CanvasFile): CanvasFile {
    const id = doc.nodes[this.random.below(doc.nodes.length)]?.id ?? '';
    // Adding and writing stand here twice, so each comes up in two of eight picks and deleting in
    // one: boards tend to grow.
    switch (this.random.pick(['add', 'add', 'write', 'write', 'draw', 'colour', 'move', 'delete'])) {
      case 'add':
        return this.withNewCard(doc);
      case 'write':
        return this.withNewWord(doc, id);
      case 'draw':
        return appendStrokes(doc, [stroke(`stroke${this.#made++}`)]);
      case 'colour':
        return patchNodes(doc, { [id]: { color: String(this.random.below(7)) } });
      case 'move':
        return patchNodes(doc, { [id]: { x: this.random.below(999) } });
      default:
        return deleteCanvasItems(doc, [id]);
    }
  }

  /**
   * Compares the board in the store, while `outside` compares the file. Each side is thus blamed
   * only for what went from the version it was working on.
   */
  byUser(act: (store: CanvasStore) => void): void {
    this.#byHand(
      'user',
      () => thingsOn(this.store.doc.peek()),
      () => act(this.store),
    );
  }

  outside(act: () => void): void {
    this.#byHand('outside', () => thingsIn(this.path), act);
  }

  editOutside(edit = (doc: CanvasFile) => this.withAnyEdit(doc)): void {
    // After the file was broken or removed, the next edit from outside starts from an empty board.
    const doc = thingsIn(this.path).length > 0 ? parseCanvasText(host.files.read(this.path)) : board([]);
    this.outside(() => host.files.write(this.path, this.random.pick(layouts)(edit(doc))));
  }

  reopen(): void {
    // The run holds the only view, so this release disposes the store, and the next line makes a
    // new one for the same path.
    releaseCanvasStore(this.store);
    this.store = acquireCanvasStore(this.path);
  }

  /** Somebody writes in a card, without an end. */
  openCard(): void {
    const { nodes } = this.store.doc.peek();
    this.store.keepOpen(nodes[this.random.below(nodes.length)]?.id ?? '');
  }

  /** Closes the board: what nobody took away, and what is neither in the file nor in a copy that was named. */
  lostThings(): string[] {
    releaseCanvasStore(this.store);
    // Time passes before the effect is stopped, so that a copy which is named only after closing
    // still counts. The folder goes last, once everything in it has been read.
    vi.advanceTimersByTime(20_000);
    this.#stop();
    const found = new Set([this.path, ...this.copies].flatMap(thingsIn));
    host.files.remove(this.folder);
    return [...this.#things].filter(([id, takers]) => takers.size === 0 && !found.has(id)).map(([id]) => id);
  }

  /** Who took a card away can bring it back by undoing that. */
  #byHand(who: string, read: () => string[], act: () => void): void {
    // Example: the user deletes card3, so its takers are {user}; undoing empties the set, and
    // card3 must be found again. If others had deleted it too, {outside} remains and it may be
    // missing. What vanishes between acts, as in a merge or a save, gets no taker and so counts as
    // lost.
    const before = read();
    act();
    const after = read();
    for (const id of before) if (!after.includes(id)) this.#things.get(id)?.add(who);
    for (const id of after.filter((id) => !before.includes(id))) {
      const takers = this.#things.get(id) ?? new Set();
      takers.delete(who);
      this.#things.set(id, takers);
    }
  }
}

const blockingMethods = ['write', 'readText', 'meta', 'conflictSidecar', 'canvasFormat'] as const;

/** What may happen, with how often. */
const acts: Readonly<Record<string, readonly [often: number, act: (run: Run) => void]>> = {
  edit: [30, (run) => run.byUser((store) => store.apply('Edit', (doc) => run.withAnyEdit(doc)))],
  undo: [4, (run) => run.byUser((store) => store.undo())],
  redo: [3, (run) => run.byUser((store) => store.redo())],
  wait: [18, ({ random }) => vi.advanceTimersByTime(random.pick([1, 30, 60, 399, 500, 6000]))],
  flush: [3, flushBoards],
  reopen: [4, (run) => run.reopen()],
  openCard: [3, (run) => run.openCard()],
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
  // Writes the same text itself and then throws, so the store sees a failed save although the file
  // has changed. `withTriedSaves` is about such saves.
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

test('whatever happens, all that nobody took away can be found', { timeout: 600_000 }, () => {
  // Each name is repeated as often as its weight says. The weights add up to 90, so "edit" with 30
  // is about every third step.
  const names = Object.entries(acts).flatMap(([name, [often]]) => Array<string>(often).fill(name));
  resetHost();
  for (let number = seed; number < seed + runs; number++) {
    const run = new Run(`run${number}`, new SeededRandom(number * 7919));
    // All steps are drawn before the first is carried out, so that a failure can list them. The
    // acts go on drawing from the same generator, so changing the number or order of draws gives
    // every seed another course.
    const steps = Array.from({ length: stepsOfOneRun }, () => names[run.random.below(names.length)] ?? 'wait');
    for (const step of steps) acts[step]?.[1](run);
    resetHost();
    expect(run.lostThings(), `seed ${number}: ${steps.join(' ')}`).toEqual([]);
  }
});

test('as long as two people write in different cards, no copy is made and all of it is in the file', () => {
  resetHost();
  for (let number = seed; number < seed + runs; number++) {
    const run = new Run(`pair${number}`, new SeededRandom(number * 104_729));
    // The run starts with five cards, so both ids exist. The user writes only in the first and the
    // others only in the second.
    const [mine = '', theirs = ''] = idsOf(run.store.doc.peek().nodes);
    const words = new Set<string>();
    const writeIn = (id: string) => (doc: CanvasFile) => {
      const written = run.withNewWord(doc, id);
      // The new word is the last one, since `withNewWord` adds to the end.
      words.add(canvasNodeIndex(written).get(id)?.text?.split(/\s/).at(-1) ?? '');
      return written;
    };
    // Never changes a text or deletes anything, but may touch either card on both sides. That
    // still needs no copy: `mergeBoards` reports conflicts for written texts alone, and settles a
    // position or colour without one.
    const decorate = (doc: CanvasFile) => {
      const id = run.random.pick([mine, theirs]);
      const looks = { x: run.random.below(999), color: String(run.random.below(7)) };
      // Picks a function and then calls it, so that only the chosen edit is made and draws its
      // numbers.
      return run.random.pick([
        () => patchNodes(doc, { [id]: looks }),
        () => run.withNewCard(doc),
        () => appendStrokes(doc, [stroke(`line${words.size}${run.random.below(1e9)}`)]),
      ])();
    };
    run.store.keepOpen(mine);
    for (let step = 0; step < stepsOfOneRun; step++) {
      run.random.pick([
        () => run.byUser((store) => store.apply('Write', writeIn(mine), { coalesce: 'text' })),
        () => run.byUser((store) => store.apply('Decorate', decorate)),
        () => run.editOutside(writeIn(theirs)),
        () => run.editOutside(decorate),
        () => vi.advanceTimersByTime(run.random.pick([30, 399, 500])),
      ])();
    }
    // The words are looked for in the file alone, while the board is still open and right after
    // the flush, with no time passing between.
    flushBoards();
    const found = thingsIn(run.path);
    expect(
      [...words].filter((word) => !found.includes(word)),
      `seed ${number}`,
    ).toEqual([]);
    // `lostThings` comes first in the list because it closes the board: a copy made only then is
    // in `copies` by the time they are spread.
    expect([run.lostThings(), [...run.copies]], `seed ${number}`).toEqual([[], []]);
  }
});
