/*
 * Builds the Markdown note that a recording starts with: properties on top, then one empty section
 * for each heading of its kind. The folder comes from the preferences, with a default for each
 * kind, and the file name from the day and the title. The note is written before its path is given
 * back, so the caller can begin recording into it.
 */
import { dateTimeInputText } from '../../../src/shared/dates/dateTimeInput';
import { folderBelowRoot } from '../../../src/shared/recordRules';
import { fileStemFromText } from '../../../src/shared/text/fileTitles';
import { yamlScalar } from '../../../src/shared/text/yamlScalar';
import { freePath } from '../files/freeName';
import { settingsFile } from '../settingsFile';
import type { Vault } from '../vault';

const kinds = {
  meeting: {
    title: 'Meeting',
    preference: 'meetingsFolder',
    folder: 'meetings',
    sections: ['Summary', 'Action items', 'Decisions', 'My notes', 'Transcript'],
  },
  'voice-note': {
    title: 'Voice note',
    preference: 'voiceNotesFolder',
    folder: 'meetings/voice notes',
    sections: ['Summary', 'My notes', 'Transcript'],
  },
} as const;

/** Makes the note of a recording that begins now, and answers its path. Of `given`, only texts count. */
export function createRecordingNote(
  vault: Vault,
  type: keyof typeof kinds,
  given: Readonly<Record<string, unknown>>,
): string {
  const kind = kinds[type];
  const folder = settingsFile(vault, '.orvu/preferences.json', (all) =>
    folderBelowRoot(all[kind.preference], kind.folder),
  );
  const title = typeof given.title === 'string' ? given.title : kind.title;
  const start = dateTimeInputText(Date.now());
  // The first ten characters are the day: `2026-03-05T10:00` and the default title give
  // `2026-03-05 Meeting.md`.
  const name = `${start.slice(0, 10)} ${fileStemFromText(title, kind.title)}.md`;
  const path = freePath(folder(), name, (taken) => vault.stat(taken) !== null);
  // A value that isn't a text leaves out its whole line.
  const texts = Object.entries({ title, source: given.source, event: given.event }).flatMap(([key, value]) =>
    typeof value === 'string' ? `${key}: ${yamlScalar(value)}` : [],
  );
  // `recordingControls` looks for this `type` and `voice_status` to find the note again after a
  // move, so both must stay as they are written here.
  const properties = [`type: ${type}`, ...texts, `start: ${start}`, 'voice_status: recording'];
  const body = kind.sections.map((heading) => `## ${heading}\n`).join('\n');
  vault.write(path, `---\n${properties.join('\n')}\n---\n${body}`, '');
  return path;
}
