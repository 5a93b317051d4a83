import { base64ToBytes, bytesToBase64 } from './base64';
import { callHost, callHostUntyped } from './hostCall';
import { requestHost } from './hostRequest';
import { methodProxy } from './methodProxy';
import type { AnswerOf, ArgumentsOf, HostCalls } from './records/contract';
import { currentVault } from './vaultSettings';

/**
 * The host's vault: files, index, rendering. Every method blocks the page until the host has answered, and throws the
 * host's text when it refuses. Paths are relative to the vault; "" is its root.
 */
export interface VaultStore
  extends Omit<HostCalls, `host.${string}` | 'read' | 'write' | 'thumbPut' | 'sheetExport' | 'checkAll'> {
  // The contract's methods with bytes in place of base64
  read(...args: ArgumentsOf<HostCalls['read']>): Uint8Array<ArrayBuffer>;
  /** `expectedHash`: what the file should have now, "" when it should not be there yet, null to write in any case. */
  write(path: string, content: string | Uint8Array, expectedHash: string | null): AnswerOf<HostCalls['write']>;
  thumbPut(name: string, bytes: Uint8Array): AnswerOf<HostCalls['thumbPut']>;
  sheetExport(...args: ArgumentsOf<HostCalls['sheetExport']>): Uint8Array<ArrayBuffer>;

  // The store's own
  checkAll(): Promise<unknown>;
  /** Settles when the index agrees with the disk. `full` reads every file again. */
  reindex(options?: { readonly full?: boolean }): Promise<void>;
  /** The one listener of changed files, given the JSON text of each batch. A new one takes the old one's place. */
  watch(listener: (batch: string) => void): { close(): void };
}

let store: VaultStore | null = null;
let watchListener: ((batch: string) => void) | null = null;

/** The open vault's store. Fails with "no vault in this window" when there is none. */
export function vaultStore(): VaultStore {
  if (!currentVault()) throw new Error('no vault in this window');
  store ??= methodProxy<VaultStore>((name) => ownMethods.get(name) ?? hostMethod(name));
  return store;
}

/** Hands a batch of `WatchEvent`s, as JSON text, to the listener of `watch`. */
export function deliverWatchEvents(batch: string): void {
  watchListener?.(batch);
}

/** Methods that are no plain calls to the host. */
const ownMethods: ReadonlyMap<string, unknown> = new Map<string, unknown>([
  ['reindex', (options?: { readonly full?: unknown }) => requestHost('host.rescan', [options?.full === true])],
  ['checkAll', async () => callHost('checkAll')],
  [
    'watch',
    (listener: (batch: string) => void) => {
      watchListener = listener;
      return {
        close() {
          watchListener = null;
        },
      };
    },
  ],
]);

const answersBytes: ReadonlySet<string> = new Set<keyof HostCalls>(['read', 'sheetExport']);

function hostMethod(name: string): (...args: unknown[]) => unknown {
  return (...args) => {
    const answer = callHostUntyped(name, args.map(sendable));
    return answersBytes.has(name) && typeof answer === 'string' ? base64ToBytes(answer) : answer;
  };

  /** Only the content of `write` may be text or bytes, so bytes are marked there. */
  function sendable(argument: unknown, index: number): unknown {
    if (!(argument instanceof Uint8Array)) return argument;
    const base64 = bytesToBase64(argument);
    return name === 'write' && index === 1 ? { base64 } : base64;
  }
}
