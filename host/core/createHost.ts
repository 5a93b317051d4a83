import { errorText } from '../../src/shared/errorText';
import { areas } from './areas';
import { failure } from './failures';
import type { Connection, Host, HostOptions, Json, Push, TypedPush, VaultFiles } from './host';
import type { Caller } from './hostContext';
import { NoteIndex } from './index/noteIndex';
import { userIds } from './live/people';
import { schedule } from './schedule';
import { Vault } from './vault';
import { reportChanges } from './watchEvents';

/** The host over a vault: all methods that pages may ask, and the pushes to them. */
export function createHost(files: VaultFiles, options: HostOptions = {}): Host {
  const vault = new Vault(files, options);
  const index = new NoteIndex(vault);
  // In between other work, so that whoever first asks for all notes needn't wait for each to be read.
  index.indexAll(false).catch((error) => console.warn(errorText(error)));
  const pages = new Set<Caller>();
  let running: Caller | null = null;

  const push: TypedPush = (member, ...value) => {
    for (const page of pages) page.push(member, ...value);
  };

  function caller(): Caller {
    if (!running) throw failure('no page is asking');
    return running;
  }

  const methods = new Map(areas.flatMap((area) => Object.entries(area({ vault, index, options, push, caller }))));
  reportChanges(vault, (events) => push('applyWatchEvents', events));

  function run(page: Caller, method: string, args: readonly Json[]): unknown {
    const found = methods.get(method);
    if (!found) throw failure(`${method} is not a method of this host`);
    running = page;
    try {
      return Reflect.apply(
        found,
        undefined,
        args.map((value) => value ?? undefined),
      );
    } finally {
      running = null;
    }
  }

  return {
    connect(person, deliver, isBack = false, notSetUp = []): Connection {
      const awayListeners: (() => void)[] = [];
      const interrupt = () => {
        for (const listener of awayListeners) listener();
      };
      const page: Caller = {
        person,
        userId: person ? userIds[person] : 'local',
        notSetUp,
        push: inOrder(deliver),
        onAway: (listener) => awayListeners.push(listener),
      };
      pages.add(page);
      if (isBack)
        page.push(
          'applyWatchEvents',
          Array.from(vault.all(), ([path]) => ({ path, kind: 'create' as const })),
        );
      return {
        userId: page.userId,
        call: (method, args) => run(page, method, args),
        request: async (method, args) => run(page, method, args),
        interrupt,
        close() {
          pages.delete(page);
          interrupt();
        },
      };
    },
  };
}

/** Delivers pushes in order, each in a task of its own, never in the one that asked for it. */
function inOrder(push: Push): TypedPush {
  return (member: string, value?: unknown) => {
    schedule(0, () => push(member, value));
  };
}
