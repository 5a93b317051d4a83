import type { TaskVocabulary } from '../../../src/bridge/records/schema';
import type { StatusChangeResult, TaskActivityEntry } from '../../../src/bridge/records/tasks';
import type { NoteMeta } from '../../../src/bridge/records/vault';
import { type IsoDate, isRealDay } from '../../../src/shared/dates/days';
import { isText } from '../properties/propertyValues';
import { meantDay, type Repeat, repeats, stepsPast } from './recurrence';

type Frontmatter = NoteMeta['frontmatter'];
type Dates = Partial<Record<(typeof dateKeys)[number], string>>;

const dateKeys = ['due', 'scheduled'] as const;

function textOf(frontmatter: Frontmatter, key: string): string {
  const value = frontmatter[key];
  return value && isText(value) ? value.v.trim() : '';
}

/** The dates of the next occurrence, each with its time of day. What is no day keeps its text. */
function nextDates(frontmatter: Frontmatter, repeat: Repeat, today: IsoDate, log: readonly TaskActivityEntry[]): Dates {
  const written = dateKeys.map((key) => {
    const text = textOf(frontmatter, key);
    return { key, day: text.slice(0, 10), time: text.slice(10) };
  });
  const dated = written.filter(({ day }) => isRealDay(day));
  const [first] = dated;
  if (!first) {
    const empty = written.find(({ day }) => day === '');
    return empty ? { [empty.key]: repeat(today, 1) } : {};
  }
  const steps = stepsPast(repeat, first.day, today);
  return Object.fromEntries(
    dated.map(({ key, day, time }) => [key, repeat(day, steps, meantDay(day, key, log)) + time]),
  );
}

/** What to write when a task is given a status, and what to answer. A repeating task moves on instead of being done. */
export function changeStatus(
  frontmatter: Frontmatter,
  status: string,
  today: IsoDate,
  vocabulary: TaskVocabulary,
  readLog: () => readonly TaskActivityEntry[],
): { readonly properties: Readonly<Record<string, string | null>>; readonly result: StatusChangeResult } {
  const recurrence = textOf(frontmatter, 'recurrence');
  const repeat = repeats.get(recurrence.toLowerCase());
  const initial = vocabulary.initial ?? vocabulary.status[0];
  if (repeat && initial !== undefined && status === vocabulary.completed[0]) {
    const dates = nextDates(frontmatter, repeat, today, readLog());
    const rolled = {
      recurrence,
      due: dates.due?.slice(0, 10) ?? null,
      scheduled: dates.scheduled?.slice(0, 10) ?? null,
    };
    return {
      properties: { status: initial, completedDate: null, ...dates },
      result: { status: initial, done: false, rolled },
    };
  }
  const done = vocabulary.completed.includes(status);
  // Picked again, or its card put back into its column: the task was finished when it was.
  const keepsDay = done && textOf(frontmatter, 'status') === status && textOf(frontmatter, 'completedDate') !== '';
  return { properties: keepsDay ? {} : { status, completedDate: done ? today : null }, result: { status, done } };
}
