import { subscribeSelectionRequests, subscribeVoiceEvents } from '../../bridge/pushHubs';
import type { VoiceMessage, VoiceProgress } from '../../bridge/records/voice';
import { voiceHost } from '../../bridge/services/voice';
import { randomUuid } from '../../shared/randomId';

export { subscribeDictation as onDictationFinal, subscribeVoiceEvents as onVoiceEvent } from '../../bridge/pushHubs';
export { answerVoiceSelection as answerSelectionRequest } from '../../bridge/services/voice';

/** Tells the engine something. What comes of it arrives as events; a failure is never reported. */
export function voiceControl(message: VoiceMessage): void {
  voiceHost.control(message).catch(() => {});
}

/**
 * Asks the engine, and fails with its `VoiceFailure` as it is. The host keeps the time limit. `Data` is the contract's
 * promise; nothing checks it while running.
 */
export async function voiceRequest<Data = unknown>(
  message: VoiceMessage,
  timeoutMs = 30_000,
  onProgress?: (progress: VoiceProgress) => void,
): Promise<Data> {
  const req = randomUuid();
  const stopListening =
    onProgress &&
    subscribeVoiceEvents((event) => {
      if (event.t === 'progress' && event.req === req)
        onProgress({ done: event.done, total: event.total, label: event.label });
    });
  try {
    const answer = await voiceHost.request({ ...message, req }, timeoutMs);
    if (!answer.ok) throw answer.error;
    return answer.data as Data;
  } finally {
    stopListening?.();
  }
}

/** The engine wants to know what is selected in the page; `answerSelectionRequest` tells it. */
export function onSelectionRequest(listener: (req: string) => void): () => void {
  return subscribeSelectionRequests(({ req }) => listener(req));
}
