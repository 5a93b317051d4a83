/**
 * The host of page tests: the real core over files in memory, in the page itself. Import it before anything of `src/`,
 * since the page reads `orvuHost` once, while loading (`biome.json` sorts it there):
 *
 *     import { host } from './pageHost';
 *     import { openNote } from './openNote';
 *
 *     test('what is typed lands in the file', async () => {
 *       host.files.write('note.md', 'old');
 *       openNote('note.md').type('new ');
 *       expect(await host.written('note.md')).toBe('new old');
 *     });
 *
 * Each test file has a page and a host of its own, shared by the tests in it. `host.reset()` between tests forgets what
 * was set up and recorded; files stay. The host keeps real time when a test replaces the page's clock. Files of the vault
 * can be fetched from the asset origin; an `<img>` can't load them.
 */
import { createHost } from '../../host/core/createHost';
import { callEnvelope, requestAnswer } from '../../host/core/envelope';
import type { FileStat, Json, Person, Push, SetUpArea } from '../../host/core/host';
import { memoryFiles } from '../../host/core/memoryFiles';
import { schedule } from '../../host/core/schedule';
import { EventWaiter } from './eventWaiter';

/** A call or request as the page sent it. */
export interface HostCall {
  readonly method: string;
  readonly args: readonly Json[];
  readonly token: string;
}

export interface HostEvent {
  readonly name: string;
  readonly payload: unknown;
}

type Answer = (...args: never[]) => unknown;
export type HostAnswer = (...args: Json[]) => unknown;

const assetOrigin = 'http://assets.test';
const initOptions = {
  bridgeToken: 'token',
  bundleOrigin: location.origin,
  vaultRoot: '/vault',
  assetOrigin,
  userId: 'local',
  deviceOverrides: {},
};

const disk = memoryFiles();
const writes = new EventWaiter<string>();
const sentEvents = new EventWaiter<unknown>();
const failures: { readonly method: string; readonly message: string; times: number }[] = [];
const interruptions: { readonly method: string; readonly work: Answer }[] = [];
const holds = new Map<string, Promise<void>>();
const answers = new Map<string, Answer>();
const pushListeners = new Map<string, (value: unknown) => void>();
const calls: HostCall[] = [];
const events: HostEvent[] = [];
let copiedText = '';

/** What only a browser can do; `host.calls` tells what was asked. */
const browserAnswers = new Map<string, Answer>([
  [
    'host.copyText',
    (text: string) => {
      copiedText = text;
    },
  ],
  ['host.readClipboardText', () => copiedText],
  ['host.copyImage', () => null],
  ['host.openExternal', () => null],
  ['host.openWith', () => null],
  ['host.mailOpenAttachment', () => ({ ok: true })],
  ['host.mailSaveAttachmentAs', () => ({ ok: true })],
  ['host.pickImage', () => null],
  ['host.saveFile', (name: string) => name],
]);

const wholeHost = createHost({ ...disk, write: writeForPage }, { bundleFile: readBundleFile });
let core = wholeHost.connect(null, deliverPush);
const connection = {
  ...core,
  call: run,
  request: async (method: string, args: readonly Json[]) => {
    await holds.get(method);
    return run(method, args);
  },
};

