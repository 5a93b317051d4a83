/*
 * Lets a meeting's template be picked and its summary be written again. The choices come from the
 * Markdown files in one vault folder and follow the vault's file list. A pick is stored as a
 * property of the note, and the new summary waits for its own button.
 */
import { useComputed } from '@preact/signals';
import { vaultStore } from '../../bridge/vaultStore';
import { vaultFilePaths } from '../../bridge/vaultTree';
import { changeNote } from '../../components/properties/changeNote';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { TextButton } from '../../shared/controls/TextButton';
import { toastIfFails } from '../../shared/toast/toast';
import { regenerateSummary } from '../commands/transcribe';
import type { MeetingRecord } from '../meetingIndex/meetingRecord';
import { bumpMeetingsRevision } from '../meetingIndex/meetings';

/**
 * The closing slash counts in the cut below, so names don't begin with one.
 */
const meetingTemplatesFolder = 'templates/meetings/';

const defaultTemplate = 'General';

function setTemplate(path: string, name: string): void {
  toastIfFails(() => changeNote(path, () => vaultStore().propSet(path, 'template', name)));
  // Also after a failure: drawn again, the list shows what is stored.
  bumpMeetingsRevision();
}

/** The template that a meeting's summary is written by. */
export function TemplateRow({ meeting }: { readonly meeting: MeetingRecord }) {
  // "templates/meetings/Sales/Demo.md" is listed as "Sales/Demo": files in subfolders count and
  // keep their folder in the name.
  const templates = useComputed(() =>
    vaultFilePaths.value
      .filter((path) => path.startsWith(meetingTemplatesFolder) && path.endsWith('.md'))
      .map((path) => path.slice(meetingTemplatesFolder.length, -'.md'.length)),
  ).value;
  // An empty template falls back as well as a missing one.
  const chosen = meeting.template || defaultTemplate;
  // The chosen name is added even when no file has it, so the list can always show the current
  // value; the Set drops it when it is there already. The default stands in when the folder has no
  // templates.
  const names = new Set([...(templates.length > 0 ? templates : [defaultTemplate]), chosen]);
  return (
    <div class="orvu-voice-template">
      <span aria-hidden="true">Template</span>
      <SelectSetting
        label="Template"
        value={chosen}
        options={[...names].map((name) => ({ id: name, label: name }))}
        onPick={(name) => setTemplate(meeting.path, name)}
      />
      <TextButton mods="mod-ghost" label="Regenerate summary" onClick={() => void regenerateSummary(meeting.path)} />
    </div>
  );
}
