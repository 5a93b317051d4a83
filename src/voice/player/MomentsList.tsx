/*
 * Lists the marked moments of a recording, each with buttons to play it, to copy a link to it and
 * to put it into the meeting's notes. Playing is left to the caller through `onSeek`; copying and
 * quoting are done here, from the meeting's path and the moment's own values. Without moments, a
 * hint tells how to add one.
 */
import { IconButton } from '../../shared/controls/IconButton';
import { copyToClipboard } from '../../shared/copyToClipboard';
import { formatClock } from '../../shared/dates/clockTexts';
import { ignoreSecondTap } from '../../shared/secondTap';
import { toast, toastIfFails } from '../../shared/toast/toast';
import type { Moment } from '../meetingIndex/meetingRecord';
import { seekLink } from '../meetingIndex/seekLinks';
import { editMeetingText } from '../note/editMeetingText';
import { quoteMoment } from '../note/myNotes';

interface MomentsListProps {
  readonly path: string;
  readonly moments: readonly Moment[];
  readonly onSeek: (seconds: number) => void;
}

function copyLink(path: string, { t, title }: Moment): void {
  // Brackets and backslashes would break the label of a Markdown link, so each gets a backslash
  // before it: "Plan [new]" becomes "Plan \[new\]". A moment with an empty title is labelled with
  // its clock time instead.
  const label = title.replace(/[[\]\\]/g, '\\$&') || formatClock(t);
  void copyToClipboard(`[${label}](${seekLink(t, path)})`, 'Copied link');
}

/** The marked points of a recording, to play, to link to and to quote. */
export function MomentsList({ path, moments, onSeek }: MomentsListProps) {
  if (moments.length === 0)
    return <p class="orvu-hint">No moments yet. Select transcript text and choose Add moment.</p>;
  const quote = (moment: Moment) => {
    ignoreSecondTap();
    toastIfFails(() => {
      // The edit is passed as a function of the text, so the quote is worked into whatever text
      // the editor hands over and not into a copy held by this list. If the edit throws, the toast
      // after it isn't reached, and nothing claims that the quote was made.
      editMeetingText(path, (text) => quoteMoment(text, moment));
      toast('Quoted in My notes');
    });
  };
  return (
    <ul class="orvu-voice-marks">
      {moments.map((moment) => (
        <li key={`${moment.t} ${moment.title}`} class="orvu-voice-mark">
          <IconButton icon="play" label="Play moment" onClick={() => onSeek(moment.t)} />
          <div class="orvu-voice-mark-text">
            <span>{moment.title || 'Moment'}</span>
            <span class="orvu-voice-mark-time">
              {formatClock(moment.t)}
              {moment.d > 0 && `–${formatClock(moment.t + moment.d)}`}
            </span>
          </div>
          <IconButton icon="link" label="Copy link" onClick={() => copyLink(path, moment)} />
          <IconButton icon="quote" label="Quote in notes" onClick={() => quote(moment)} />
        </li>
      ))}
    </ul>
  );
}
