/*
 * Lets the user set the key to hold while talking and try it in a text box right below. A picked
 * chord is stored for the device and comes back through `voiceDevice` as the button's text.
 */
import { voiceDevice } from '../engine/voiceState';
import { ChordPicker } from './ChordPicker';
import { downloadedShare, speechModel } from './engines';
import { chooseForDevice } from './setupState';

/** A place to try dictation. It stores nothing. */
function TryItBox() {
  // Only the local engine needs a speech model, and a device without a stored engine counts as
  // local.
  const model = (voiceDevice.value?.engine ?? 'local') === 'local' ? speechModel() : undefined;
  // The share is shown only once the total size is above 0.
  const isComing = model && model.state !== 'ready' && model.total > 0;
  return (
    <label class="orvu-voice-try">
      <span>Try it here{isComing && ` · Getting ready… ${downloadedShare(model)}`}</span>
      <textarea class="orvu-input orvu-textarea" rows={2} placeholder="Click here, hold the shortcut and speak" />
    </label>
  );
}

export function ShortcutStep() {
  return (
    <>
      <p class="orvu-voice-ob-lead">Hold to talk. Double-tap to keep listening hands-free.</p>
      <ChordPicker
        label="Hold to talk"
        value={voiceDevice.value?.holdKey ?? ''}
        onPick={(holdKey) => chooseForDevice({ holdKey })}
      />
      <TryItBox />
    </>
  );
}
