/*
 * Lists the pages of meetings and dictation as fixed rows that all open a `voice` target. The
 * sections are built once, when the module loads, and only the remark is worked out at each
 * render.
 */
import { recordingRemark } from './RecordingLine';
import { TargetList, type TargetSection } from './TargetList';

const row = (target: string, label: string, icon: string) => ({ kind: 'voice', target, label, icon });

const sections: readonly TargetSection[] = [
  {
    title: null,
    targets: [
      row('meetings', 'All meetings', 'audio-lines'),
      row('voice-notes', 'Voice notes', 'mic'),
      row('moments', 'Moments', 'star'),
      row('action-items', 'Action items', 'square-check'),
      row('attention', 'Needs attention', 'triangle-alert'),
      row('people', 'People', 'users'),
    ],
  },
  {
    title: 'Dictation',
    targets: [
      row('history', 'History', 'history'),
      row('insights', 'Insights', 'chart-column'),
      row('dictionary', 'Dictionary', 'book-a'),
      row('snippets', 'Snippets', 'text-quote'),
      row('styles', 'Styles', 'pen-line'),
    ],
  },
];

/** The pages of meetings and of dictation. */
export function MeetingsTab() {
  // `recordingRemark` reads a signal, so the tab is drawn again when a recording's clock starts or
  // stops.
  return <TargetList title="Meetings" icon="audio-lines" remark={recordingRemark()} sections={sections} />;
}
