import { type ReadonlySignal, signal } from '@preact/signals';
import { account } from './account';

export interface CodePromptRequest {
  readonly title: string;
  /** The code before was wrong. */
  readonly error: boolean;
  readonly seq: number;
  /** Null: cancelled. */
  readonly resolve: (code: string | null) => void;
}

export interface StepUpResult {
  readonly ok: boolean;
  /** "totp_required" and "totp_invalid" ask for a code; any other is the caller's. */
  readonly code?: string | undefined;
  readonly error?: string;
}

const pending = signal<CodePromptRequest | null>(null);
let lastSeq = 0;

/** The open request for a one-time code. The phone has no dialog for it: all that could ask for one fails earlier there. */
export const codePrompt: ReadonlySignal<CodePromptRequest | null> = pending;

/** Asks for a one-time code; null when cancelled, or when a newer request takes its place. */
export function requestCode(title: string, { error }: { readonly error?: boolean } = {}): Promise<string | null> {
  pending.peek()?.resolve(null);
  const seq = ++lastSeq;
  return new Promise((answer) => {
    const resolve = (code: string | null) => {
      if (pending.peek()?.seq === seq) pending.value = null;
      answer(code);
    };
    pending.value = { title, error: error === true, seq, resolve };
  });
}

/** Runs an action that may need a one-time code, asking until one is right. Cancelling gives an empty error. */
export async function withStepUp(
  action: (code?: string) => Promise<StepUpResult>,
  { upfront = true }: { readonly upfront?: boolean } = {},
): Promise<StepUpResult> {
  if (!(upfront && account.peek()?.twoStep === true)) {
    const result = await action();
    if (result.code !== 'totp_required') return result;
  }
  for (let error = false; ; error = true) {
    const code = await requestCode("Confirm it's you", { error });
    if (code === null) return { ok: false, error: '' };
    const result = await action(code);
    if (result.code !== 'totp_invalid') return result;
  }
}
