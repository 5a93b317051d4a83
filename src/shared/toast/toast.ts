import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { errorText, withoutKinds } from '../errorText';

export interface ToastAction {
  readonly label: string;
  /** Answers false, or a promise of it, when it was refused. */
  readonly run: () => unknown;
}

export interface Toast {
  readonly text: string;
  readonly action?: ToastAction | undefined;
  readonly tone: 'success' | 'error';
  /** How long it stays, when not as long as its tone says. */
  readonly durationMs?: number | undefined;
  /** A bold first line. */
  readonly title?: string;
  readonly progress?: { readonly done: number; readonly total: number };
  /** In place of that of its tone. */
  readonly icon?: string;
}

const shown = signal<Toast | null>(null);

/** The one short message at the bottom of the screen. */
export const currentToast: ReadonlySignal<Toast | null> = shown;

/**
 * Says something in passing, in place of what was said before. A failure is told without its kind. The answer takes just
 * this away, and does nothing once it is gone.
 */
export function toast(
  text: string,
  action?: ToastAction,
  tone: Toast['tone'] = 'success',
  durationMs?: number,
  extra: Pick<Toast, 'title' | 'progress' | 'icon'> = {},
): () => void {
  const told = { text: withoutKinds(text), action, tone, durationMs, ...extra };
  shown.value = told;
  return () => {
    if (shown.peek() === told) dismissToast();
  };
}

/** Tells of a failure, like `toast`. */
export function toastError(text: string): () => void {
  return toast(text, undefined, 'error');
}

/** Does what somebody asked for, and tells why it failed. The answer is false then: an "Undo" is offered again. */
export function toastIfFails(
  work: () => void,
  tell: (failure: unknown) => void = (failure) => toastError(errorText(failure)),
): boolean {
  try {
    work();
    return true;
  } catch (failure) {
    tell(failure);
    return false;
  }
}

/** What `ask` answers; null, after a toast that begins with `failed`, when it fails. */
export function answerOrToast<T>(failed: string, ask: () => T): T | null {
  try {
    return ask();
  } catch (failure) {
    toastError(`${failed}: ${errorText(failure)}`);
    return null;
  }
}

export function dismissToast(): void {
  shown.value = null;
}

/** Does what the toast offers. What is refused is offered again, beside the reason if there is one. */
export async function takeToastAction(): Promise<void> {
  const taken = shown.peek();
  dismissToast();
  if (!taken?.action || (await taken.action.run()) !== false) return;
  const latest = shown.peek();
  // Something else may have been said meanwhile, which the action doesn't belong to.
  shown.value = latest?.tone === 'error' ? { ...latest, action: taken.action } : taken;
}

const footBars = signal(0);

/** Whether buttons stand at the foot of the screen, where a toast would cover them. */
export const isToastLifted = computed(() => footBars.value > 0);

/** The `ref` of a bar of buttons at the foot of the screen: toasts keep clear of it while it is there. */
export function liftToasts(): () => void {
  footBars.value = footBars.peek() + 1;
  return () => {
    footBars.value = footBars.peek() - 1;
  };
}
