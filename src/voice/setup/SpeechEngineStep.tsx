/*
 * Lets a person choose whether speech is turned into text by a model on the device, by a cloud
 * engine or by a provider used with their own key. The selected card and the provider are worked
 * out from `voiceDevice` on each render, and a pick goes to `chooseForDevice` instead of into
 * local state, so the page shows what the settings hold. Picking the local engine also starts two
 * downloads, whose progress comes back through `voiceModels` into the hint below the cards.
 */
import { ChoiceCards } from '../../shared/controls/ChoiceCards';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { Icon } from '../../shared/icons/Icon';
import { voiceRequest } from '../engine/voiceRequest';
import { voiceDevice } from '../engine/voiceState';
import {
  defaultSpeechModel,
  downloadModel,
  type EngineKind,
  engineKind,
  keyProviderLabels,
  keyProviderOf,
  modelStatusText,
  voiceActivityModel,
} from './engines';
import { ProviderKeyField } from './ProviderKeyField';
import { chooseForDevice } from './setupState';
import { useEngineAnswer } from './useEngineAnswer';

function card(id: EngineKind, label: string, icon: string) {
  const preview = () => (
    <span class="orvu-voice-card">
      <Icon name={icon} size={22} />
    </span>
  );
  return { id, label, preview };
}

const cards = [
  card('local', 'On this device', 'monitor'),
  card('cloud', 'Devev Idari', 'cloud'),
  card('key', 'Your own key', 'key-round'),
];
const providerOptions = [...keyProviderLabels].map(([id, label]) => ({ id, label }));

/**
 * Null while the list is awaited, when the request fails and when the list lacks the model;
 * `modelStatusText` then uses its approximate size. The engine is asked once per mount, so `model`
 * has to stay the same between renders.
 */
function useModelSize(model: string): number | null {
  return useEngineAnswer(async () => {
    const { models } = await voiceRequest<{ models: readonly { id: string; size: number }[] }>({ t: 'models-list' });
    return models.find(({ id }) => id === model)?.size ?? null;
  });
}

function downloadSpeechModels(): void {
  downloadModel(defaultSpeechModel);
  downloadModel(voiceActivityModel);
}

/** Where speech becomes text. */
export function SpeechEngineStep() {
  const engine = voiceDevice.value?.engine ?? 'local';
  const kind = engineKind(engine);
  // 'local' and 'cloud' have no provider, so picking the key card from there stores
  // 'key:deepgram'. With 'key:groq' stored, picking it again keeps Groq.
  const provider = keyProviderOf(engine) ?? 'deepgram';
  const size = useModelSize(defaultSpeechModel);

  const pick = (picked: EngineKind) => {
    if (picked === 'local') {
      void chooseForDevice({ engine: picked, modelId: defaultSpeechModel });
      downloadSpeechModels();
    } else void chooseForDevice({ engine: picked === 'key' ? `key:${provider}` : picked });
  };

  return (
    <>
      <ChoiceCards label="Speech engine" options={cards} value={kind} onPick={pick} />
      {kind === 'local' && <p class="orvu-voice-ob-hint">Recommended · {modelStatusText(defaultSpeechModel, size)}</p>}
      {kind === 'key' && (
        <>
          <p class="orvu-voice-ob-hint">Deepgram, OpenAI, Groq and others · your account, your bill</p>
          <div class="orvu-voice-ob-row">
            <SelectSetting
              label="Provider"
              options={providerOptions}
              value={provider}
              onPick={(id) => chooseForDevice({ engine: `key:${id}` })}
            />
            <ProviderKeyField key={provider} provider={provider} label={keyProviderLabels.get(provider) ?? provider} />
          </div>
        </>
      )}
    </>
  );
}
