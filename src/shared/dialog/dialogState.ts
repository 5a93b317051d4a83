import { computed, type ReadonlySignal, type Signal, signal } from '@preact/signals';
import { ignoreSecondTap } from '../secondTap';
import type { ListedChoice } from './ChooserModal';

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
  /** Says why a text can't be taken, also by failing. The question then stays, with the text. */
  readonly refuse?: (text: string) => string | null;
}

export interface ChoiceRequest {
  readonly title: string;
  readonly searchLabel: string;
  readonly choices: readonly ListedChoice[];
}

/** A question on the screen, and the promise that waits for its answer. */
interface Pending<Request, Answer> {
  readonly request: Request;
  readonly resolve: (answer: Answer) => void;
  /** Tells one question from the next. */
  readonly seq: number;
}

type Slot<Request, Answer> = Signal<Pending<Request, Answer> | null>;

const confirmSlot: Slot<ConfirmRequest, boolean> = signal(null);
const promptSlot: Slot<PromptRequest, string | null> = signal(null);
const choiceSlot: Slot<ChoiceRequest, string | null> = signal(null);

export const pendingConfirm: ReadonlySignal<Pending<ConfirmRequest, boolean> | null> = confirmSlot;
export const pendingPrompt: ReadonlySignal<Pending<PromptRequest, string | null> | null> = promptSlot;
export const pendingChoice: ReadonlySignal<Pending<ChoiceRequest, string | null> | null> = choiceSlot;

export const dialogOpen = computed(() => [promptSlot, confirmSlot, choiceSlot].some(({ value }) => value !== null));

/** Asks yes or no. Whatever isn't the confirming button means no, a newer question too. */
export function confirm(request: ConfirmRequest): Promise<boolean> {
  return ask(confirmSlot, request, false);
}

/** Asks for a text and gives it trimmed, or null when the person thinks better of it. */
export function prompt(request: PromptRequest): Promise<string | null> {
  return ask(promptSlot, request, null);
}

/** Asks for one of many things, and gives its value, or null when the person thinks better of it. */
export function chooseOne(request: ChoiceRequest): Promise<string | null> {
  return ask(choiceSlot, request, null);
}

/** Answers the open question, if there is one. */
export function answerConfirm(confirmed: boolean): void {
  answer(confirmSlot, confirmed);
}

/** Answers the open question for a text, if there is one. */
export function answerPrompt(text: string | null): void {
  answer(promptSlot, text);
}

/** Answers the open question for one of many things, if there is one. */
export function answerChoice(value: string | null): void {
  answer(choiceSlot, value);
}

/** Closes one question as if it had been cancelled. */
export function closeDialog(): void {
  if (promptSlot.peek()) answerPrompt(null);
  else if (choiceSlot.peek()) answerChoice(null);
  else answerConfirm(false);
}

let lastSeq = 0;

function ask<Request, Answer>(
  slot: Slot<Request, Answer>,
  request: Request,
  answerToReplaced: Answer,
): Promise<Answer> {
  answer(slot, answerToReplaced);
  ignoreSecondTap();
  lastSeq += 1;
  const seq = lastSeq;
  return new Promise((resolve) => {
    slot.value = { request, resolve, seq };
  });
}

function answer<Request, Answer>(slot: Slot<Request, Answer>, value: Answer): void {
  const pending = slot.peek();
  if (!pending) return;
  ignoreSecondTap();
  slot.value = null;
  pending.resolve(value);
}
