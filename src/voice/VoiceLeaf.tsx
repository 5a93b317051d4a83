/*
 * Chooses what the voice surface draws. Until the device is known to be set up, the wizard stands
 * in for every page. After that the target is tried as a person, then as a folder, then as a fixed
 * name in the map.
 */
import type { ComponentType } from 'preact';
import { voiceDevice } from './engine/voiceState';
import { HistoryPage } from './history/HistoryPage';
import { InsightsPage } from './history/InsightsPage';
import { voiceViewSubject } from './meetingIndex/voiceViews';
import { ActionItemsPage } from './pages/ActionItemsPage';
import { FolderPage, NeedsAttentionPage, PeoplePage, PersonPage, VoiceNotesPage } from './pages/listPages';
import { MeetingsHome } from './pages/MeetingsHome';
import { MomentsPage } from './pages/MomentsPage';
import { DictionaryPage } from './person/DictionaryPage';
import { SnippetsPage } from './person/SnippetsPage';
import { StylesPage } from './person/StylesPage';
import { VoiceSetupWizard } from './setup/VoiceSetupWizard';

/** Any other view is the home of meetings. */
const pages = new Map<string, ComponentType>([
  ['voice-notes', VoiceNotesPage],
  ['moments', MomentsPage],
  ['action-items', ActionItemsPage],
  ['attention', NeedsAttentionPage],
  ['people', PeoplePage],
  ['history', HistoryPage],
  ['insights', InsightsPage],
  ['dictionary', DictionaryPage],
  ['snippets', SnippetsPage],
  ['styles', StylesPage],
]);

function VoicePage({ view }: { readonly view: string }) {
  const person = voiceViewSubject(view, 'person');
  // Only null means another kind of view, so the test is not for a falsy subject.
  if (person !== null) return <PersonPage name={person} />;
  const folder = voiceViewSubject(view, 'folder');
  if (folder !== null) return <FolderPage path={folder} />;
  const Page = pages.get(view) ?? MeetingsHome;
  return <Page />;
}

interface VoiceLeafProps {
  readonly target: string;
}

/** The surface "voice": the page that its target names, once this device is set up. */
export function VoiceLeaf({ target }: VoiceLeafProps) {
  // A new target is a new key, so Preact builds the page afresh. Without it, going from one person
  // to another would reuse the same PersonPage with its state.
  return (
    <div key={target} class="orvu-voice-view">
      {voiceDevice.value?.setupDone === true ? <VoicePage view={target} /> : <VoiceSetupWizard />}
    </div>
  );
}
