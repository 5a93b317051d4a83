import { signal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import type { VoiceEvent } from '../../src/bridge/records/voice';
import { watchPushes } from './hostRoute';

const running = signal<Readonly<Record<string, boolean>>>({});

function followClocks(event: VoiceEvent): void {
  if (event.t !== 'state') return;
  running.value = { ...running.peek(), [event.what]: event.state === 'listening' || event.state === 'paused' };
}

/** What there is to say while the clock of a recording runs: nobody may think that they are being recorded. */
export function recordingRemark(): string | undefined {
  return Object.values(running.value).includes(true)
    ? 'Only the clock runs: this preview records no sound.'
    : undefined;
}

/** Stands above whatever is open. */
export function RecordingLine() {
  useEffect(() => {
    // A host that doesn't answer is reported by the file list.
    watchPushes('voiceEvent', followClocks).catch(() => {});
  }, []);
  const remark = recordingRemark();
  if (!remark) return null;
  return (
    <p class="phone-recording" role="status">
      {remark}
    </p>
  );
}
