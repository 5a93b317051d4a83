import type { ComponentType } from 'preact';
import { voiceViewSubject } from './meetings/voiceViews';
import { ActionItemsPage } from './pages/ActionItemsPage';
import { FolderPage, NeedsAttentionPage, PeoplePage, PersonPage, VoiceNotesPage } from './pages/listPages';
import { MeetingsHome } from './pages/MeetingsHome';
import { MomentsPage } from './pages/MomentsPage';

/** Any other view is the home of meetings. */
const pages = new Map<string, ComponentType>([
  ['voice-notes', VoiceNotesPage],
  ['moments', MomentsPage],
  ['action-items', ActionItemsPage],
  ['attention', NeedsAttentionPage],
  ['people', PeoplePage],
]);

function VoicePage({ view }: { readonly view: string }) {
  const person = voiceViewSubject(view, 'person');
  if (person !== null) return <PersonPage name={person} />;
  const folder = voiceViewSubject(view, 'folder');
  if (folder !== null) return <FolderPage path={folder} />;
  const Page = pages.get(view) ?? MeetingsHome;
  return <Page />;
}

/** The surface "voice": the page that its target names. */
export function VoiceLeaf({ target }: { readonly target: string }) {
  return (
    <div key={target} class="orvu-voice-view">
      <VoicePage view={target} />
    </div>
  );
}
