/*
 * Answers the voice calls of pages from recorders, a dictation history and settings that all live
 * in memory. Control messages go straight to the recorders, while requests are looked up by their
 * type and wrapped into a result with `ok`. Which settings a call reads or changes depends on the
 * page that makes it.
 */
import type { VoiceMessage, VoiceRequestResult, VoiceRequests } from '../../../src/bridge/records/voice';
import { errorText } from '../../../src/shared/errorText';
import { isText } from '../../../src/shared/recordRules';
import { failure } from '../failures';
import type { Answers, MethodTable } from '../host';
import type { Caller, HostContext } from '../hostContext';
import { dictationHistory } from './history';
import { recordingControls } from './recordingControls';
import { renameSpeaker } from './renameSpeaker';
import { defaultSettings, models, type Settings } from './settings';

const engineOff = { status: 'off', error: null };

/**
 * The personal settings count as kept in a vault, so there are none until the device settings name
 * one.
 */
const personOf = ({ device, person }: Settings) => (device.voiceVault ? person : null);

const saved = (settings: Settings) => ({ ok: true, device: settings.device, person: personOf(settings) }) as const;

/** Voice without speech recognition or a language model: what needs one answers "engine_unavailable". */
export function voiceMethods(context: HostContext): MethodTable {
  const { meeting, voicenote, control } = recordingControls(context);
  const history = dictationHistory(context.vault);
  const shared = defaultSettings(true);
  // Weak keys let the settings go together with their page.
  const beforeSetup = new WeakMap<Caller, Settings>();

  /** A page that asked to see the setup has settings of its own. */
  function settings(): Settings {
    // Asked anew at each call, since the answer depends on who is calling.
    const page = context.caller();
    if (!page.notSetUp.includes('voice')) return shared;
    // The same object has to come back each time, because the setters change it in place; without
    // storing it, a patch would be lost by the next call.
    const own = beforeSetup.get(page) ?? defaultSettings(false);
    beforeSetup.set(page, own);
    return own;
  }

  /** Voices aren't recognised here, so a name changes in the one meeting, `everywhere` or not. */
  function rename({ path, from, to }: VoiceMessage): void {
    // A line break in the name would split the turn's line in the transcript, so each run of white
    // space becomes one space. A name of nothing but spaces ends up empty and is refused.
    const name = isText(to) ? to.replace(/\s+/g, ' ').trim() : '';
    if (!isText(path) || !isText(from) || name === '') throw failure('a speaker needs a name');
    renameSpeaker(context, path, from, name);
  }

  const requests = new Map<string, (message: VoiceMessage) => unknown>([
    ['speakers-rename', rename],
    ['devices-list', () => []],
    ['models-list', () => ({ models })],
    ['history-list', (message) => ({ entries: history.list(message) })],
    ['history-delete', ({ id }) => history.delete(id)],
  ]);

  function answer(message: VoiceMessage): VoiceRequestResult {
    const request = requests.get(message.t);
    if (!request) return { ok: false, error: { code: 'engine_unavailable' } };
    try {
      // Requests that give nothing back, such as a rename or a deletion, answer with null as their
      // data.
      return { ok: true, data: request(message) ?? null };
    } catch (error) {
      // Takes the leading code off the message, so that the page gets only the words after it.
      return { ok: false, error: { code: 'failed', detail: errorText(error).replace(/^ORVU_\w+: /, '') } };
    }
  }

  return {
    'host.voiceStart': () => engineOff,
    'host.voiceStatus': () => engineOff,
    'host.voiceSnapshot': () => ({
      dictation: { state: 'idle', elapsedMs: 0 },
      meeting: meeting.recording,
      voicenote: voicenote.recording,
      models: {},
    }),
    'host.voiceGetDevice': () => settings().device,
    'host.voiceGetPerson': () => personOf(settings()),
    'host.voiceSetDevice'(patch) {
      const own = settings();
      // Replaces whole values and doesn't merge deeper: a patch with `voiceVault` sets a new
      // object and leaves `micId` alone. `saved` comes afterwards, so naming a vault already
      // brings the person into this answer.
      own.device = { ...own.device, ...patch };
      return saved(own);
    },
    'host.voiceSetPerson'(patch) {
      const own = settings();
      // Checked before the patch is applied, so a refused call changes nothing.
      if (!personOf(own)) return { ok: false, error: 'No vault holds the voice settings yet.' };
      own.person = { ...own.person, ...patch };
      return saved(own);
    },
    'host.voiceSetSecret'(provider, secret) {
      // Only the provider's name is kept, never the secret; an empty one takes the name away.
      if (secret) settings().secretNames.add(provider);
      else settings().secretNames.delete(provider);
    },
    'host.voiceSecretKeys': () => [...settings().secretNames],
    'host.voiceHistoryAudio': () => null,
    'host.voiceControl': control,
    'host.voiceRequest': answer,
  } satisfies Answers<unknown, VoiceRequests>;
}
