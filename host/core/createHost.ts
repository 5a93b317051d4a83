import { areas } from './areas';
import { failure, failureText } from './failures';
import type { Connection, Host, HostOptions, Json, Person, Push, TypedPush, VaultFiles } from './host';
import { NoteIndex } from './index/noteIndex';
import { schedule } from './schedule';
import { Vault } from './vault';
import { reportChanges } from './watchEvents';

/** Fixed, since the vault keeps settings of each person under the id. */
const userIds = {
  first: '5b0f6a52-3c1d-4e8a-9a47-1d2c8e7f0a11',
  second: 'c7d94e03-8f26-4b5c-b1e9-6a3f5d0b2c22',
} as const;

/** The host over a vault: all methods that pages may ask, and the pushes to them. */
export function createHost(files: VaultFiles, options: HostOptions = {}): Host {
  const vault = new Vault(files, options);
  const index = new NoteIndex(vault);
  // In between other work, so that whoever first asks for all notes needn't wait for each to be read.
  index.indexAll(false).catch((error) => console.warn(failureText(error)));
  const methods = new Map(areas.flatMap((area) => Object.entries(area({ vault, index, options }))));
  const pages = new Set<TypedPush>();

  reportChanges(vault, (events) => {
    for (const push of pages) push('applyWatchEvents', events);
  });

  function run(method: string, args: readonly Json[]): unknown {
    const found = methods.get(method);
    if (!found) throw failure(`${method} is not built yet`);
    return Reflect.apply(
      found,
      undefined,
      args.map((value) => value ?? undefined),
    );
  }

  return {
    connect(person: Person, push: Push, isBack = false): Connection {
      const deliver = inOrder(push);
      pages.add(deliver);
      if (isBack)
        deliver(
          'applyWatchEvents',
          Array.from(vault.all(), ([path]) => ({ path, kind: 'create' as const })),
        );
      return {
        userId: person ? userIds[person] : 'local',
        call: run,
        request: async (method, args) => run(method, args),
        close: () => pages.delete(deliver),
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
