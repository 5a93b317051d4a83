/*
 * Lets the person choose a writing style for each kind of app, and the kind of each app. A style
 * is either a plain name or an object with `custom` instructions, and the instructions box shows
 * only for the object. Both parts read the `voicePerson` settings and write through `savePerson`,
 * whose callback gets the current settings and returns just the part to change. The list of apps
 * also draws on the dictation history, which is loaded when the page opens.
 */
import { useEffect } from 'preact/hooks';
import type { AppKind, DictationStyle, VoicePersonSettings } from '../../bridge/records/voice';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { toast } from '../../shared/toast/toast';
import { voicePerson } from '../engine/voiceState';
import { historyStore, loadHistory } from '../history/historyStore';
import { ElsewherePage, VoicePageFrame } from '../VoicePageFrame';
import { appKindLabels, appKinds, customStyleMax, styleChoice, styleChoices, styleLabels } from './personLimits';
import { SavedTextArea } from './SavedTextArea';
import { savePerson } from './savePerson';

const styleOptions = styleChoices.map((id) => ({ id, label: styleLabels[id] }));
/**
 * The empty id stands for an app without a stored kind, so picking it removes the app's entry.
 */
const kindOptions: readonly { id: AppKind | ''; label: string }[] = [
  { id: '', label: 'Automatic' },
  ...appKinds.map((id) => ({ id, label: appKindLabels[id] })),
];

function StyleRow({ kind, style }: { readonly kind: AppKind; readonly style: DictationStyle }) {
  const label = appKindLabels[kind];
  /** Instructions that give way to another style can be put back. */
  const store = async (next: DictationStyle): Promise<boolean> => {
    // Filled in by the callback below with the style that is really being replaced, which may be
    // newer than the one on screen.
    let before: DictationStyle = next;
    const isStored = await savePerson(({ styles }) => {
      before = styles[kind];
      return { styles: { ...styles, [kind]: next } };
    }, "Couldn't save the style");
    // Going from `{ custom: 'short' }` to 'as-spoken' offers Undo, which stores the old object
    // again. Empty instructions are no loss, so they bring up no toast, and neither does a change
    // that wasn't stored.
    if (isStored && styleChoice(next) !== 'custom' && typeof before === 'object' && before.custom !== '')
      toast(`Removed the instructions for ${label}`, { label: 'Undo', run: () => store(before) });
    return isStored;
  };
  /** The box also goes away when another style is stored, which must then stay. */
  const storeInstructions = (text: string) =>
    savePerson(
      ({ styles }) =>
        styleChoice(styles[kind]) === 'custom'
          ? { styles: { ...styles, [kind]: { custom: text.slice(0, customStyleMax) } } }
          : null,
      "Couldn't save the style",
    );
  return (
    <div class="orvu-voice-style">
      <span>{label}</span>
      <SelectSetting
        label={`${label} style`}
        options={styleOptions}
        value={styleChoice(style)}
        onPick={(choice) => store(choice === 'custom' ? { custom: '' } : choice)}
      />
      {typeof style !== 'string' && (
        <SavedTextArea
          value={style.custom}
          label={`${label} instructions`}
          placeholder="How should text read here? For example: short, no emoji, British spelling."
          maxLength={customStyleMax}
          onLeave={storeInstructions}
        />
      )}
    </div>
  );
}

/**
 * Rebuilds the categories without the app, then adds it back unless the kind is empty. The other
 * apps keep theirs.
 */
function setAppKind(app: string, kind: AppKind | ''): void {
  void savePerson(({ appCategories }) => {
    const { [app]: _, ...others } = appCategories;
    return { appCategories: kind === '' ? others : { ...others, [app]: kind } };
  });
}

/**
 * Lists apps from the history together with those that have a stored kind, so a choice can still
 * be changed once the history no longer mentions its app. History entries without an app are
 * skipped and repeats merged: Mail, Notes, Mail in the history and a kind for Terminal give Mail,
 * Notes, Terminal.
 */
function AppKinds({ person }: { readonly person: VoicePersonSettings }) {
  const kinds = new Map(Object.entries(person.appCategories));
  const dictatedInto = historyStore.historyEntries.value.flatMap(({ app }) => app || []);
  const apps = [...new Set([...dictatedInto, ...kinds.keys()])].sort((a, b) => a.localeCompare(b));
  if (apps.length === 0) return <p class="orvu-voice-note">Apps you dictate into show up here.</p>;
  return apps.map((app) => (
    <div key={app} class="orvu-voice-style">
      <span>{app}</span>
      <SelectSetting
        label={`Kind of app for ${app}`}
        options={kindOptions}
        value={kinds.get(app) ?? ''}
        onPick={(kind) => setAppKind(app, kind)}
      />
    </div>
  ));
}

/** How tidied text should read in each kind of app, and which kind each app is. */
export function StylesPage() {
  // Stands before the early return, since hooks must run in the same order on each render. `void`
  // keeps the promise from being returned as a cleanup function.
  useEffect(() => void loadHistory(), []);
  const person = voicePerson.value;
  if (!person) return <ElsewherePage title="Styles" icon="pen-line" what="Styles live" it="them" />;
  return (
    <VoicePageFrame title="Styles">
      <p class="orvu-voice-note">Used when Tidy what I say is on. As spoken keeps your words exactly as recognised.</p>
      {appKinds.map((kind) => (
        <StyleRow key={kind} kind={kind} style={person.styles[kind] ?? 'as-spoken'} />
      ))}
      <h3 class="orvu-voice-day">Apps</h3>
      <AppKinds person={person} />
    </VoicePageFrame>
  );
}
