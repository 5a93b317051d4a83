/*
 * Draws a row of three buttons over a daily note: the day before, today and the day after. The
 * path is turned into a day first and the rest follows from that day, so a path without one draws
 * nothing. No parent needs to name the strip: it is registered as a part for the slot above the
 * title, and appears where that slot is rendered.
 */
import { shortDayLabel } from '../../shared/dates/dayLabels';
import { addDays, type IsoDate } from '../../shared/dates/days';
import { Icon } from '../../shared/icons/Icon';
import { adjacentDailyNote, dailyDateOf, openDailyNote } from '../../state/dailyNotes';
import { linkClickIntent } from '../../state/navigate';
import { today } from '../../state/today';
import { registerNotePart } from '../notePane/noteParts';

const buttonClass = 'orvu-btn mod-sm mod-ghost';

function Step({ from, direction }: { readonly from: IsoDate; readonly direction: -1 | 1 }) {
  // Without a neighbour the label falls back to the adjacent calendar day and the null path
  // disables the button: from 10 May with direction -1 it shows 9 May but can't be clicked.
  const [day, path] = adjacentDailyNote(from, direction) ?? [addDays(from, direction), null];
  return (
    <button
      type="button"
      class={buttonClass}
      disabled={path === null}
      title={path ?? (direction < 0 ? 'No earlier daily note' : 'No later daily note')}
      onClick={(event) => openDailyNote(day, linkClickIntent(event))}
    >
      {direction < 0 && <Icon name="chevron-left" size={14} />}
      <span>{shortDayLabel(day)}</span>
      {direction > 0 && <Icon name="chevron-right" size={14} />}
    </button>
  );
}

/** Leads from a daily note to its neighbours and to today's. Nothing for any other note. */
export function DailyStrip({ path }: { readonly path: string }) {
  const day = dailyDateOf(path);
  if (day === null) return null;
  // Reading `value` subscribes the strip, so it is drawn again when the day changes. The click
  // handler peeks instead, as it needs the day only at the moment of the click.
  const isToday = day === today.value;
  return (
    <nav class="orvu-daily-strip" aria-label="Daily notes">
      <Step from={day} direction={-1} />
      <button
        type="button"
        class={buttonClass}
        disabled={isToday}
        aria-current={isToday ? 'date' : undefined}
        onClick={(event) => openDailyNote(today.peek(), linkClickIntent(event))}
      >
        <span>Today</span>
      </button>
      <Step from={day} direction={1} />
    </nav>
  );
}

/** Called once by the start-up list. */
export function startDailyStrip(): void {
  registerNotePart({ slot: 'aboveTitle', Part: DailyStrip });
}
