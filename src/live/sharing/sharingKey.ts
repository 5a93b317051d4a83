import { effect, type ReadonlySignal, signal } from '@preact/signals';
import { base64ToBytes } from '../../bridge/base64';
import { sha256Hex } from '../../bridge/sha256';
import { refreshSharing } from '../../state/sharing/refreshSharing';
import { keyState } from '../../state/sharing/sharedFolders';

interface KeyPromptRequest {
  readonly mode: 'setup' | 'unlock';
  /** True: the key is ready. */
  readonly resolve: (ok: boolean) => void;
}

const pending = signal<KeyPromptRequest | null>(null);

/** The open request to set up or unlock the user's sharing key. */
export const keyPromptRequest: ReadonlySignal<KeyPromptRequest | null> = pending;

/** Why what needs the key ends on the phone. */
export const missingKeyText = 'This needs your sharing key, which can only be set up and unlocked on a computer.';

/** Whether the user's key is ready, after asking for it where it isn't. A newer request answers this one with false. */
export async function requireSharingKey(): Promise<boolean> {
  await refreshSharing();
  const { state } = keyState.peek();
  if (state === 'unlocked') return true;
  pending.peek()?.resolve(false);
  return new Promise((answer) => {
    const request: KeyPromptRequest = {
      mode: state === 'none' ? 'setup' : 'unlock',
      resolve(ok) {
        if (pending.peek() === request) pending.value = null;
        answer(ok);
      },
    };
    pending.value = request;
  });
}

/** The phone has no dialog for keys, so every request is declined at once. */
export function declineKeyPrompts(): void {
  effect(() => pending.value?.resolve(false));
}

/** Five groups of four hex digits, by which two people can compare a pair of public keys (base64). */
export function keyFingerprint(x25519: string, ed25519: string): string {
  const digest = sha256Hex(Uint8Array.of(...base64ToBytes(x25519), ...base64ToBytes(ed25519)));
  return digest.slice(0, 20).replace(/.{4}(?!$)/g, '$& ');
}
