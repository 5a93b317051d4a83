/*
 * Turns an entry of a task's activity log into an icon and a line of text. `activityLine` looks up
 * a formatter by the key of the changed field, and each formatter builds its line from the old and
 * new values. Those values are of unknown type, so they are narrowed to texts before they are
 * shown.
 */
import type { ComponentChildren } from 'preact';
import type { TaskActivityEntry } from '../../bridge/records/tasks';
import { relativeDayLabel } from '../../shared/dates/dayLabels';
import type { IsoDate } from '../../shared/dates/days';
import { Icon } from '../../shared/icons/Icon';
import { isText } from '../../shared/recordRules';
import { cleanLinkText } from '../../shared/text/linkText';
import { humanize, statusGlyph } from '../../state/tasks/taskGlyphs';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { StatusMark } from '../marks/Marks';
import { HuedChips } from '../rows/TaskMeta';

interface ActivityLine {
  readonly icon: ComponentChildren;
  readonly text: ComponentChildren;
}

type LineOf = (entry: TaskActivityEntry, today: IsoDate) => ActivityLine;

/**
 * Makes a line with a named icon. The status line builds its own object instead, since its icon is
 * a status mark.
 */
const line = (icon: string, text: ComponentChildren): ActivityLine => ({ icon: <Icon name={icon} size={14} />, text });
/**
 * An empty text counts as no value, just like null or a value of another type, so `valueLine`
 * reports it as removed.
 */
const textOf = (value: unknown) => (isText(value) && value !== '' ? value : null);
/**
 * Takes a single text or a list: 'a' gives ['a'], ['a', 3] gives ['a'], and null gives an empty
 * list.
 */
const textsOf = (value: unknown) => [value].flat().filter(isText);
/**
 * Keeps the first ten characters, the day of an ISO date: '2024-05-01T09:30' is labelled as
 * '2024-05-01'.
 */
const dayText = (value: string, today: IsoDate) => relativeDayLabel(value.slice(0, 10), today);

/**
 * Makes the formatter for a field with one value. It looks at the new value only, so the line
 * doesn't tell what was there before.
 */
function valueLine(icon: string, name: string, format: (value: string, today: IsoDate) => string): LineOf {
  return ({ to }, today) => {
    const value = textOf(to);
    return line(icon, value === null ? `${name} removed` : `${name} set to ${format(value, today)}`);
  };
}

/** A status with its mark. */
function ActivityStatusChip({ value }: { readonly value: string | null }) {
  return (
    <span class="orvu-activity-status">
      {value !== null && <StatusMark glyph={statusGlyph(value, taskVocabularyCached())} size={12} />}
      {value === null ? 'No status' : humanize(value)}
    </span>
  );
}

const statusLine: LineOf = ({ from, to }) => ({
  icon: <StatusMark glyph={statusGlyph(textOf(to), taskVocabularyCached())} />,
  text: (
    <>
      Status changed from <ActivityStatusChip value={textOf(from)} /> to <ActivityStatusChip value={textOf(to)} />
    </>
  ),
});

/**
 * Also the fallback for keys without a formatter, so the values may be a single text or a list.
 * From ['a', 'b'] to ['b', 'c'] it shows c as added and a as removed; b is in both and is left
 * out.
 */
const labelsLine: LineOf = ({ key, from, to }) => {
  // Compares the raw values and cleans link text only for display, so two projects that look alike
  // once cleaned still count as different.
  const chips = (modifier: string, values: readonly string[], without: readonly string[]) =>
    values
      .filter((value) => !without.includes(value))
      .map((value) => (
        <span key={value} class={`orvu-activity-diff ${modifier}`}>
          <HuedChips labels={[key === 'projects' ? cleanLinkText(value) : value]} />
        </span>
      ));
  const [before, after] = [textsOf(from), textsOf(to)];
  return line('tags', ['Labels changed', chips('mod-added', after, before), chips('mod-removed', before, after)]);
};

/**
 * The key type includes undefined because an entry may come without a key; such an entry finds
 * nothing here and falls through to `labelsLine`.
 */
const linesByKey = new Map<string | undefined, LineOf>([
  ['status', statusLine],
  ['priority', valueLine('arrow-down-up', 'Priority', humanize)],
  ['due', valueLine('calendar', 'Due date', dayText)],
  ['scheduled', valueLine('calendar-days', 'Scheduled date', dayText)],
  ['recurrence', valueLine('refresh-cw', 'Repeat', humanize)],
  ['flagged', ({ to }) => line('flag', to === true ? 'Flagged' : 'Unflagged')],
  ['archived', ({ to }) => line('archive', to === true ? 'Archived' : 'Unarchived')],
]);

/** An entry of the log that is no comment, in words. */
export function activityLine(entry: TaskActivityEntry, today: IsoDate): ActivityLine {
  // Has to come before the lookup, which goes by key alone and would word a creation as a change
  // of labels.
  if (entry.kind === 'created') return line('plus', 'Task created');
  return (linesByKey.get(entry.key) ?? labelsLine)(entry, today);
}
