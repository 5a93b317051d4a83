/*
 * Renders a plain text area to dictate into and, for the local engine, shows how much of its model
 * has arrived.
 */
import { voiceDevice } from '../engine/voiceState';
import { downloadedShare, speechModel } from './engines';

/** A place to try dictation. It stores nothing. */
export function TryItBox() {
  const model = (voiceDevice.value?.engine ?? 'local') === 'local' ? speechModel() : undefined;
  // With a total of 0 the share would come out as NaN%.
  const isComing = model && model.state !== 'ready' && model.total > 0;
  return (
    <label class="orvu-voice-try">
      <span>Try it here{isComing && ` · Getting ready… ${downloadedShare(model)}`}</span>
      <textarea class="orvu-input orvu-textarea" rows={2} placeholder="Click here, hold the shortcut and speak" />
    </label>
  );
}
