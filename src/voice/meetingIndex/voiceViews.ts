import { computed } from '@preact/signals';
import { baseName } from '../../shared/pathParts';
import { activeLeaf } from '../../state/leaves';
import { type LinkClickIntent, openFile, openTarget } from '../../state/navigate';
import { patchWorkspaceState, workspaceState } from '../../state/workspaceState';

/** The pages of the voice area. Besides these there are "person:" with a name and "folder:" with a path. */
const voiceViewTitles: ReadonlyMap<string, string> = new Map([
  ['meetings', 'Meetings'],
  ['voice-notes', 'Voice notes'],
  ['moments', 'Moments'],
  ['action-items', 'Action items'],
  ['attention', 'Needs attention'],
  ['people', 'People'],
  ['history', 'History'],
  ['dictionary', 'Dictionary'],
  ['snippets', 'Snippets'],
  ['styles', 'Styles'],
  ['insights', 'Insights'],
]);

/** The name or the path in a view of that family; null for any other view. */
export function voiceViewSubject(view: string, family: 'person' | 'folder'): string | null {
  return view.startsWith(`${family}:`) ? view.slice(family.length + 1) : null;
}

function voiceViewTitle(view: string): string {
  const folder = voiceViewSubject(view, 'folder');
  if (folder !== null) return baseName(folder) || 'Meetings';
  return voiceViewSubject(view, 'person') ?? voiceViewTitles.get(view) ?? 'Voice';
}

/** Null while something else is open. */
const currentVoiceView = computed(() => (activeLeaf.value?.kind === 'voice' ? activeLeaf.value.target : null));

/** Has the host show a page, by default the open or the last one: "back" leads from a person to all people. */
export function openVoiceView(wanted: string | null = null, _options?: LinkClickIntent): void {
  const view = wanted ?? currentVoiceView.peek() ?? workspaceState().voiceLastView ?? 'meetings';
  patchWorkspaceState({ voiceLastView: view });
  openTarget('voice', view, voiceViewTitle(view));
}

/** The phone has one pane, so wherever it was asked for, the note opens there. */
export function openMeetingNote(path: string, _options?: LinkClickIntent | { readonly pane: string }): void {
  openFile(path);
}
