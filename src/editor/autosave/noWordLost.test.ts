/**
 * Writes, undoes, changes files from outside, lets the disk fail, opens and closes editors, all at random, and then looks
 * for every word that nobody deleted. A word is one letter here that occurs nowhere else, so none can be cut in two.
 *
 * `npm test` runs it for three seconds. As long as one likes, and with a seed:
 *
 *     VITE_SECONDS=600 VITE_SEED=1234 npm test -- noWordLost
 *
 * A failure prints the fewest steps that still lose a word. To take them again: VITE_STEPS='[["type",0,5,1],…]'
 */
import '../../../host/testing/oneClock';
import { effect } from '@preact/signals';
import { expect, test, vi } from 'vitest';
import { host } from '../../../host/testing/pageHost';
import { SeededRandom } from '../../../host/testing/seededRandom';
import type { VaultEntry, WatchEvent } from '../../bridge/records/vault';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultError } from '../../bridge/vaultTree';
import { TestPane } from './testPane';

const seconds = Number(import.meta.env.VITE_SECONDS ?? 3);
const seed = Number(import.meta.env.VITE_SEED ?? vi.getRealSystemTime() % 1_000_000);
const givenSteps: string | undefined = import.meta.env.VITE_STEPS;

/** What happens, and three numbers for whom, where and how. Any numbers do, so steps can be left out of a list. */
type Step = readonly [act: string, who: number, where: number, how: number];
type Act = (world: World, who: number, where: number, how: number) => void;

const stepsOfOneRun = 40;
const fileNames = ['a.md', 'b.md', 'folder/c.md'] as const;

/** What may happen, with how often. */
const acts: Readonly<Record<string, readonly [often: number, act: Act]>> = {
  type: [30, (world, who, where, how) => world.type(who, where, how)],
  erase: [4, (world, who, where, how) => world.erase(who, where, how)],
  undo: [4, (world, who) => world.inEditor(who, (pane) => pane.undo())],
  redo: [3, (world, who) => world.inEditor(who, (pane) => pane.redo())],
  wait: [14, (_, _who, _where, how) => vi.advanceTimersByTime([1, 30, 60, 399, 500][how % 5] ?? 0)],
  leave: [4, (world, who) => world.pane(who)?.leave()],
  save: [3, (world, who) => world.pane(who)?.save()],
  keepMine: [3, (world, who) => world.pane(who)?.keepMine()],
  open: [5, (world, who) => world.open(who)],
  close: [4, (world, who) => world.close(who)],
  changeOutside: [12, (world, who, where, how) => world.changeOutside(who, where, how)],
  removeOutside: [1, (world, who) => world.removeOutside(who)],
  renameOutside: [1, (world, who, where) => world.renameOutside(who, where)],
  rename: [1, (world, who, where) => world.rename(who, where)],
  hidePage: [2, () => window.dispatchEvent(new Event('pagehide'))],
  fullDisk: [2, (_, _who, _where, how) => failWrites(1 + (how % 4))],
  refuse: [3, (_, who, _where, how) => host.fail(pick(blockingMethods, who), 'ORVU_ERROR: no answer', 1 + (how % 2))],
  loseAnswer: [1, () => loseAnswer()],
  beQuicker: [
    5,
    (world, who, where, how) =>
      host.before(pick(blockingMethods, where + how), () => world.changeOutside(who, where, how)),
  ],
};

const blockingMethods = ['write', 'readText', 'meta', 'reconcile', 'conflictSidecar', 'exists'] as const;

function failWrites(times: number): void {
  host.fail('write', 'ORVU_ERROR: the disk is full', times);
  host.fail('conflictSidecar', 'ORVU_ERROR: the disk is full', times);
}

/** The host writes the file, but the page never hears of it. */
function loseAnswer(): void {
  host.before('write', (path: string, text: string, expected: string) => {
    vaultStore().write(path, text, expected);
    throw new Error('ORVU_ERROR: no answer');
  });
}

function pick<T>(items: readonly [T, ...T[]], number: number): T {
  return items[number % items.length] ?? items[0];
}

