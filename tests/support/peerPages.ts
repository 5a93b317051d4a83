/** Several whole pages on one host, each in a frame. Import `fakeTimers` first: they all share the test's clock. */
import type { EditorView } from '@codemirror/view';
import { vi } from 'vitest';
import { host } from './pageHost';
import { callEnvelope, requestAnswer } from '../../host/core/envelope';
import type { Connection, Json, Person } from '../../host/core/host';
import type { PeerInsides } from './peerScript';
import { SeededRandom } from './seededRandom';
import { letFrameImport } from './testFrame';

/** One page with its connection to the host. */
export class PeerPage {
  /** Gives Yjs its client ids, which decide the order of what is typed at one place. */
  static random = new SeededRandom(1);
  /** How long pushes take. They stay in order. */
  lagMs = 0;
  /** How long the host takes to answer a request, and may tell of what it has done before. */
  answerMs = 0;
  /** Files that this device has in a version of its own. */
  readonly own = new Map<string, string>();
  /** Methods that fail for this page. */
  readonly failing = new Set<string>();
  /** How many of its next frames are lost on the way, without a word. */
  framesToLose = 0;
  /** How many of the next confirmations of its own joins never arrive. */
  confirmationsToLose = 0;
  /**
   * Changed files that the host hasn't told of yet. With a list, it tells only when the app comes to the front, and never
   * of what this page wrote last.
   */
  gathered: Map<string, unknown> | null = null;
  static readonly #lastWriters = new Map<Json | undefined, PeerPage>();
  readonly events: { readonly name: string; readonly payload: unknown }[] = [];
  readonly #frame = document.body.appendChild(document.createElement('iframe'));
  readonly #connection: Connection;
  readonly #inbox: (() => void)[] = [];
  #isOffline = false;
  #loaded: PeerInsides | undefined;

  private constructor(person: Person) {
    this.#connection = host.connectAnother(person, (member, value) => {
      if (member === 'liveEvent' && this.#isOffline) return;
      if (Object(value).self === true && this.confirmationsToLose-- > 0) return;
      if (member === 'applyWatchEvents' && this.gathered) {
        for (const event of Object(value)) this.gathered.set(event.path, event);
        return;
      }
      this.#inbox.push(() => this.push(member, value));
      setTimeout(() => this.#inbox.shift()?.(), this.lagMs);
    });
  }

  static async load(person: Person): Promise<PeerPage> {
    const page = new PeerPage(person);
    page.#loaded = await page.#load();
    return page;
  }

