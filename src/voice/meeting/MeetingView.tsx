import { useSignal } from '@preact/signals';
import { useCallback, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { filePathSet } from '../../bridge/vaultTree';
import { WorkspaceNoteLeaf } from '../../components/notePane/NoteEditorLeaf';
import { classNames } from '../../shared/classNames';
import { noteArrival } from '../../state/noteArrival';
import { AskInput, AskSheet } from '../ask/AskSheet';
import { askMeetings, defaultAskScope } from '../ask/ask';
import { recorderOf } from '../engine/voiceState';
import type { MeetingRecord } from '../meetingIndex/meetingRecord';
import { meetingsByPath } from '../meetingIndex/meetings';
import { seekVoice, setActiveSeekPath } from '../meetingIndex/seekLinks';
import { startOfMyNotes } from '../note/myNotes';
import { MeetingPlayer } from '../player/MeetingPlayer';
import { MomentsList } from '../player/MomentsList';
import { TranscriptPane } from '../transcript/TranscriptPane';
import { LiveRecordingBar } from './LiveRecordingBar';
import { MeetingHeader } from './MeetingHeader';
import { type MeetingTab, MeetingTabs, railTabs } from './MeetingTabs';
import { useMeetingContent } from './useMeetingContent';

interface MeetingViewProps {
  readonly leafId: string;
  readonly path: string;
  /** What `viewState` answered when the note was left. */
  readonly initialView?: unknown;
  readonly shown: boolean;
  readonly focusable: boolean;
}

/** The page of a meeting or voice note: its note under a header, and a rail with the recording and the transcript. */
export function MeetingView({ shown, ...note }: MeetingViewProps) {
  const known = useRef<MeetingRecord | undefined>(undefined);
  const found = meetingsByPath.value.get(note.path);
  // A file that is gone may turn up under another name: until then its page stays as it is.
  if (found || filePathSet.value.has(note.path)) known.current = found;
  const meeting = known.current;
  return meeting ? <MeetingPage meeting={meeting} shown={shown} {...note} /> : <WorkspaceNoteLeaf {...note} />;
}

/** What a meeting's `voice_status` says while it isn't ready. */
const meetingStatusTexts: ReadonlyMap<string, string> = new Map([
  ['recording', 'Recording'],
  ['transcribing', 'Transcribing the recording…'],
  ['summarizing', 'Writing the summary…'],
  ['failed', 'Something went wrong with this meeting. Use Regenerate summary or Transcribe again.'],
  ['pending-summary', 'Waiting for a summary engine — it is written when one is available.'],
]);

function StatusLine({ status }: Pick<MeetingRecord, 'status'>) {
  const text = meetingStatusTexts.get(status ?? '');
  if (!text) return null;
  return (
    <p class={classNames('orvu-voice-state', status === 'failed' && 'is-failed')} role="status">
      {text}
    </p>
  );
}

function MeetingPage({ meeting, shown, ...note }: MeetingViewProps & { readonly meeting: MeetingRecord }) {
  const { leafId, path } = note;
  // On a phone the notes hide the player, which then stands at the place that was asked for.
  const [tab, setTab] = useState<MeetingTab>(noteArrival(path)?.seconds === undefined ? 'notes' : 'transcript');
  const time = useSignal(0);
  const { timing, turns, moments, problems } = useMeetingContent(meeting);
  const onSeek = useCallback((seconds: number) => seekVoice(path, seconds), [path]);
  useLayoutEffect(() => {
    if (shown) setActiveSeekPath(path);
  }, [path, shown]);
  const isRecording = recorderOf(path) !== undefined;
  const live = meeting.status === 'recording' || isRecording;
  // Whoever has just pressed "Record" wants to write, whoever opens an earlier meeting to read or to listen.
  const [isNew] = useState(live);
  const [hasPlayed, setPlayed] = useState(false);
  const railTab = tab === 'notes' ? 'transcript' : tab;

  // Around the text all begins anew when the note is renamed. Its editor goes on.
  const top = (
    <div key={path} class="orvu-voice-top">
      <MeetingHeader meeting={meeting} leafId={leafId} timing={timing} tab={tab} setTab={setTab} />
      {isRecording ? <LiveRecordingBar path={path} /> : <StatusLine status={meeting.status} />}
      {problems.map((problem) => (
        <p key={problem} class="orvu-voice-state">
          {problem}
        </p>
      ))}
    </div>
  );
  const aside = (
    <aside key={path} class="orvu-voice-rail" aria-label="Recording and transcript">
      <MeetingPlayer
        path={path}
        audio={meeting.audio}
        seconds={meeting.durationSecs}
        timing={timing}
        moments={moments}
        time={time}
        shown={shown}
        onPlay={() => setPlayed(true)}
      />
      <MeetingTabs tabs={railTabs} tab={railTab} setTab={setTab} />
      {railTab === 'transcript' && (
        <TranscriptPane path={path} timing={timing} blocks={turns} time={time} onSeek={onSeek} live={live} />
      )}
      {railTab === 'moments' && <MomentsList path={path} moments={moments} onSeek={onSeek} />}
      {railTab === 'ask' && (
        <div class="orvu-voice-rail-ask">
          <AskInput
            placeholder="Ask about this meeting…"
            onAsk={(question) => void askMeetings(question, { ...defaultAskScope, paths: [path] })}
          />
        </div>
      )}
    </aside>
  );
  return (
    <div class="orvu-voice-meeting" data-tab={tab} data-played={hasPlayed}>
      <WorkspaceNoteLeaf
        {...note}
        focusable={isNew && note.focusable}
        caretAt={startOfMyNotes}
        top={top}
        aside={aside}
      />
      <AskSheet />
    </div>
  );
}
