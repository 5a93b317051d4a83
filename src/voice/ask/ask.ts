import { type ReadonlySignal, signal } from '@preact/signals';
import { noteNameOf } from '../../bridge/noteNames';
import type { IsoDate } from '../../shared/dates/days';
import { askErrorText } from '../engine/voiceErrors';
import { voiceRequest } from '../engine/voiceRequest';
import { meetingsByPath } from '../meetingIndex/meetings';

/** Which meetings a question is about. Null and empty leave it open. */
export interface AskScope {
  readonly paths: readonly string[] | null;
  readonly folder: string | null;
  readonly people: readonly string[];
  readonly from: IsoDate | null;
  readonly to: IsoDate | null;
}

export const defaultAskScope: AskScope = { paths: null, folder: null, people: [], from: null, to: null };

export interface AskState {
  readonly question: string;
  readonly scope: AskScope;
  /** As far as it is written. */
  readonly answer: string;
  /** Places in recordings: a meeting's note, with or without ".md", and seconds. */
  readonly citations: readonly { readonly path: string; readonly t: number }[];
  readonly done: boolean;
  readonly error: string | null;
}

const askTimeoutMs = 120_000;

const shown = signal<AskState | null>(null);
let askGeneration = 0;

/** The one question on the screen, wherever it was asked. */
export const currentAsk: ReadonlySignal<AskState | null> = shown;

/** Shows the question at once and the answer as it comes, until another is asked or the sheet closes. Never fails. */
export async function askMeetings(text: string, scope: AskScope): Promise<void> {
  const question = text.trim();
  if (question === '') return;
  const generation = ++askGeneration;
  const update = (patch: Partial<AskState>) => {
    const ask = shown.peek();
    if (ask && generation === askGeneration) shown.value = { ...ask, ...patch };
  };
  shown.value = { question, scope, answer: '', citations: [], done: false, error: null };
  try {
    const { answer = '', citations = [] } = await voiceRequest<Partial<AskState>>(
      { t: 'ask', question, scope },
      askTimeoutMs,
      ({ label }) => update({ answer: label }),
    );
    update({ answer, citations, done: true });
  } catch (error) {
    update({ done: true, error: askErrorText(error) });
  }
}

export function closeAsk(): void {
  askGeneration++;
  shown.value = null;
}

/** The note that a citation names. */
export function citedPath(path: string): string {
  return path.endsWith('.md') ? path : `${path}.md`;
}

export function citationTitle(path: string): string {
  return meetingsByPath.value.get(citedPath(path))?.title ?? noteNameOf(path);
}
