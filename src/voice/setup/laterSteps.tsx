/*
 * Holds the setup pages for meetings, text clean-up and the closing summary, together with the
 * labelled switch they share. Switches show stored values from `voiceDevice` and `voicePerson` and
 * keep no state of their own. Changes go through `chooseForDevice` for this device or
 * `setPersonInVoiceVault` for the person, and both bring the stored values back when saving fails.
 * The clean-up page also asks for local model servers and adds those that answer to its engine
 * list.
 */
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { SwitchRow } from '../../shared/controls/SwitchRow';
import { preferences } from '../../state/settings/preferences';
import { voiceRequest } from '../engine/voiceRequest';
import { voiceDevice, voicePerson } from '../engine/voiceState';
import { cleanupKeyLabels, cleanupModel, downloadModel, keyProviderOf } from './engines';
import { ProviderKeyField } from './ProviderKeyField';
import { chooseForDevice, setPersonInVoiceVault } from './setupState';
import { useEngineAnswer } from './useEngineAnswer';

interface SetupToggleProps {
  readonly label: string;
  readonly hint?: string;
  readonly checked: boolean;
  readonly onChange: (checked: boolean) => void;
}

/** A switch with its words. */
export function SetupToggle({ label, hint, checked, onChange }: SetupToggleProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: SwitchRow is the input
    <label class="orvu-voice-ob-toggle">
      <span>
        {label}
        {hint && <small>{hint}</small>}
      </span>
      <SwitchRow label={label} checked={checked} onChange={onChange} />
    </label>
  );
}

interface DeviceToggleProps {
  readonly label: string;
  /** On unless the device says otherwise. */
  readonly field: 'meetingDetect' | 'systemAudio' | 'keepRunning' | 'openAtLogin';
}

/**
 * `??` replaces only null and undefined, so a stored false stays off, while a device without
 * settings or without this field shows the switch as on.
 */
function DeviceToggle({ label, field }: DeviceToggleProps) {
  return (
    <SetupToggle
      label={label}
      checked={voiceDevice.value?.[field] ?? true}
      onChange={(isOn) => chooseForDevice({ [field]: isOn })}
    />
  );
}

export function MeetingsStep() {
  return (
    <>
      <DeviceToggle label="Notice when a call starts" field="meetingDetect" />
      <DeviceToggle label="Record my computer's sound" field="systemAudio" />
      <SetupToggle
        label="Remind me to tell people I'm recording"
        checked={voicePerson.value?.consentReminder ?? true}
        onChange={(consentReminder) => setPersonInVoiceVault({ consentReminder })}
      />
      <p class="orvu-voice-ob-hint">Save meetings to {preferences.value.meetingsFolder}/</p>
    </>
  );
}

/**
 * The ids are stored as `cleanupEngine` just as they stand, so the "key:" prefix has to match what
 * `keyProviderOf` cuts off.
 */
const cleanupOptions = [
  { id: 'local', label: 'On this device (qwen3-1.7b, a 1.1 GB download)' },
  { id: 'cloud', label: 'Devev Idari' },
  ...['openai', 'anthropic', 'gemini', 'groq'].map((id) => ({
    id: `key:${id}`,
    label: `${cleanupKeyLabels.get(id)} key`,
  })),
];

/** The model servers that answer on this machine, as options. */
function useLocalServers() {
  // Builds the question without asking it. The reply's content is ignored: a request that resolves
  // yields the option itself, and one that rejects leaves the answer null.
  const find = (id: string, label: string) => () =>
    voiceRequest({ t: 'test-key', provider: id }).then(() => ({ id, label }));
  const ollama = useEngineAnswer(find('ollama', 'Ollama (found on this computer)'));
  const lmStudio = useEngineAnswer(find('lmstudio', 'LM Studio (found on this computer)'));
  // Servers that haven't answered are still null and are left out, so the list can grow while the
  // page is open.
  return [ollama, lmStudio].filter((server) => server !== null);
}

/**
 * The choice is sent without waiting for the save, and only 'local' needs a model of its own, so
 * picking it also asks for that download.
 */
function chooseCleanupEngine(cleanupEngine: string): void {
  void chooseForDevice({ cleanupEngine });
  if (cleanupEngine === 'local') downloadModel(cleanupModel);
}

export function CleanupStep() {
  const servers = useLocalServers();
  const isTidy = voicePerson.value?.tidy ?? false;
  // 'off' stands for no choice yet and is not among the options, which is why `setTidy` replaces
  // it when tidying is turned on.
  const engine = voiceDevice.value?.cleanupEngine ?? 'off';
  // Null for 'local', 'cloud' and the found servers, which hides the key field; 'key:openai' gives
  // 'openai' and shows it.
  const provider = keyProviderOf(engine);
  // Turning tidying on with the engine 'off' picks 'local' and starts its download, while an
  // engine chosen earlier is kept. Turning it off leaves the engine setting alone, so the same one
  // is there next time.
  const setTidy = (tidy: boolean) => {
    void setPersonInVoiceVault({ tidy });
    if (tidy && engine === 'off') chooseCleanupEngine('local');
  };
  return (
    <>
      <SetupToggle
        label="Tidy what I say"
        hint="Removes ums, applies corrections, formats lists."
        checked={isTidy}
        onChange={setTidy}
      />
      {isTidy && (
        <SelectSetting
          label="Clean-up engine"
          options={[...cleanupOptions, ...servers]}
          value={engine}
          onPick={chooseCleanupEngine}
        />
      )}
      {isTidy && provider !== null && (
        <ProviderKeyField key={provider} provider={provider} label={cleanupKeyLabels.get(provider) ?? provider} />
      )}
    </>
  );
}

export function DoneStep() {
  // The empty object stands in while there are no device settings, since destructuring null would
  // throw.
  const { holdKey = '', editKey = '', pasteLastKey = '' } = voiceDevice.value ?? {};
  const cheats = [
    ['Dictate', `Hold ${holdKey}`],
    ['Hands-free', `Double-tap ${holdKey}`],
    ['Edit by voice', `Hold ${editKey}`],
    ['Paste last transcript', pasteLastKey],
  ];
  return (
    <>
      <dl class="orvu-voice-cheats">
        {cheats.map(([action, keys]) => (
          <div key={action}>
            <dt>{action}</dt>
            <dd>
              <kbd>{keys}</kbd>
            </dd>
          </div>
        ))}
      </dl>
      <DeviceToggle label="Keep orvu running in the background" field="keepRunning" />
      <DeviceToggle label="Start orvu when I sign in" field="openAtLogin" />
    </>
  );
}
