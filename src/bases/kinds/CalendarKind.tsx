/*
 * Draws a view as month grids, with a chip linking to each row on its day. Within each display
 * group the dated rows are put into month buckets, and the rest gather under a heading at the end.
 * `CalendarKind` keeps the state of which places are shown in full and hands each `Month` a
 * function that draws chips, so the months hold no state of their own.
 */
import type { ComponentChildren } from 'preact';
import { weekdayShortNames } from '../../shared/dates/dayLabels';
import { daysInMonth, formatIsoDate, monthLeadDays, todayIso } from '../../shared/dates/days';
import { chipHue } from '../../shared/text/textHues';
import { rowTitle } from '../cells/cellText';
import { RowLink } from '../cells/RowLink';
import type { LayoutProps } from '../layoutProps';
import { displayGroups, groupId } from './displayGroups';
import { GroupHeading } from './GroupHeading';
import { calendarDay, type MonthBucket, monthBuckets } from './monthBuckets';
import { ShowAllButton, useShowAllCaps } from './showAll';

type DrawChips = (key: string, rows: readonly number[]) => ComponentChildren;

/** A view as the months that its rows lie in, and then the rows without a day. */
export function CalendarKind({ view }: Pick<LayoutProps, 'view'>) {
  const { capOf, showAll } = useShowAllCaps();
  // Takes an index into `view.rows`, not a row; an index without a row draws nothing.
  const chip = (index: number) => {
    const row = view.rows[index];
    if (!row) return null;
    const title = rowTitle(row);
    return (
      <RowLink key={row.path} path={row.path} class="orvu-chip mod-value" hue={chipHue(title)}>
        <span class="orvu-chip-label">{title}</span>
      </RowLink>
    );
  };
  return (
    <div class="orvu-base-groups">
      {displayGroups(view).map((group, index) => {
        const chips: DrawChips = (place, rows) => {
          // One store of caps serves the whole calendar, so the key joins group and place. Without
          // the group, opening a day in one group would open the same day in the others.
          const key = `${groupId(group, index)}\0${place}`;
          return (
            <>
              {rows.slice(0, capOf(key)).map(chip)}
              {rows.length > capOf(key) && <ShowAllButton total={rows.length} onClick={() => showAll(key)} />}
            </>
          );
        };
        // Rows whose date gives no calendar day would appear in no month, so they are listed here.
        // The heading tells whether the view lacks a date property or just these rows lack a date.
        const undated = group.rows.filter((row) => !calendarDay(view.dates[row]));
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: two groups may read the same
          <section key={index}>
            <GroupHeading label={group.label} count={group.count} />
            {monthBuckets(view.dates, group.rows).map((bucket) => (
              <Month key={`${bucket.year}-${bucket.month}`} {...bucket} chips={chips} />
            ))}
            {undated.length > 0 && (
              <section class="orvu-base-month">
                <h4>
                  {view.date === null ? 'No date property' : 'No date'}{' '}
                  <span class="orvu-badge mod-count">{undated.length}</span>
                </h4>
                <div class="orvu-base-undated">{chips('undated', undated)}</div>
              </section>
            )}
          </section>
        );
      })}
    </div>
  );
}

function Month({ year, month, days, chips }: MonthBucket & { readonly chips: DrawChips }) {
  const lead = monthLeadDays(year, month);
  const length = daysInMonth(formatIsoDate(year, month, 1));
  // Read at each render, so the mark moves on after midnight once the month is drawn again.
  const today = todayIso();
  const cell = (_: unknown, index: number) => {
    // With a lead of 3, index 3 is day 1, and indexes 0 to 2 fall below 1 and stay blank.
    const day = index - lead + 1;
    if (day < 1 || day > length) return <div key={index} class="orvu-base-day is-blank" />;
    const rows = days.get(day);
    const isToday = formatIsoDate(year, month, day) === today;
    return (
      <div
        key={index}
        class={rows ? 'orvu-base-day has-rows' : 'orvu-base-day'}
        aria-current={isToday ? 'date' : undefined}
      >
        <span class="orvu-base-day-number">{day}</span>
        {rows && chips(`${year}-${month}-${day}`, rows)}
      </div>
    );
  };
  // `Date` counts months from 0 and `month` from 1. The cells are rounded up to whole weeks: a
  // lead of 3 and 31 days make 34, so 35 cells are drawn and the last is blank.
  return (
    <section class="orvu-base-month">
      <h4>{new Date(year, month - 1).toLocaleDateString(undefined, { month: 'long', year: 'numeric' })}</h4>
      <div class="orvu-base-days">
        {weekdayShortNames.map((name) => (
          <span key={name} class="orvu-base-weekday">
            {name}
          </span>
        ))}
        {Array.from({ length: Math.ceil((lead + length) / 7) * 7 }, cell)}
      </div>
    </section>
  );
}
