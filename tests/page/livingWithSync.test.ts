/**
 * One person with a phone and a laptop, and a program that keeps their folders in step. On the phone, which is this page,
 * files of all kinds are opened, written in, left half-way, renamed and deleted, while others arrive from the laptop, all
 * at random. Then every word that nobody took away is looked for. More runs, or others:
 *
 *     VITE_RUNS=300 VITE_SEED=1234 npm test -- livingWithSync
 */
import '../support/fakeTimers';
import { effect } from '@preact/signals';
import { beforeAll, expect, test, vi } from 'vitest';
import { host } from '../support/pageHost';
import type { VaultEntry } from '../../src/bridge/records/vault';
import { vaultStore } from '../../src/bridge/vaultStore';
import { vaultError } from '../../src/bridge/vaultTree';
import { createEvent } from '../../src/calendar/createEvent';
import { allDayDraft } from '../../src/calendar/eventNote';
import { activeCanvasSession } from '../../src/canvas/activeBoard';
import { editBoard } from '../../src/canvas/commands/editBoard';
import { patchNodes } from '../../src/canvas/document/editCanvas';
import { currentEditorView } from '../../src/editor/currentEditor';
import { todayIso } from '../../src/shared/dates/days';
import { fileExtensionOf } from '../../src/shared/pathParts';
import { currentToast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { setIcon } from '../../src/state/explorer/layoutEntries';
import { renamePath, trashPath } from '../../src/state/files/moveFiles';
import { inputDraft } from '../../src/state/inputDrafts';
import { patchPreferences } from '../../src/state/settings/preferences';
import { FolderSync } from '../support/folderSync';
import { SeededRandom } from '../support/seededRandom';
import { startPage } from '../support/testPage';
import '../../src/design/sheets/app.css';

/**
 * Each run adds its number to the seed, so 300 runs from seed 1234 use the seeds 1234 to 1533.
 */
const runs = Number(import.meta.env.VITE_RUNS ?? 3);
const seed = Number(import.meta.env.VITE_SEED ?? 1);
const stepsOfOneRun = 40;

/**
 * Listed by name and added to what the tree gives, so that settings and layout travel between the
 * devices as well.
 */
const hiddenFiles = ['.orvu/explorer.json', '.orvu/preferences.json', '.orvu/users/local/state.json'];

/**
 * The mark stays with the text when its file is renamed, so it tells at the end whether a word
 * stands in the note it was written into. Tasks carry one too.
 */
const note = (name: string) =>
  `---\nname: ${name}\ntags: [t]\nmark: mark${name}\n---\n# ${name}\n\nOne\n\nTwo\n\nThree\n`;
const task = (name: string, more = '') =>
  `---\ntype: task\nid: TASK-${name}\nstatus: todo\nmark: mark${name}\n${more}---\n# Task ${name}\n\nText\n`;

const firstFiles: Readonly<Record<string, string>> = {
  'notes/A.md': note('A'),
  'notes/B.md': note('B'),
  'notes/deep/C.md': note('C'),
  'daily/2026-01-31.md': '# Today\n\n- \n',
  'templates/Daily note.md': '# {{title}}\n\n- \n',
  'meetings/Talk.md': '---\ntype: meeting\ntitle: Talk\nstart: 2026-01-20T10:00\n---\n\nFirst\n\nLast\n',
  'tasks/Task 1.md': task('1', 'due: 2026-01-30\n'),
  'tasks/Task 2.md': task('2', 'due: 2026-01-31\nrecurrence: daily\n'),
  'tasks/Task 3.md': task('3'),
  'sheet.csv': 'a,b,c\nd,e,f\ng,h,i\n',
  'notes.base':
    'filters:\n  and:\n    - file.inFolder("notes")\nviews:\n  - type: table\n    name: All\n    order: [file.name, note.name]\n',
  'board.canvas': JSON.stringify({
    nodes: [0, 1, 2].map((at) => ({
      id: `c${at}`,
      type: 'text',
      text: 'Card',
      x: 0,
      y: at * 99,
      width: 99,
      height: 80,
    })),
    edges: [],
  }),
};

const surfaces: Readonly<Record<string, string>> = { csv: 'sheet', base: 'base', canvas: 'canvas' };

function filesIn(entries: readonly VaultEntry[]): string[] {
  return entries.flatMap((entry) => (entry.is_dir ? filesIn(entry.children) : [entry.path]));
}

const filesHere = () => [...filesIn(vaultStore().tree()), ...hiddenFiles.filter((path) => host.files.exists(path))];
const markOf = (text: string | null) => /^mark: (.*)$/m.exec(text ?? '')?.[1];
/**
 * The closing q keeps one word from being found inside a longer one. Without text or without a
 * match the set is empty.
 */
const wordsIn = (text: string | null) => new Set(text?.match(/w\d+q/g));

function turn(): Promise<void> {
  // A message is not a timer, so it arrives while the page's clock stands still, and lets waiting
  // promises and events go first.
  const { port1, port2 } = new MessageChannel();
  return new Promise((resolve) => {
    port1.onmessage = () => resolve();
    port2.postMessage(null);
  });
}

/** Lets the page's clock go on, and the page draw. */
async function pass(ms: number): Promise<void> {
  // The clock moves in steps of at most 100 ms, so pass(250) makes 100, 100 and 50. Work that a
  // timer starts can go on between the steps, and set timers that still fall into the same
  // stretch.
  for (let passed = 0; passed < ms; passed += 100) {
    vi.advanceTimersByTime(Math.min(100, ms - passed));
    await turn();
  }
  await new Promise(requestAnimationFrame);
  await turn();
}

const all = <Found extends HTMLElement = HTMLElement>(selector: string) =>
  [...document.querySelectorAll<Found>(selector)].filter((element) => element.checkVisibility());

/** Something that only appears after scripts have loaded. */
async function appears(selector: string): Promise<boolean> {
  // Gives up after 200 times 20 ms of the page's clock. Callers get false and not an error, so
  // most acts just note in the log that there was nothing to act on.
  for (let frames = 0; frames < 200; frames++) {
    if (all(selector).length > 0) return true;
    await pass(20);
  }
  return false;
}

/**
 * One run of the story. The phone's files are those of the test host, the laptop's are the map
 * "there", and FolderSync carries changes between them. live() acts at random and keeps account of
 * the words, and end() lets everything settle and compares that account with what is left. An
 * instance serves for a single run.
 */
class Life {
  /**
   * Path to text on the laptop. FolderSync holds this same map, so a change made here directly is
   * what it finds at its next look.
   */
  readonly there = new Map<string, string>();
  readonly sync: FolderSync;
  readonly log: string[] = [];
  /**
   * Messages the page has shown. A word that one of them quotes does not count as lost.
   */
  readonly told = new Set<string>();
  /** Words that somebody has taken away or replaced. */
  readonly taken = new Set<string>();
  readonly written = new Set<string>();
  /** Words that were written into one of the first notes or tasks, with its mark. */
  readonly homes = new Map<string, string>();
  /** What somebody has deleted, by its path. */
  readonly deleted = new Map<string, string>();
  readonly faults: string[] = [];
  #open = '';
  /**
   * An effect hears each message as it comes, while a look at the end would miss a toast that
   * another has replaced. It runs at once, so "told" has to be declared above it.
   */
  readonly #stop = effect(() => {
    for (const message of [vaultError.value, currentToast.value?.text]) if (message) this.told.add(message);
  });

  constructor(
    readonly random: SeededRandom,
    readonly run: number,
  ) {
    this.sync = new FolderSync(filesHere, this.there, random);
  }

  #words = 0;
  word(): string {
    // Run 2 makes w2000q, then w2001q, so runs below ten do not share words.
    const word = `w${this.run}${String(this.#words++).padStart(3, '0')}q`;
    // From here on the word is expected to be found at the end. A caller whose text was not
    // accepted has to take it out again.
    this.written.add(word);
    return word;
  }

  /** A word was written into this text. */
  #keepHome(word: string, text: string | null): void {
    const mark = markOf(text);
    if (mark) this.homes.set(word, mark);
  }

  pick<Item>(items: readonly Item[]): Item | undefined {
    return items[this.random.below(items.length)];
  }

  async show(path: string, surface = surfaces[fileExtensionOf(path)] ?? 'markdown'): Promise<void> {
    // Two times in three a file that is already open is left as it is, and otherwise it is mounted
    // anew over itself.
    if (this.#open === path && this.random.below(3) > 0) return;
    this.#open = path;
    orvuContent.mount({ path, surface, editable: true });
    // The shortest wait may end before the file is ready, so that the next act meets a page that
    // is still loading.
    await pass(this.random.pick([20, 100, 500]));
  }

  /** Types into a field, which takes the place of what is in it. */
  fill(field: HTMLInputElement | HTMLTextAreaElement, text: string): void {
    // What the user sees and replaces is no loss, so these words need not be found again.
    for (const word of wordsIn(field.value)) this.taken.add(word);
    field.focus();
    field.select();
    // Unlike a value that is set, it counts as a change when the field is left.
    document.execCommand('insertText', false, text);
  }

  key(key: string): void {
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
  }

  async leaveOrNot(): Promise<string> {
    // To stay is twice as likely as each other way, so that files often arrive while something
    // half typed is in the field.
    const how = this.random.pick(['Enter', 'leave', 'stay', 'stay', 'wait']);
    if (how === 'Enter') this.key('Enter');
    if (how === 'leave' && document.activeElement instanceof HTMLElement) document.activeElement.blur();
    if (how === 'wait') await pass(900);
    return how;
  }

  notes(): string[] {
    // Tasks are left out, so the phone does not rename or trash them here. The laptop may rename a
    // task, but does not delete one.
    return filesHere().filter((path) => /^(notes|daily|templates|meetings)\/.*\.md$/.test(path));
  }

  /** Writes in the text that is open, wherever it has come from meanwhile. */
  writeOn(): string {
    const view = currentEditorView();
    if (!view?.dom.isConnected) return 'no text';
    view.focus();
    const { doc } = view.state;
    const first = /^---\n.*?\n---\n/s.exec(doc.toString())?.[0].split('\n').length ?? 1;
    if (doc.lines <= first) return 'no line';
    const line = doc.line(first + 1 + this.random.below(doc.lines - first));
    const word = this.word();
    const insert = this.random.pick([` ${word}`, ` ${word}`, `\n- ${word}`]);
    view.dispatch({ changes: { from: line.to, insert }, selection: { anchor: line.to }, userEvent: 'input.type' });
    // The editor may turn the change down, and then the word was not written and must not be
    // missed later.
    if (!view.state.doc.toString().includes(word)) this.written.delete(word);
    this.#keepHome(word, view.state.doc.toString());
    return `${word} in ${this.#open}`;
  }

  async field(selector: string): Promise<string> {
    const field = this.pick(all<HTMLInputElement>(selector));
    if (!field) return `no ${selector}`;
    const word = this.word();
    this.fill(field, word);
    // A cell of a view names its file in its label: "name · notes/A.md" gives notes/A.md. A field
    // without such a label belongs to what is open.
    const path = / · (.*)/.exec(field.ariaLabel ?? '')?.[1] ?? this.#open;
    // The page may not have heard of a change that it replaces.
    const value = field.ariaLabel?.startsWith('name') && /^name: (.*)$/m.exec(this.sync.read('here', path) ?? '')?.[1];
    for (const replaced of wordsIn(value || null)) this.taken.add(replaced);
    // The home is noted before the field is left, from the file the word is meant for. If it is
    // stored in another one, the marks differ at the end.
    if (/^name|tags$/.test(field.ariaLabel ?? '')) this.#keepHome(word, this.sync.read('here', path));
    return `${word} ${field.ariaLabel} ${this.#open} ${await this.leaveOrNot()}`;
  }

  /**
   * What can happen on the phone. live() picks an act by its key, and the text it returns goes
   * into the log.
   */
  readonly here: Readonly<Record<string, () => Promise<string>>> = {
    note: async () => {
      await this.show(this.pick(this.notes()) ?? '');
      return this.writeOn();
    },
    writeOn: async () => this.writeOn(),
    property: async () => {
      await this.show(this.pick(this.notes().filter((path) => path.startsWith('notes/'))) ?? '');
      all('button[aria-label="Expand properties"]')[0]?.click();
      await pass(20);
      return this.field('.orvu-props input[aria-label="name"], .orvu-props input[aria-label="Add to tags"]');
    },
    cellOfView: async () => {
      await this.show('notes.base');
      await appears('.orvu-base');
      return this.field('[aria-label^="name · "]');
    },
    newTask: async () => {
      await this.show('all', 'tasks');
      if (!(await appears('button[aria-label="New task"]'))) return 'no list';
      all('button[aria-label="New task"]')[0]?.click();
      await pass(20);
      return this.field('[aria-label="New task title"]');
    },
    tick: async () => {
      await this.show('all', 'tasks');
      if (!(await appears('.orvu-task-row'))) return 'no list';
      // What is half typed in a detail would be stored by the tap as well.
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
      await pass(500);
      const row = this.pick(all('.orvu-task-row').filter((one) => one.querySelector('[aria-label^="Status"]')));
      const path = row?.closest<HTMLElement>('[data-orvu-task]')?.dataset.orvuTask;
      // Nothing is awaited between this copy and the comparison, so a file that differs was
      // changed by the tap itself.
      const before = new Map(filesHere().map((file) => [file, host.files.read(file)]));
      row?.querySelector<HTMLElement>('[aria-label^="Status"]')?.click();
      const changed = filesHere().filter(
        (file) => !file.startsWith('.orvu') && before.get(file) !== host.files.read(file),
      );
      // A list that has changed under the finger could tick the wrong task, and this is where it
      // would show.
      if (changed.some((file) => file !== path)) this.faults.push(`the tick of ${path} changed ${changed}`);
      return `${path} ${changed.length}`;
    },
    detail: async () => {
      await this.show('all', 'tasks');
      if (!(await appears('.orvu-task-title'))) return 'no list';
      const title = this.pick(all('.orvu-task-title'));
      const path = title?.closest<HTMLElement>('[data-orvu-task]')?.dataset.orvuTask ?? '';
      title?.click();
      if (!(await appears('.orvu-task-preview'))) return 'no detail';
      const field = this.random.pick(['[aria-label="Task title"]', '[aria-label="Comment"]', 'text', 'text']);
      if (field !== 'text') return `${title?.textContent}: ${await this.field(`.orvu-task-preview textarea${field}`)}`;
      all('.orvu-task-preview .cm-content')[0]?.focus();
      // The editor puts its caret where it was.
      await pass(50);
      const word = this.word();
      document.execCommand('insertText', false, ` ${word}`);
      // If the editor has not taken the word in, it does not count as written.
      if (!all('.orvu-task-preview .cm-content')[0]?.textContent.includes(word)) this.written.delete(word);
      this.#keepHome(word, this.sync.read('here', path));
      return `${title?.textContent}: ${word}`;
    },
    close: async () => {
      orvuContent.dismissOverlay?.();
      return '';
    },
    sheet: async () => {
      await this.show('sheet.csv');
      if (!(await appears('.orvu-sheet-cell'))) return 'no sheet';
      const cell = this.pick(all('.orvu-sheet-cell').slice(0, 9));
      // The cell is chosen by pointer events, and F2 then opens the field that the word is typed
      // into.
      for (const type of ['pointerdown', 'pointerup'])
        cell?.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'mouse' }));
      await pass(20);
      all('.orvu-sheet-grid')[0]?.dispatchEvent(new KeyboardEvent('keydown', { key: 'F2', bubbles: true }));
      await pass(20);
      return this.field('.orvu-sheet-input');
    },
    card: async () => {
      await this.show('board.canvas');
      await appears('.orvu-canvas-world');
      const session = activeCanvasSession.peek();
      const card = this.pick(session?.store.doc.peek().nodes ?? []);
      if (!session || !card) return 'no card';
      const word = this.word();
      // The edit patches the document as it is when the command runs, but the text it sets comes
      // from the card read just above.
      editBoard(session, 'Write', (doc) => patchNodes(doc, { [card.id]: { text: `${card.text} ${word}` } }));
      return `${word} in ${card.id}`;
    },
    event: async () => {
      const title = this.word();
      return `${createEvent({ ...allDayDraft(todayIso()), title, calendar: 'local' })}`;
    },
    rename: async () => {
      // The folder is among the choices, so that notes also move because their parent is renamed.
      const path = this.pick([...this.notes(), 'notes/deep']) ?? '';
      const name = path === 'notes/deep' ? 'deeper' : `${this.word()}.md`;
      for (const word of wordsIn(path)) this.taken.add(word);
      renamePath(path, name);
      return `${path} to ${name}`;
    },
    trash: async () => {
      const path = this.pick(this.notes()) ?? '';
      for (const word of wordsIn(path)) this.taken.add(word);
      trashPath(path);
      // The toast tells where the file went. The words in it count as taken away only after the
      // move is certain, since a file that stays must keep them.
      const place = /^Moved .* to (.*)$/.exec(currentToast.peek()?.text ?? '')?.[1];
      if (host.files.exists(path) || place === undefined) return `${path} stays`;
      for (const word of wordsIn(host.files.read(place))) this.taken.add(word);
      this.deleted.set(path, host.files.read(place));
      return path;
    },
    settings: async () => {
      const path = this.pick(this.notes()) ?? '';
      if (this.random.below(2)) setIcon(path, 'leaf');
      else patchPreferences({ weekStart: this.random.pick(['monday', 'sunday']) });
      return path;
    },
  };

  /** On the other device, with any program. */
  elsewhere(): string {
    // Often the very file that is open here.
    const files = [...this.there.keys()].filter((file) => !file.startsWith('.orvu'));
    // A tie to the open file half of the time makes both devices write in one text. If the laptop
    // does not have it, any of its files will do.
    const path = (this.random.below(2) && files.find((file) => file === this.#open)) || (this.pick(files) ?? '');
    const text = this.there.get(path) ?? '';
    const kind = fileExtensionOf(path);
    // Of 20 throws, a note is deleted on 1 and renamed on 2, and a task is renamed on 3 and ticked
    // on 6. The rest, and every throw for other kinds of files, writes a word.
    const how = this.random.below(20);
    const isNote = kind === 'md' && !path.startsWith('tasks/');
    if (isNote && how === 0) {
      for (const word of wordsIn(text + path)) this.taken.add(word);
      this.there.delete(path);
      this.deleted.set(path, text);
      return `deletes ${path}`;
    }
    if (kind === 'md' && how < 3) {
      const to = path.replace(/[^/]*$/, `${this.word()}.md`);
      for (const word of wordsIn(path)) this.taken.add(word);
      this.there.delete(path);
      this.there.set(to, text);
      return `renames ${path} to ${to}`;
    }
    if (path.startsWith('tasks/') && how < 9) {
      this.there.set(path, text.replace(/status: \S+/, `status: ${this.random.pick(['done', 'todo'])}`));
      return `ticks ${path}`;
    }
    const word = this.word();
    this.there.set(path, this.#withWord(path, text, word));
    return `writes ${word} in ${path}`;
  }

  /**
   * Puts the word where the file stays valid: in the text of a card, as a row, as a further view,
   * or at the end of a line below the properties.
   */
  #withWord(path: string, text: string, word: string): string {
    if (path.endsWith('.canvas')) {
      const board = JSON.parse(text);
      const card = board.nodes[this.random.below(board.nodes.length)];
      card.text += ` ${word}`;
      return JSON.stringify(board);
    }
    const lines = text.split('\n');
    // The final line break gives an empty last piece, so even the last place comes before it and
    // the sheet still ends in a line break.
    if (path.endsWith('.csv')) lines.splice(this.random.below(lines.length), 0, `${word},,`);
    else if (path.endsWith('.base')) lines.push(`  - type: table\n    name: ${word}`);
    else {
      const start = text.startsWith('---') ? lines.indexOf('---', 1) + 1 : 1;
      const at = start + this.random.below(Math.max(1, lines.length - start));
      lines[at] = `${lines[at] ?? ''} ${word}`;
    }
    return lines.join('\n');
  }

  async live(): Promise<void> {
    for (const [path, text] of Object.entries(firstFiles)) host.files.write(path, text);
    // Both devices must hold the same files before the first act, or the first differences would
    // come from the set-up.
    this.sync.look();
    this.sync.deliver();
    const names = Object.keys(this.here);
    const often = { note: 5, writeOn: 5, tick: 2, detail: 4, sheet: 3, newTask: 2, property: 2, card: 2 };
    // Each name stands in the list as often as its weight, and once if it has none. That makes 31
    // places, 5 of them for "note".
    const acts = names.flatMap((name) => Array<string>(Reflect.get(often, name) ?? 1).fill(name));
    for (let step = 0; step < stepsOfOneRun; step++) {
      const act = this.pick(acts) ?? '';
      this.log.push(`${act}: ${await this.here[act]?.()}`);
      for (let times = this.random.below(3); times > 0; times--) this.log.push(`  elsewhere ${this.elsewhere()}`);
      // Looking and delivering are thrown for separately, and may take in just a part, so a change
      // can be under way for several steps while both sides write on.
      if (this.random.below(3) === 0) this.sync.look(this.random.pick([1, 0.5]));
      if (this.random.below(3) === 0) {
        this.log.push('  arrives');
        this.sync.deliver(this.random.pick([1, 0.5]));
      }
      if (this.random.below(3) === 0) await pass(this.random.pick([30, 200, 500, 3000]));
    }
  }

  async end(): Promise<string[]> {
    orvuContent.dismissOverlay?.();
    // Another surface takes the place of the open one, so that the editor has to let go of its
    // text, and the long wait gives delayed writes their time.
    orvuContent.mount({ path: 'nowhere', surface: 'folder', editable: true });
    await pass(40_000);
    // One round is not enough, because what arrives can make the page write again, and that has to
    // travel back.
    for (let rounds = 0; rounds < 4; rounds++) {
      this.sync.look();
      this.sync.deliver();
      await pass(3000);
    }
    this.#stop();
    const paths = filesHere();
    // Paths are searched along with the texts, since renaming writes words into file names.
    const text = [...paths, ...this.there.keys()].map((path) => path + this.sync.read('here', path)).join('\n');
    const ids = Array.from({ length: 60 }, (_, id) => id);
    const activity = ids.map((id) => JSON.stringify(vaultStore().activityRead(`TASK-${id}`)));
    // Activity and unsent input count as well: a comment that was typed but not sent is still
    // there for the user.
    const drafts = ['all', ...ids.map((id) => `comment:TASK-${id}`)].map(inputDraft);
    const found = wordsIn([text, ...activity, ...drafts, ...this.told].join('\n'));
    for (const word of this.written) if (!found.has(word) && !this.taken.has(word)) this.faults.push(`lost ${word}`);
    for (const path of paths) {
      const content = this.sync.read('here', path) ?? '';
      if (content !== this.sync.read('there', path)) this.faults.push(`differs ${path}`);
      // Only the very text that was deleted counts as having come back. A file at the same path
      // with other content may be a newer one.
      if (content === this.deleted.get(path)) this.faults.push(`back ${path}`);
      for (const word of path.startsWith('.orvu') ? [] : wordsIn(content)) {
        // Two pieces mean that the word stands there once, and three or more that it was written
        // again.
        if (content.split(word).length > 2) this.faults.push(`twice ${word} in ${path}`);
        if (this.homes.has(word) && this.homes.get(word) !== markOf(content))
          this.faults.push(`astray ${word} in ${path}`);
      }
    }
    // The page lives on into the next run, so its files are removed and it gets time to notice.
    for (const path of paths) host.files.remove(path);
    await pass(3000);
    return this.faults;
  }
}

beforeAll(startPage);

// The time allowed grows with the runs: for three it is 60 and 3 times 20, so 120 seconds.
test(
  'between two devices no word is lost, and nothing acts on the wrong file',
  async () => {
    for (let run = 0; run < runs; run++) {
      host.reset();
      const life = new Life(new SeededRandom(seed + run), run);
      await life.live();
      const faults = await life.end();
      if (faults.length === 0) continue;
      // Earlier runs leave their traces in the page: to see a fault again, begin some seeds before it.
      expect.fail([`seed ${seed + run}: ${faults.join(', ')}`, ...life.log, ...life.told].join('\n'));
    }
  },
  60_000 + 20_000 * runs,
);
