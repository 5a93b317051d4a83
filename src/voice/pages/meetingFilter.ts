import { dayMs } from '../../shared/dates/clockTexts';
import { openMenu } from '../../shared/menu/menuState';
import { isAtOrUnder } from '../../shared/pathParts';
import { searchKey } from '../../shared/text/searchKey';
import { type AskScope, defaultAskScope } from '../ask/ask';
import { type MeetingRecord, meetingTime } from '../meetingIndex/meetingRecord';

export interface MeetingFilter {
  /** Part of the title or of an attendee's name. */
  readonly text: string;
  /** All of them attended. */
  readonly people: readonly string[];
  readonly source: string | null;
  /** No longer ago than this. */
  readonly days: number | null;
  readonly folder: string | null;
  /** Only meetings with open action items. */
  readonly actions: boolean;
}

export const defaultMeetingFilter: MeetingFilter = {
  text: '',
  people: [],
  source: null,
  days: null,
  folder: null,
  actions: false,
};

export function meetingMatches(record: MeetingRecord, filter: MeetingFilter, now: number): boolean {
  const { people, source, days, folder, actions } = filter;
  const text = searchKey(filter.text.trim());
  return (
    (!actions || record.actionItems > 0) &&
    (source === null || source === record.source) &&
    (folder === null || isAtOrUnder(record.folder, folder)) &&
    (days === null || meetingTime(record) >= now - days * dayMs) &&
    people.every((name) => record.attendees.includes(name)) &&
    (text === '' || [record.title, ...record.attendees].some((words) => searchKey(words).includes(text)))
  );
}

/** The filter as the engine understands it. What a scope can't say is said by naming the meetings that are shown. */
export function askScopeOf(filter: MeetingFilter, shown: readonly MeetingRecord[], now: number): AskScope {
  const { text, people, source, days, folder, actions } = filter;
  return {
    ...defaultAskScope,
    folder,
    people,
    from: days === null ? null : new Date(now - days * dayMs).toISOString().slice(0, 10),
    paths: text.trim() === '' && source === null && !actions ? null : shown.map(({ path }) => path),
  };
}

/** A menu for one of some choices, or "Any" of them, which is null. */
export function openChoiceMenu<Choice>(
  anchor: Element,
  choices: readonly Choice[],
  current: Choice | null,
  choose: (choice: Choice | null) => void,
  labelOf: (choice: Choice) => string = String,
): void {
  const item = (label: string, choice: Choice | null) => ({
    label,
    radio: true,
    checked: choice === current,
    run: () => choose(choice),
  });
  openMenu(anchor, [item('Any', null), 'sep', ...choices.map((choice) => item(labelOf(choice), choice))]);
}