let worlds = 0;

/** Some files, the editors open on them, and what is known of the words in them. */
class World {
  readonly #folder = `run${worlds++}`;
  readonly #panes: TestPane[] = [];
  /** Every word that there was, with those who have taken it away. */
  readonly #words = new Map<string, Set<unknown>>();
  readonly #told: string[] = [];
  readonly #stop = effect(() => {
    const copy = /is in (.+)$/.exec(vaultError.value ?? '')?.[1];
    if (copy) this.#told.push(copy);
  });
  #nextWord = 0x4e00;

  constructor() {
    for (const number of fileNames.keys()) {
      const lineEnd = number === 1 ? '\r\n' : '\n';
      const text = Array.from({ length: 6 }, () => this.#word() + this.#word()).join(lineEnd);
      this.#outside(this.#path(number), (path) => host.files.write(path, text));
    }
    this.open(0);
  }

  pane(who: number): TestPane | undefined {
    return this.#panes[who % this.#panes.length];
  }

  open(who: number): void {
    if (this.#panes.length === 3) return;
    try {
      this.#panes.push(new TestPane(this.#path(who)));
    } catch {
      // The pane shows why the file can't be read.
    }
  }

  close(who: number): void {
    const pane = this.pane(who);
    if (!pane) return;
    this.#panes.splice(this.#panes.indexOf(pane), 1);
    pane.close();
    this.#told.push(...pane.copies);
  }

  inEditor(who: number, act: (pane: TestPane) => void): void {
    const pane = this.pane(who);
    if (pane) {
      this.#byHand(
        pane,
        () => pane.text,
        () => act(pane),
      );
    }
  }

  type(who: number, where: number, how: number): void {
    const text = pick(['w', 'w', 'w', 'w\n', '\nw', 'w\nw'], how).replace(/w/g, () => this.#word());
    this.inEditor(who, (pane) => pane.type(text, where % (pane.text.length + 1)));
  }

  erase(who: number, where: number, how: number): void {
    this.inEditor(who, (pane) => {
      const from = where % (pane.text.length + 1);
      pane.type('', from, Math.min(pane.text.length, from + 1 + (how % 4)));
    });
  }

  changeOutside(who: number, where: number, how: number): void {
    const path = this.#path(who);
    const text = this.#read(path);
    const at = where % (text.length + 1);
    const end = how % 3 === 0 ? at + (how % 5) : at;
    const inserted = how % 4 === 0 ? '' : `${this.#word()}${how % 2 ? '\n' : ''}`;
    this.#outside(path, () => host.files.write(path, text.slice(0, at) + inserted + text.slice(end)));
  }

  removeOutside(who: number): void {
    this.#outside(this.#path(who), (path) => host.files.remove(path));
  }

  renameOutside(who: number, where: number): void {
    const [from, to] = [this.#path(who), this.#path(where)];
    if (!host.files.exists(from) || host.files.exists(to)) return;
    host.files.write(to, host.files.read(from));
    host.files.remove(from);
  }

  /** The app saves what is open before it moves a file, and shows it at its new place. */
  rename(who: number, where: number): void {
    const [from, to] = [this.#path(who), this.#path(where)];
    const open = this.#panes.filter((pane) => pane.path === from);
    for (const pane of open) pane.save();
    try {
      vaultStore().movePath(from, to);
    } catch {
      return;
    }
    for (const pane of open) this.close(this.#panes.indexOf(pane));
    this.open(where);
  }

  /** Words that are nowhere to be found once the page was hidden and died, and once all editors were closed. */
  lostWords(): string[] {
    host.reset();
    listen();
    window.dispatchEvent(new Event('pagehide'));
    const lost = this.#missing();
    while (this.#panes.length > 0) this.close(0);
    vi.advanceTimersByTime(20_000);
    lost.push(...this.#missing());
    this.#stop();
    host.files.remove(this.#folder);
    return lost;
  }

  #missing(): string[] {
    const copies = [...this.#told, ...this.#panes.flatMap((pane) => pane.copies)];
    const paths = filesIn(vaultStore().tree()).filter((path) => path.startsWith(`${this.#folder}/`));
    const known = paths.filter((path) => !path.includes('.conflict-') || copies.includes(path));
    const text = known.map((path) => host.files.read(path)).join('');
    if (givenSteps)
      console.log(
        JSON.stringify(
          {
            paths: Object.fromEntries(paths.map((p) => [p, host.files.read(p)])),
            copies,
            panes: this.#panes.map((p) => p.text),
            err: vaultError.value,
          },
          null,
          1,
        ),
      );
    return [...this.#words].filter(([word, takers]) => takers.size === 0 && !text.includes(word)).map(([word]) => word);
  }

  #outside(path: string, act: (path: string) => void): void {
    this.#byHand(
      'outside',
      () => this.#read(path),
      () => act(path),
    );
  }

  /** Words that come are to be kept until somebody takes them away. Who did so can bring them back by undoing it. */
  #byHand(who: unknown, read: () => string, act: () => void): void {
    const before = new Set(read());
    act();
    const after = new Set(read());
    for (const word of before) if (!after.has(word)) this.#words.get(word)?.add(who);
    for (const word of after) {
      if (before.has(word) || word <= ' ') continue;
      const takers = this.#words.get(word) ?? new Set();
      takers.delete(who);
      this.#words.set(word, takers);
    }
  }

  #word(): string {
    return String.fromCharCode(this.#nextWord++);
  }

  #path(number: number): string {
    return `${this.#folder}/${pick(fileNames, number)}`;
  }

  #read(path: string): string {
    return host.files.exists(path) ? host.files.read(path) : '';
  }
}

function filesIn(entries: readonly VaultEntry[]): string[] {
  return entries.flatMap((entry) => (entry.is_dir ? filesIn(entry.children) : [entry.path]));
}

function listen(): void {
  host.onPush('applyWatchEvents', (events) => fanOutWatchEvents(events as readonly WatchEvent[]));
}

function run(steps: readonly Step[]): string[] {
  host.reset();
  listen();
  const world = new World();
  for (const [name, who, where, how] of steps) acts[name]?.[1](world, who, where, how);
  return world.lostWords();
}

function randomSteps(random: SeededRandom): Step[] {
  const names = Object.entries(acts).flatMap(([name, [often]]) => Array<string>(often).fill(name));
  return Array.from({ length: stepsOfOneRun }, () => [
    names[random.below(names.length)] ?? 'wait',
    random.below(60),
    random.below(60),
    random.below(60),
  ]);
}

/** Leaves out steps for as long as words are still lost. */
function fewestSteps(steps: readonly Step[]): readonly Step[] {
  for (let size = steps.length >> 1; size >= 1; size >>= 1) {
    for (let start = 0; start < steps.length; ) {
      const fewer = [...steps.slice(0, start), ...steps.slice(start + size)];
      if (run(fewer).length > 0) steps = fewer;
      else start += size;
    }
  }
  return steps;
}

/** Lets the browser breathe, whatever the clock says. */
function pause(): Promise<void> {
  const { port1, port2 } = new MessageChannel();
  return new Promise((resolve) => {
    port1.onmessage = () => resolve();
    port2.postMessage(null);
  });
}

setVaultSettings(host.initOptions());

test(
  'whatever happens, every word that nobody deleted can be found',
  async () => {
    if (givenSteps) {
      expect(run(JSON.parse(givenSteps))).toEqual([]);
      return;
    }
    const random = new SeededRandom(seed);
    const end = vi.getRealSystemTime() + seconds * 1000;
    let runs = 0;
    for (; vi.getRealSystemTime() < end; runs++) {
      const steps = randomSteps(random);
      if (run(steps).length > 0) {
        const fewest = fewestSteps(steps);
        expect.fail(`seed ${seed}, run ${runs} loses ${run(fewest)}. VITE_STEPS='${JSON.stringify(fewest)}'`);
      }
      await pause();
    }
    console.info(`seed ${seed}: no word lost in ${runs} runs`);
  },
  (seconds + 60) * 1000,
);
