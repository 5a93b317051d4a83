import { computed } from '@preact/signals';
import type { MenuEntry } from '../../shared/menu/menuState';
import { toast, toastError } from '../../shared/toast/toast';
import { signedIn } from '../../state/account';
import { splitWords } from '../dictation/corrections';
import { voiceRequest } from '../engine/voiceRequest';
import { voiceSecretNames } from '../engine/voiceState';
import { engineLabel, speechModel, voiceKeyProviders } from '../setup/engines';
import { historyStore } from './historyStore';

/** Whether the cloud engine can be used: it needs an account. */
const voiceAvailability = computed(() => (signedIn.value ? 'available' : 'signed-out'));

const retranscribeTimeoutMs = 600_000;

/** The engines that could transcribe a recording now. */
function retranscribeEngines(): string[] {
  return [
    ...(speechModel()?.state === 'ready' ? ['local'] : []),
    ...(voiceAvailability.value === 'available' ? ['cloud'] : []),
    ...voiceKeyProviders.filter((id) => voiceSecretNames.value.includes(id)).map((id) => `key:${id}`),
  ];
}

/** Replaces an entry's text with what the engine hears in its recording, and says how it went. */
async function retranscribeEntry(id: string, engine: string): Promise<void> {
  const { historyEntries } = historyStore;
  try {
    const message = { t: 'history-retranscribe', id, engine };
    const { text } = await voiceRequest<{ readonly text: string }>(message, retranscribeTimeoutMs);
    const heard = { text, raw: text, words: splitWords(text).length, pending: false };
    historyEntries.value = historyEntries.peek().map((entry) => (entry.id === id ? { ...entry, ...heard } : entry));
    toast(`Transcribed again with ${engineLabel(engine)}`);
  } catch {
    toastError("Couldn't transcribe it");
  }
}

/** The menu of an entry that has a recording. */
export function historyItemMenu(id: string): MenuEntry[] {
  const items = retranscribeEngines().map((engine) => ({
    label: engineLabel(engine),
    run: () => void retranscribeEntry(id, engine),
  }));
  return [{ label: 'Transcribe again with…', disabled: items.length === 0, items }];
}
