import { voiceDevice } from '../engine/voiceState';
import { ChordPicker } from './ChordPicker';
import { chooseForDevice } from './setupState';
import { TryItBox } from './TryItBox';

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
