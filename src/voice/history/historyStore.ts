import { batch, signal } from '@preact/signals';
import type { DictationEntry } from '../../bridge/records/voice';
import { voiceHost } from '../../bridge/services/voice';
import { historyErrorText } from '../engine/voiceErrors';
import { onVoiceEvent, voiceRequest } from '../engine/voiceRequest';

const historyLimit = 1000;

/** The dictations of the last load, and those made since. All pages share the search text. */
export const historyStore = {
  historyEntries: signal<readonly DictationEntry[]>([]),
  historyQuery: signal(''),
  historyError: signal<string | null>(null),
  /** False until a load has ended, either way. */
  isAnswered: signal(false),
} as const;

const { historyEntries, historyQuery, historyError, isAnswered } = historyStore;
let loads = 0;

function followNewEntries(): void {
  onVoiceEvent((event) => {
    if (event.t !== 'history-added' || historyQuery.peek().trim() !== '') return;
    historyEntries.value = [event.entry, ...historyEntries.peek().filter(({ id }) => id !== event.entry.id)];
  });
}

/** Asks for the entries that match the search text. Only the latest load counts; a failed one keeps the entries. */
export async function loadHistory(): Promise<void> {
  if (loads === 0) followNewEntries();
  const load = ++loads;
  const message = { t: 'history-list', query: historyQuery.peek().trim() || null, before: null, limit: historyLimit };
  const answer = await voiceRequest<{ readonly entries: readonly DictationEntry[] }>(message)
    .then(({ entries }) => ({ entries, error: null }))
    .catch((error: unknown) => ({ entries: historyEntries.peek(), error: historyErrorText(error) }));
  if (load !== loads) return;
  batch(() => {
    historyEntries.value = answer.entries;
    historyError.value = answer.error;
    isAnswered.value = true;
  });
}

/** Rejects, and keeps the entry, when the engine does. */
export async function deleteHistoryEntry(id: string): Promise<void> {
  await voiceRequest({ t: 'history-delete', id });
  historyEntries.value = historyEntries.peek().filter((entry) => entry.id !== id);
}

/** An object URL of an entry's recording, for the caller to revoke; null when there is none. */
export async function historyAudioUrl(id: string): Promise<string | null> {
  const bytes = await voiceHost.historyAudio(id);
  return bytes && URL.createObjectURL(new Blob([bytes], { type: 'audio/ogg' }));
}
