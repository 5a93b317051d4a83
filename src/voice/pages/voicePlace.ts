import { signal } from '@preact/signals';
import { field, filledText, flag, isFiniteNumber, isText, range, record, text, texts } from '../../shared/recordRules';
import { defaultMeetingFilter, type MeetingFilter } from './meetingFilter';

const readFilter = record({
  text: field(text, ''),
  people: field(texts, []),
  source: filledText,
  days: (stored) => (isFiniteNumber(stored) ? stored : null),
  // The vault's root has an empty path.
  folder: (stored) => (isText(stored) ? stored : null),
  actions: field(flag, false),
});

const readPlace = record({ filter: readFilter, top: field(range(0, Number.MAX_SAFE_INTEGER), 0) });

/** What the home of meetings shows. */
export const meetingFilter = signal<MeetingFilter>(defaultMeetingFilter);

/** How the open page of the voice area is to be found again. */
export function voicePlace() {
  return { voice: { filter: meetingFilter.peek(), top: document.querySelector('.orvu-voice-view')?.scrollTop } };
}

/** Narrows the home of meetings as it was left, or not at all without a `state`. Answers how far the page was scrolled. */
export function returnToVoice(state: unknown): number {
  const { voice } = record({ voice: readPlace })(state);
  meetingFilter.value = voice.filter;
  return voice.top;
}