export const host = {
  /** Connects the page anew, as `as=…`, `mail=new` or `voice=new` in the app's address would. Answers the user's id. */
  enterScene(person: Person, notSetUp: readonly SetUpArea[] = []): string {
    core.close();
    core = wholeHost.connect(person, deliverPush, false, notSetUp);
    return core.userId;
  },

  /** Another page on the same host. */
  connectAnother: (person: Person, push: Push) => wholeHost.connect(person, push),

  /** Changes files as another program would: the page hears of it like of any outside change. */
  files: {
    write(path: string, content: string | Uint8Array): void {
      disk.write(path, typeof content === 'string' ? new TextEncoder().encode(content) : content);
      core.call('reindexPath', [path]);
    },
    /** A file, or a folder with all it holds. */
    remove(path: string): void {
      disk.remove(path);
      core.call('reindexPath', [path]);
    },
    /** The text of a file, with its byte-order mark. Fails when there is none. */
    read: (path: string): string => new TextDecoder('utf-8', { ignoreBOM: true }).decode(disk.read(path)),
    exists: (path: string): boolean => disk.stat(path) !== null,
    isFile: (path: string): boolean => disk.stat(path)?.folder === false,
    /** The names in a folder. */
    list: (folder: string): readonly string[] => disk.list(folder).map(({ name }) => name),
  },

  /** The next text that the page writes to a file, by whichever method. Ask before it can happen. */
  written: (path: string): Promise<string> => writes.next(path),

  /** Every call and request so far. Compare its length to show that something asks nothing of the host. */
  calls: calls as readonly HostCall[],

  /** Every event that the page sent so far, and the payload of the next one of a name. */
  events: {
    all: events as readonly HostEvent[],
    next: (name: string): Promise<unknown> => sentEvents.next(name),
  },

  /**
   * Lets the next calls or requests of a method fail with this text. Here and for `before`, writing a JSON file under
   * `.orvu/` is a method of its own, "write settings".
   */
  fail(method: string, message: string, times = 1): void {
    failures.push({ method, message, times });
  },

  /**
   * Runs something right before the host answers the next call of a method, as if another program had been quicker. It is
   * given the call's arguments; what it throws is the failure.
   */
  before(method: string, work: Answer): void {
    interruptions.push({ method, work });
  },

  /** Lets requests of a method wait until the returned function is called. Blocking calls can't wait. */
  hold(method: string): () => void {
    let release = () => {};
    holds.set(method, new Promise((resolve) => (release = resolve)));
    return () => {
      holds.delete(method);
      release();
    };
  },

  /** Answers a method in the core's place. What the function throws is the failure; a request may be given a promise. */
  answer(method: string, answer: Answer): void {
    answers.set(method, answer);
  },

  /** Changes how a method is answered. The function gets the one that has answered it so far, then the arguments. */
  alter(method: string, answer: (answerSoFar: HostAnswer, ...args: never[]) => unknown): void {
    const replaced = answers.get(method);
    const before = (...args: Json[]) => (replaced ? Reflect.apply(replaced, undefined, args) : core.call(method, args));
    answers.set(method, (...args: never[]) => answer(before, ...args));
  },

  /** Calls a member of the page's `orvuContent`, in a task of its own. Settles once it returned. */
  push(member: string, value?: unknown): Promise<void> {
    return new Promise((resolve) =>
      schedule(0, () => {
        deliverPush(member, value);
        resolve();
      }),
    );
  },

  /** Takes the pushes of a member. Without it they go to `orvuContent`, and nowhere in a page that has none. */
  onPush(member: string, listener: (value: unknown) => void): void {
    pushListeners.set(member, listener);
  },

  /** What `orvuContent.init` is given. */
  initOptions: <T extends object>(overrides?: T) => ({ ...initOptions, ...overrides }),

  /** Forgets calls, events, failures, interruptions, holds, answers and push listeners. */
  reset(): void {
    for (const list of [calls, events, failures, interruptions]) list.length = 0;
    for (const map of [holds, answers, pushListeners]) map.clear();
  },
};

/** Settings and states are written a moment after they change, which may be in the middle of any later test. */
function nameOfCall(method: string, [path]: readonly Json[]): string {
  return method === 'write' && /^\.orvu\/.*\.json$/.test(String(path)) ? 'write settings' : method;
}

function run(method: string, args: readonly Json[]): unknown {
  const name = nameOfCall(method, args);
  const interruption = interruptions.find(({ method: interrupted }) => interrupted === name);
  if (interruption) {
    interruptions.splice(interruptions.indexOf(interruption), 1);
    Reflect.apply(interruption.work, undefined, args);
  }
  const failure = failures.find(({ method: failing, times }) => failing === name && times > 0);
  if (failure) {
    failure.times--;
    throw new Error(failure.message);
  }
  const answer = answers.get(method) ?? browserAnswers.get(method);
  return answer ? Reflect.apply(answer, undefined, args) : core.call(method, args);
}

function writeForPage(path: string, bytes: Uint8Array, lastCheck?: () => void): FileStat {
  const stat = disk.write(path, bytes, lastCheck);
  writes.happened(path, new TextDecoder().decode(bytes));
  return stat;
}

function deliverPush(member: string, value?: unknown): void {
  const listener = pushListeners.get(member) ?? Reflect.get(Reflect.get(globalThis, 'orvuContent') ?? {}, member);
  listener?.(value);
}

/** The development server has the bundle's files at its root. A blocking request can only read text: one character a byte. */
function readBundleFile(path: string): Uint8Array | null {
  const request = new XMLHttpRequest();
  request.open('GET', `/${path}`, false);
  request.overrideMimeType('text/plain; charset=x-user-defined');
  request.send();
  if (request.status !== 200) return null;
  return Uint8Array.from(request.responseText, (character) => character.charCodeAt(0) & 0xff);
}

function logged(token: string, method: string, argsJson: string): readonly Json[] {
  const args = JSON.parse(argsJson);
  calls.push({ method, args, token });
  return args;
}

Object.defineProperty(globalThis, 'orvuHost', {
  value: Object.freeze({
    call: (token: string, method: string, argsJson: string): string =>
      callEnvelope(connection, method, logged(token, method, argsJson)),
    request(token: string, id: number, method: string, argsJson: string): void {
      void requestAnswer(connection, method, logged(token, method, argsJson)).then(({ ok, result }) =>
        Reflect.get(globalThis, '__orvuResolve')(id, ok, result),
      );
    },
    event(_token: string, name: string, payloadJson: string): void {
      const payload: unknown = JSON.parse(payloadJson);
      events.push({ name, payload });
      sentEvents.happened(name, payload);
    },
  }),
});

const fetchFromNet = globalThis.fetch;

globalThis.fetch = async (input, init) => {
  const address = input instanceof Request ? input.url : String(input);
  if (!address.startsWith(`${assetOrigin}${initOptions.vaultRoot}/`)) return fetchFromNet(input, init);
  const path = decodeURIComponent(new URL(address).pathname).slice(initOptions.vaultRoot.length + 1);
  const stat = disk.stat(path);
  return stat && !stat.folder ? new Response(disk.read(path).slice()) : new Response(null, { status: 404 });
};
