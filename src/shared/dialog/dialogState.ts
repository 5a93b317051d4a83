import { computed, type Signal, signal } from '@preact/signals';

export interface ConfirmRequest {
  readonly title: string;
  readonly body: string;
  readonly confirmLabel: string;
  readonly destructive?: boolean;
}

export interface PromptRequest {
  readonly title: string;
  /** Names the field for those who can't see it. */
  readonly label: string;
  /** What the field holds at first. */
  readonly value: string;
  readonly confirmLabel: string;
}

/** A question on the screen, and the promise that waits for its answer. */
interface Pending<Request, Answer> {
  readonly request: Request;
  readonly resolve: (answer: Answer) => void;
  /** Tells one question from the next. */
  readonly seq: number;
}

export const pendingConfirm = signal<Pending<ConfirmRequest, boolean> | null>(null);
export const pendingPrompt = signal<Pending<PromptRequest, string | null> | null>(null);

export const dialogOpen = computed(() => pendingPrompt.value !== null || pendingConfirm.value !== null);

/** Asks yes or no. Whatever isn't the confirming button means no, a newer question too. */
export function confirm(request: ConfirmRequest): Promise<boolean> {
  return ask(pendingConfirm, request, false);
}

/** Asks for a text and gives it trimmed, or null when the person thinks better of it. */
export function prompt(request: PromptRequest): Promise<string | null> {
  return ask(pendingPrompt, request, null);
}

/** Closes one question as if it had been cancelled. */
export function closeDialog(): void {
  if (pendingPrompt.peek()) answer(pendingPrompt, null);
  else answer(pendingConfirm, false);
}

/** Ends the question in the slot, if there is one. */
export function answer<Request, Answer>(slot: Signal<Pending<Request, Answer> | null>, value: Answer): void {
  const pending = slot.peek();
  slot.value = null;
  pending?.resolve(value);
}

let lastSeq = 0;

function ask<Request, Answer>(
  slot: Signal<Pending<Request, Answer> | null>,
  request: Request,
  answerToReplaced: Answer,
): Promise<Answer> {
  answer(slot, answerToReplaced);
  lastSeq += 1;
  const seq = lastSeq;
  return new Promise((resolve) => {
    slot.value = { request, resolve, seq };
  });
}
