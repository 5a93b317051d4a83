import type { TaskVocabulary } from '../../bridge/records/schema';
import { weekdayNamesSundayFirst } from '../../shared/dates/dayLabels';
import { addDays, type IsoDate, isoDatePattern, todayIso, weekdayOffset } from '../../shared/dates/days';
import { emptyTaskVocabulary } from '../../state/tasks/taskVocabulary';

/** What a line such as "Call the garage fri !high @phone" says. */
export interface QuickAddResult {
  /** The words that mean nothing else; may be empty. */
  readonly title: string;
  readonly due: IsoDate | null;
  readonly scheduled: IsoDate | null;
  readonly priority: string | null;
  readonly contexts: readonly string[];
  readonly group: string | null;
  readonly flagged: boolean;
}

const weekdayWords = weekdayNamesSundayFirst.map((name) => name.toLowerCase());

/** The day that a word in lower case names. A weekday is the next one, never today. */
function parseQuickDate(word: string, today: IsoDate): IsoDate | null {
  if (word === 'today') return today;
  if (word === 'tomorrow') return addDays(today, 1);
  if (isoDatePattern.test(word)) return word;
  const weekday = weekdayWords.findIndex((name) => word === name || word === name.slice(0, 3));
  return weekday < 0 ? null : addDays(today, (weekday - weekdayOffset(today, 'sunday') + 7) % 7 || 7);
}

/** By its name, or by a digit: 1 is the highest. */
function priorityNamed(word: string, { priority }: TaskVocabulary): string | undefined {
  const numbered = /^[1-9]$/.test(word) ? priority.at(-Number(word)) : undefined;
  return numbered ?? priority.find((name) => name.toLowerCase() === word);
}

/** What a word sets; null for a word of the title. */
function meaningOf(word: string, today: IsoDate, vocabulary: TaskVocabulary): Partial<QuickAddResult> | null {
  const lower = word.toLowerCase();
  if (word === '*') return { flagged: true };
  if (/^@./.test(word)) return { contexts: [word.slice(1)] };
  // Neither "+1" nor "+30 min" names a group, nor the number of a phone. But a year may.
  if (/^\+(?!\d{1,2}(?!\d)\P{L}*$|\d+\s|\d\P{L}{5,}$)./u.test(word)) return { group: word.slice(1) };
  if (/^!./.test(word)) {
    const priority = priorityNamed(lower.slice(1), vocabulary);
    return priority === undefined ? null : { priority };
  }
  const isScheduled = word.startsWith('s:');
  const day = parseQuickDate(isScheduled ? lower.slice(2) : lower, today);
  if (day === null) return null;
  return isScheduled ? { scheduled: day } : { due: day };
}

/**
 * Days behind "every" say how often, not when: "every Monday and Friday" is one word of the title. So is the number of a phone,
 * as in "+49 170 1234567".
 */
const wordPattern =
  /every(?:\s+(?:other|first|second|third|fourth|last|\d(?:st|nd|rd|th)|and|(?:sun|mon|tue|wed|thu|fri|sat)(?:\w*day)?),?)+(?!\S)|\+\d+(?:\s\(?\d+\)?)+(?!\S)|\S+/gi;

/** Reads `*`, `@context`, `+group`, `!priority`, `s:day` and a day. Of two that set the same, the later counts. */
export function parseQuickAddTask(
  line: string,
  today: IsoDate = todayIso(),
  vocabulary: TaskVocabulary = emptyTaskVocabulary,
): QuickAddResult {
  const words = (line.match(wordPattern) ?? []).map((word) => ({ word, meaning: meaningOf(word, today, vocabulary) }));
  const fields = { due: null, scheduled: null, priority: null, group: null, flagged: false };
  for (const { meaning } of words) Object.assign(fields, meaning);
  // A day amid the words that a later one replaces is one of them: "Move Monday meeting to Tuesday".
  const titleWords = words.filter(
    ({ meaning }, at) =>
      meaning === null || ((meaning.due ?? fields.due) !== fields.due && words[at + 1]?.meaning === null),
  );
  return {
    ...fields,
    title: titleWords.map(({ word }) => word).join(' '),
    contexts: [...new Set(words.flatMap(({ meaning }) => meaning?.contexts ?? []))],
  };
}

/** What was understood of a line, shown while it is typed. */
export function taskChips(result: QuickAddResult, today: IsoDate): string[] {
  const { priority, flagged, contexts, group, due, scheduled } = result;
  const dayWord = (day: IsoDate) => (day === today ? 'today' : day === addDays(today, 1) ? 'tomorrow' : day);
  return [
    priority,
    flagged ? 'flagged' : null,
    ...contexts.map((context) => `@${context}`),
    group && `+${group}`,
    due && `due ${dayWord(due)}`,
    scheduled && `scheduled ${dayWord(scheduled)}`,
  ].filter((chip) => chip !== null);
}
