/*
 * Lists the marked moments of all meetings and plays the recording from the one clicked. The
 * meeting list only knows how many moments a note has, so the moments themselves are read from the
 * notes' properties in one batch.
 */
import { computed } from '@preact/signals';
import { noteMetaBatch } from '../../bridge/indexLookups';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { IconButton } from '../../shared/controls/IconButton';
import { formatClock } from '../../shared/dates/clockTexts';
import { withFallback } from '../../shared/withFallback';
import { readMoments } from '../meetingIndex/meetingRecord';
import { meetings } from '../meetingIndex/meetings';
import { seekVoice } from '../meetingIndex/seekLinks';
import { MeetingsPageFrame } from './listPages';

const allMoments = computed(() => {
  // Notes without moments are left out, which keeps the batch small.
  const marked = meetings.value.filter(({ moments }) => moments > 0);
  // Entries are matched to meetings by position, so both lists must keep the same order. If the
  // lookup fails, there are no entries to read from.
  const entries = withFallback(() => noteMetaBatch(marked.map(({ path }) => path)), []);
  // The place within the note goes along for the row's key, as two moments may share time and
  // title.
  return marked.flatMap((meeting, index) =>
    readMoments(entries[index]?.frontmatter.moments).map((moment, place) => ({ ...moment, meeting, place })),
  );
});

/** The marked moments of all meetings. */
export function MomentsPage() {
  return (
    <MeetingsPageFrame title="Moments">
      {allMoments.value.length === 0 ? (
        <NoticeBlock
          class="orvu-voice-empty"
          icon="star"
          title="No moments yet."
          body="Select transcript text in a meeting and choose Add moment."
        />
      ) : (
        <ul class="orvu-voice-moments mod-all">
          {allMoments.value.map(({ t, title, meeting, place }) => (
            <li key={`${place} ${meeting.path}`}>
              <IconButton icon="play" label="Play moment" onClick={() => seekVoice(meeting.path, t)} />
              <bdi>{title || 'Moment'}</bdi>
              <button type="button" class="orvu-link-btn" onClick={() => seekVoice(meeting.path, t)}>
                {`${meeting.title} @ ${formatClock(t)}`}
              </button>
            </li>
          ))}
        </ul>
      )}
    </MeetingsPageFrame>
  );
}
