import { effect } from '@preact/signals';
import { vi } from 'vitest';
import { host } from './pageHost';
import type { VaultEntry } from '../../src/bridge/records/vault';
import { vaultStore } from '../../src/bridge/vaultStore';
import { vaultError } from '../../src/bridge/vaultTree';
import { baseName, dirName, isAtOrUnder, joinPath, movedPath } from '../../src/shared/pathParts';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { moveIntoFolder, renamePath, trashPath } from '../../src/state/files/moveFiles';
import { beforePathMove, onPathMoved } from '../../src/state/files/pathMoves';
import { TestPane } from './testPane';

const fileNames = ['a.md', 'b.md', 'folder/c.md'] as const;
const firstWord = '一';

let vaults = 0;

/**
 * Some files, the editors open on them, and everything that was written there, by whomever. A word is one letter that
 * occurs nowhere else, so that none is ever cut in two. Numbers say who, where and how: any number does.
 */
export class TestVault {
  readonly #folder = `run${vaults++}`;
  readonly #panes: TestPane[] = [];
  /** Every word that there was, with those who have taken it away. */
  readonly #words = new Map<string, Set<unknown>>();
  readonly #told: string[] = [];
  /** What other programs have written last, by path. */
  readonly #lastOutside = new Map<string, string>();
  readonly #stop = effect(() => {
    const copy = /is in (.+)$/.exec(vaultError.value ?? '')?.[1];
    if (copy) this.#told.push(copy);
  });
  readonly #trashed: string[] = [];
  /** Paths that were there again right after they had been moved or deleted. */
  readonly #leftBehind: string[] = [];
  #subfolder = 'folder';
  #nextWord = firstWord.charCodeAt(0);

  constructor() {
    for (const number of fileNames.keys()) {
      const lineEnd = number === 1 ? '\r\n' : '\n';
      const text = Array.from({ length: 6 }, () => `- ${this.#word()}${this.#word()}`).join(lineEnd);
      this.#outside(this.#path(number), (path) => host.files.write(path, text));
    }
    this.open(0);
  }

  pane(who: number): TestPane | undefined {
    return this.#panes[who % this.#panes.length];
  }

  open(who: number): void {
    this.#openPath(this.#path(who));
  }

  #openPath(path: string): void {
    if (this.#panes.length === 3) return;
    try {
      this.#panes.push(new TestPane(path));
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
    const text = pick(['w', 'w', 'w', 'w\n', '\n\nw', '\n- w'], how).replace(/w/g, () => this.#word());
    this.inEditor(who, (pane) => pane.type(text, where % (pane.text.length + 1)));
  }

  erase(who: number, where: number, how: number): void {
    this.inEditor(who, (pane) => {
      const from = where % (pane.text.length + 1);
      pane.type('', from, Math.min(pane.text.length, from + 1 + (how % 4)));
    });
  }

  /** Some programs write what they had read long ago, with their own edit. */
  changeOutside(who: number, where: number, how: number): void {
    const path = this.#path(who);
    const text = (how % 7 === 0 && this.#lastOutside.get(path)) || this.#read(path);
    const at = where % (text.length + 1);
    const end = how % 3 === 0 ? at + (how % 5) : at;
    const inserted = how % 4 === 0 ? '' : `${this.#word()}${how % 2 ? '\n' : ''}`;
    const changed = text.slice(0, at) + inserted + text.slice(end);
    this.#lastOutside.set(path, changed);
    this.#outside(path, () => host.files.write(path, changed));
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

  /** Gives a file the place and the name of another, as far as they are free. */
  rename(who: number, where: number, how: number): void {
    const [from, to] = [this.#path(who), this.#path(where)];
    const moved = joinPath(dirName(to), baseName(from));
    if (moved === from || this.#move(from, how, () => moveIntoFolder(from, dirName(to)))) {
      this.#move(moved, how, () => renamePath(moved, baseName(to)));
    }
  }

  renameFolder(how: number): void {
    const from = `${this.#folder}/${this.#subfolder}`;
    const name = `${this.#subfolder}+`;
    if (this.#move(from, how, () => renamePath(from, name))) this.#subfolder = name;
  }

  /** Deletes a file, or the folder that one lies in. Its words are to be found in the trash then. */
  trash(who: number, how: number): void {
    const path = how % 3 === 0 ? `${this.#folder}/${this.#subfolder}` : this.#path(who);
    let files: readonly string[] = [];
    const stop = beforePathMove(() => {
      files = filesIn(vaultStore().tree()).filter((file) => isAtOrUnder(file, path));
    });
    dismissToast();
    trashPath(path);
    stop();
    const place = /^Moved .* to (.*)$/.exec(currentToast.peek()?.text ?? '')?.[1];
    if (place === undefined) return;
    this.#trashed.push(...files.map((file) => movedPath(file, path, place)));
    for (const pane of this.#panes.filter((open) => isAtOrUnder(open.path, path)))
      this.close(this.#panes.indexOf(pane));
    if (this.#isStillThere(path)) this.#leftBehind.push(path);
  }

  /** Whether the page has made something anew at a place, as another program may in the meantime. */
  #isStillThere(place: string): boolean {
    const isOurs = (file: string) => isAtOrUnder(file, place) && this.#read(file) !== this.#lastOutside.get(file);
    return filesIn(vaultStore().tree()).some(isOurs);
  }

  /** Some editors stay open through a move, like those of embeds; others are opened anew. False when nothing moved. */
  #move(from: string, how: number, move: () => void): boolean {
    const open = this.#panes.filter((pane) => isAtOrUnder(pane.path, from));
    let hasMoved = false;
    const stop = onPathMoved(() => {
      hasMoved = true;
    });
    move();
    stop();
    if (!hasMoved) return false;
    for (const pane of open) pane.leave();
    // An editor that stayed behind would make the file anew with its next save.
    if (this.#isStillThere(from) || open.some((pane) => isAtOrUnder(pane.path, from))) this.#leftBehind.push(from);
    for (const pane of how % 2 === 0 ? open : []) {
      const { path } = pane;
      this.close(this.#panes.indexOf(pane));
      this.#openPath(path);
    }
    return true;
  }

  /**
   * What went wrong with words, once the page has died, a while after the last edit or as soon as it was hidden, and
   * once all editors were closed: "lost" when nobody took them away and they are nowhere to be found, "doubled" when a
   * file has them twice.
   */
  faults(isHidden: boolean): string[] {
    if (isHidden) window.dispatchEvent(new Event('pagehide'));
    // A full disk is tried again after 5 s, and then a file that is gone is sought for 2 s before its text goes to a copy.
    else vi.advanceTimersByTime(8000);
    const faults = this.#faultsOnDisk();
    while (this.#panes.length > 0) this.close(0);
    vi.advanceTimersByTime(20_000);
    faults.push(...this.#faultsOnDisk());
    this.#stop();
    host.files.remove(this.#folder);
    for (const path of this.#trashed) host.files.remove(path);
    return [...new Set(faults), ...this.#leftBehind.map((path) => `left behind ${path}`)];
  }

  #faultsOnDisk(): string[] {
    const copies = [...this.#told, ...this.#panes.flatMap((pane) => pane.copies)].map(baseName);
    const paths = filesIn(vaultStore().tree()).filter((path) => path.startsWith(`${this.#folder}/`));
    const texts = [...paths, ...this.#trashed]
      .filter((path) => !path.includes('.conflict-') || copies.includes(baseName(path)) || this.#trashed.includes(path))
      .map((path) => host.files.read(path));
    const kept = [...this.#words].filter(([, takers]) => takers.size === 0).map(([word]) => word);
    const lost = kept.filter((word) => !texts.some((text) => text.includes(word)));
    const doubled = kept.filter((word) => texts.some((text) => text.indexOf(word) !== text.lastIndexOf(word)));
    return [...lost.map((word) => `lost ${word}`), ...doubled.map((word) => `doubled ${word}`)];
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
      if (before.has(word) || word < firstWord) continue;
      const takers = this.#words.get(word) ?? new Set();
      takers.delete(who);
      this.#words.set(word, takers);
    }
  }

  #word(): string {
    return String.fromCharCode(this.#nextWord++);
  }

  #path(number: number): string {
    return `${this.#folder}/${pick(fileNames, number).replace('folder', this.#subfolder)}`;
  }

  #read(path: string): string {
    return host.files.exists(path) ? host.files.read(path) : '';
  }
}

function filesIn(entries: readonly VaultEntry[]): string[] {
  return entries.flatMap((entry) => (entry.is_dir ? filesIn(entry.children) : [entry.path]));
}

/** Any number picks something. */
export function pick<T>(items: readonly [T, ...T[]], number: number): T {
  return items[number % items.length] ?? items[0];
}
