/**
 * Writes, undoes, changes files from outside, lets the disk fail, opens and closes editors, moves and deletes files,
 * all at random, and then looks for every word that nobody deleted.
 *
 * `npm test` runs it for three seconds. As long as one likes, and with a seed:
 *
 *     VITE_SECONDS=600 VITE_SEED=1234 npm test -- noWordLost
 *
 * A failure prints the fewest steps that still do harm. To take them again: VITE_STEPS='[["type",0,5,1],…]'
 */
import '../../../tests/support/fakeTimers';
import { expect, test, vi } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { pick, TestVault } from '../../../tests/support/testVault';
import type { WatchEvent } from '../../bridge/records/vault';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { vaultStore } from '../../bridge/vaultStore';

const seconds = Number(import.meta.env.VITE_SECONDS ?? 3);
const seed = Number(import.meta.env.VITE_SEED ?? vi.getRealSystemTime() % 1_000_000);
const givenSteps: string | undefined = import.meta.env.VITE_STEPS;

/** What happens, and three numbers for whom, where and how. Any numbers do, so steps can be left out of a list. */
type Step = readonly [act: string, who: number, where: number, how: number];
type Act = (vault: TestVault, who: number, where: number, how: number) => void;

const stepsOfOneRun = 40;

/** What may happen, with how often. */
const acts: Readonly<Record<string, readonly [often: number, act: Act]>> = {
  type: [30, (vault, who, where, how) => vault.type(who, where, how)],
  erase: [4, (vault, who, where, how) => vault.erase(who, where, how)],
  undo: [4, (vault, who) => vault.inEditor(who, (pane) => pane.undo())],
  redo: [3, (vault, who) => vault.inEditor(who, (pane) => pane.redo())],
  wait: [14, (_, _who, _where, how) => vi.advanceTimersByTime([1, 30, 60, 399, 500][how % 5] ?? 0)],
  leave: [4, (vault, who) => vault.pane(who)?.leave()],
  save: [3, (vault, who) => vault.pane(who)?.save()],
  keepMine: [3, (vault, who) => vault.pane(who)?.keepMine()],
  freeze: [1, (vault, who, _, how) => vault.pane(who)?.freeze(how % 2 === 0)],
  open: [5, (vault, who) => vault.open(who)],
  close: [4, (vault, who) => vault.close(who)],
  changeOutside: [12, (vault, who, where, how) => vault.changeOutside(who, where, how)],
  removeOutside: [1, (vault, who) => vault.removeOutside(who)],
  renameOutside: [3, (vault, who, where) => vault.renameOutside(who, where)],
  rename: [3, (vault, who, where, how) => vault.rename(who, where, how)],
  renameFolder: [2, (vault, _who, _where, how) => vault.renameFolder(how)],
  trash: [2, (vault, who, _where, how) => vault.trash(who, how)],
  hidePage: [2, () => window.dispatchEvent(new Event('pagehide'))],
  fullDisk: [2, (_, _who, _where, how) => failWrites(1 + (how % 4))],
  refuse: [3, (_, who, _where, how) => host.fail(pick(blockingMethods, who), 'ORVU_ERROR: no answer', 1 + (how % 2))],
  loseAnswer: [1, () => loseAnswer()],
  beQuicker: [
    5,
    (vault, who, where, how) =>
      host.before(pick(blockingMethods, where + how), () => vault.changeOutside(who, where, how)),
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

function listen(): void {
  host.onPush('applyWatchEvents', (events) => fanOutWatchEvents(events as readonly WatchEvent[]));
}

function run(steps: readonly Step[]): string[] {
  host.reset();
  listen();
  const vault = new TestVault();
  for (const [name, who, where, how] of steps) acts[name]?.[1](vault, who, where, how);
  host.reset();
  listen();
  const faults = vault.faults((steps.at(-1)?.[3] ?? 0) % 2 === 0);
  // When an answer was lost, a text may have grown from either version. In doubt its words are kept twice.
  return steps.some(([act]) => act === 'loseAnswer') ? faults.filter((fault) => !fault.startsWith('doubled')) : faults;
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

/** Leaves out steps for as long as they still do harm. */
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

/** Yields to the event loop, whatever the clock says. */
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
        expect.fail(`seed ${seed}, run ${runs}: ${run(fewest)}. VITE_STEPS='${JSON.stringify(fewest)}'`);
      }
      await pause();
    }
    console.info(`seed ${seed}: no word lost in ${runs} runs`);
  },
  (seconds + 60) * 1000,
);