  start(): void {
    this.insides.orvuContent.init(JSON.stringify(host.initOptions({ userId: this.#connection.userId })));
  }

  get insides(): PeerInsides {
    return present(this.#loaded);
  }

  get document(): Document {
    return present(this.#frame.contentDocument);
  }

  get view(): EditorView {
    return present(this.insides.currentEditorView());
  }

  get text(): string {
    return this.view.state.doc.toString();
  }

  show(path: string): void {
    this.insides.orvuContent.mount(JSON.stringify({ path, surface: 'markdown', editable: true }));
  }

  /** Types behind the first occurrence of a text. */
  typeAfter(mark: string, typed: string): void {
    const from = this.text.indexOf(mark) + mark.length;
    const selection = { anchor: from + typed.length };
    this.view.dispatch({ changes: { from, insert: typed }, selection, userEvent: 'input.type' });
  }

  push(member: string, value: unknown): void {
    Reflect.get(this.insides.orvuContent, member)(JSON.stringify(value));
  }

  /** The host tells of what it gathered, in one batch. */
  comeToFront(): void {
    const news = [...(this.gathered ?? [])].filter(([path]) => PeerPage.#lastWriters.get(path) !== this);
    this.gathered?.clear();
    if (news.length > 0)
      this.push(
        'applyWatchEvents',
        news.map(([, event]) => event),
      );
  }

  /**
   * While the live connection is down, what is sent either way is lost. Files can still be reached. A host may tell only that it
   * connects, and the rest when it is asked.
   */
  setOffline(isOffline: boolean, state = isOffline ? 'connecting' : 'open'): void {
    this.#isOffline = isOffline;
    this.push('liveEvent', { type: 'status', state });
  }

  #run(method: string, args: readonly Json[]): unknown {
    if (this.failing.has(method)) throw new Error(`${method} fails`);
    if (this.#isOffline && method === 'host.liveSend') return null;
    if (method === 'host.liveSend' && this.framesToLose > 0) {
      this.framesToLose--;
      return null;
    }
    const file = String(args[0]);
    if (this.own.has(file)) {
      const hashOf = (text: string) =>
        `own-${text.length}-${[...text].reduce((sum, c) => (sum * 31 + c.charCodeAt(0)) >>> 0, 7)}`;
      const text = this.own.get(file) ?? '';
      if (method === 'readText') return text;
      if (method === 'meta')
        return { ...Object(this.#connection.call(method, args)), hash: hashOf(text), mtime_ms: 1000 };
      if (method === 'write') {
        if (args[2] && args[2] !== hashOf(text)) throw new Error('ORVU_CONFLICT: stale');
        this.own.set(file, String(args[1]));
        return { hash: hashOf(String(args[1])) };
      }
    }
    const answer = this.#connection.call(method, args);
    if (method === 'write') PeerPage.#lastWriters.set(args[0], this);
    return this.#isOffline && method === 'host.liveStatus' ? { ...Object(answer), state: 'connecting' } : answer;
  }

  #load(): Promise<PeerInsides> {
    const frame = letFrameImport(present(this.#frame.contentWindow));
    const call: Connection['call'] = (method, args) => this.#run(method, args);
    const request: Connection['request'] = async (method, args) => {
      const answer = call(method, args);
      if (this.answerMs > 0) await new Promise((resolve) => setTimeout(resolve, this.answerMs));
      return answer;
    };
    const connection: Connection = { ...this.#connection, call, request };
    const orvuHost = {
      call: (_: string, method: string, args: string) => callEnvelope(connection, method, JSON.parse(args)),
      async request(_: string, id: number, method: string, args: string) {
        const { ok, result } = await requestAnswer(connection, method, JSON.parse(args));
        Reflect.get(frame, '__orvuResolve')(id, ok, result);
      },
      event: (_: string, name: string, payload: string) => this.events.push({ name, payload: JSON.parse(payload) }),
    };
    Object.assign(frame, { orvuHost, setTimeout, clearTimeout, setInterval, clearInterval, Date });
    const getRandomValues = (numbers: Uint32Array) => numbers.map(() => PeerPage.random.below(2 ** 31));
    Object.assign(frame.crypto, { getRandomValues });
    this.#frame.style.cssText = 'width: 390px; height: 250px';
    this.document.body.innerHTML = '<div id="surface"></div><div id="hosts"></div>';
    const script = Object.assign(this.document.createElement('script'), {
      type: 'module',
      src: '/tests/support/peerScript.ts',
    });
    return new Promise((resolve, reject) => {
      frame.addEventListener('peerloaded', (event) => resolve(Reflect.get(event, 'detail')));
      script.onerror = reject;
      this.document.head.append(script);
    });
  }
}

/** More than any chain of promises between page and host needs. */
const promiseTurns = 20;

/**
 * Lets time pass for host and pages. Only promises run between two timers, never the browser's own tasks: the order of
 * things is the same on every machine, and no timer costs the 4 ms that `advanceTimersByTimeAsync` waits.
 */
export async function pass(ms: number): Promise<void> {
  let isOver = false;
  setTimeout(() => (isOver = true), ms);
  while (true) {
    for (let turn = 0; turn < promiseTurns; turn++) await null;
    if (isOver) return;
    vi.advanceTimersToNextTimer();
  }
}

function present<T>(value: T | null | undefined): T {
  if (value === null || value === undefined) throw new Error('the page is not ready');
  return value;
}
