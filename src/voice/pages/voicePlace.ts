import { signal } from '@preact/signals';
import { field, filledText, flag, isFiniteNumber, isText, record, text, texts } from '../../shared/recordRules';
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

/** What the home of meetings shows. */
export const meetingFilter = signal<MeetingFilter>(defaultMeetingFilter);

/** How the open page of the voice area is to be found again. */
export function voicePlace() {
  return { voice: meetingFilter.peek() };
}

/** Narrows the home of meetings as it was left, or not at all without a `state`. */
export function returnToVoice(state: unknown): void {
  meetingFilter.value = record({ voice: readFilter })(state).voice;
}
