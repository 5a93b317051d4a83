/*
 * Lets the user choose a microphone and see that it hears them. The list comes from the engine,
 * the choice is stored in the device's settings, and the stored id comes back through
 * `voiceDevice`, which restarts the listening for the meter. A null id stands for the default
 * microphone; the select, which needs a string, shows it as an empty one.
 */
import { useLayoutEffect } from 'preact/hooks';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { Icon } from '../../shared/icons/Icon';
import { setupErrorText } from '../engine/voiceErrors';
import { voiceControl, voiceRequest } from '../engine/voiceRequest';
import { voiceDevice, voiceLevels } from '../engine/voiceState';
import { chooseForDevice, setupError } from './setupState';
import { useEngineAnswer } from './useEngineAnswer';

interface Microphone {
  readonly id: string;
  readonly name: string;
  readonly default: boolean;
  readonly bluetooth: boolean;
}

async function listMicrophones(): Promise<Microphone[]> {
  const answer = await voiceRequest<Microphone[] | { readonly devices?: Microphone[] }>({ t: 'devices-list' });
  // The answer may be a bare list or an object that holds one; an object without a list counts as
  // no microphones.
  return Array.isArray(answer) ? answer : (answer.devices ?? []);
}

function MicLevelMeter() {
  // Read here and not in the step, so that the stream of levels renders only the meter again. A
  // level of 51 out of 255 is drawn at 20 percent, and silence at 6. The 0 in the maximum below
  // keeps an empty list from giving minus infinity.
  const levels = voiceLevels.value.me;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a meter element can't hold the bars
    <div
      class="orvu-voice-meter"
      role="meter"
      aria-label="Microphone level"
      aria-valuemin={0}
      aria-valuemax={255}
      aria-valuenow={Math.max(0, ...levels)}
    >
      {levels.map((level, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place
        <span key={index} style={{ '--level': `${Math.max(6, Math.round((level / 255) * 100))}%` }} />
      ))}
    </div>
  );
}

/** The engine listens, for the meter only, while this is shown. */
export function MicrophoneStep() {
  const micId = voiceDevice.value?.micId ?? null;
  const microphones = useEngineAnswer(listMicrophones, micId, (error) => {
    setupError.value = setupErrorText(error);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another microphone starts the meter anew
  useLayoutEffect(() => {
    // When the microphone changes, the cleanup cancels the old listening before this starts the
    // new one. Leaving the step cancels it as well, so that the engine doesn't go on listening.
    voiceControl({ t: 'dictate-start', mode: 'toggle', meter_only: true });
    return () => voiceControl({ t: 'dictate-cancel' });
  }, [micId]);

  // Falls back to the engine's default when no id is stored or the stored one isn't in the list,
  // as with a headset that is unplugged. The Bluetooth warning then speaks of that default. Until
  // the list is there, nothing is chosen and no warning shows.
  const chosen = microphones?.find(({ id }) => id === micId) ?? microphones?.find((one) => one.default);
  const options = microphones?.map(({ id, name }) => ({ id, label: name })) ?? [];
  return (
    <>
      <SelectSetting
        label="Microphone"
        options={[{ id: '', label: 'Default microphone' }, ...options]}
        value={micId ?? ''}
        disabled={microphones === null}
        onPick={(id) => chooseForDevice({ micId: id || null })}
      />
      <MicLevelMeter />
      <p class="orvu-voice-ob-hint">Say something — the bar should move</p>
      {chosen?.bluetooth && (
        <p class="orvu-voice-ob-warn">
          <Icon name="triangle-alert" />
          Bluetooth headset lowers quality — use the built-in mic for meetings
        </p>
      )}
      <p class="orvu-voice-ob-hint">macOS asks for microphone access the first time orvu listens.</p>
    </>
  );
}
