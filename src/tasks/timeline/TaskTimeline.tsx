/*
 * Draws tasks as bars on a grid with one column for each day of a two-week window. The anchor
 * gives the range and the range gives the days, and both go to each group's row, where
 * timelineLanes turns tasks into spans of column indexes with a lane. Header, cells and bars all
 * count columns from the same list of days, so an index means the same day in each of them. Tasks
 * without a date skip the lanes and stand in a last row of plain buttons. After layout the view
 * scrolls sideways to today.
 */
import { useLayoutEffect, useRef } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { viewRange } from '../../shared/dates/calendarRanges';
import { weekdayShortNames } from '../../shared/dates/dayLabels';
import { type DateRange, daysInRange, type IsoDate, isoDateParts, weekdayIndex } from '../../shared/dates/days';
import type { TaskList } from '../../state/tasks/taskLists';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { GroupTwirl } from '../GroupHeading';
import type { TaskGroup } from '../order/dateGroups';
import { taskWhenClass } from '../rows/TaskDateChip';
import { openTaskFromBar } from '../rows/taskPointer';
import { toggleTaskGroupCollapsed } from '../view/viewState';
import { type TimelineBar, timelineLanes } from './timelineLanes';

/** Lanes that a group shows; its name counts the bars beyond them. */
const timelineLaneLimit = 12;

interface TaskTimelineProps {
  readonly groups: readonly TaskGroup[];
  /**
   * Drawn in a row of their own below the groups, and that row is left out when there are none.
   */
  readonly undated: readonly TaskRecord[];
  /** A day of the first week. */
  readonly anchor: IsoDate;
  readonly today: IsoDate;
  readonly view: TaskList;
  /**
   * Ids of the groups that are folded, looked up by each group's id.
   */
  readonly collapsed: ReadonlySet<string>;
}

/** A phone shows four of the days: today, where it is among them all, has to be one. */
function showToday(scroller: HTMLElement | null): void {
  // Finds nothing when today lies outside the window, as no day then has the class, and the scroll
  // position is left alone.
  const day = scroller?.querySelector('.orvu-tl-day.is-today')?.getBoundingClientRect();
  const rail = scroller?.querySelector('.orvu-tl-rail')?.getBoundingClientRect();
  if (!scroller || !day || !rail) return;
  const isRtl = scroller.matches(':dir(rtl)');
  // Leaves one day's width between the rail and today, so the day before stays in sight. With the
  // rail ending at 100 and today starting at 500, 80 wide, it scrolls by 500 - 80 - 100 = 320, and
  // today then starts at 180. From right to left the edges swap and the sum comes out negative for
  // a day beyond the rail, which is the direction scrollLeft runs there.
  scroller.scrollLeft += isRtl ? day.right + day.width - rail.left : day.left - day.width - rail.right;
}

/** Two weeks from a Monday, with a bar from each task's scheduled date to its due date. */
export function TaskTimeline({ groups, undated, anchor, today, view, collapsed }: TaskTimelineProps) {
  const range = viewRange('2weeks', anchor);
  // The first day is the key of the layout effect below. Another anchor in the same fortnight, or
  // a change to a task, yields the same first day and so doesn't undo the user's own scrolling.
  const days = daysInRange(range);
  const scroller = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each fortnight
  useLayoutEffect(() => showToday(scroller.current), [days[0]]);
  return (
    <div ref={scroller} class="orvu-tasks-body orvu-scroll">
      <div class="orvu-tl" style={{ '--orvu-tl-cols': days.length }}>
        <div class="orvu-tl-head">
          <div class="orvu-tl-rail" />
          {days.map((day) => (
            <div key={day} class={classNames('orvu-tl-day', day === today && 'is-today')}>
              {weekdayShortNames[weekdayIndex(day)]}
              <span class={classNames('orvu-tl-num orvu-tnum', day === today && 'is-today')}>
                {isoDateParts(day)[2]}
              </span>
            </div>
          ))}
        </div>
        {groups.map((group) => (
          <GroupRow
            key={group.id || 'all'}
            {...{ group, range, days, today, view }}
            collapsed={collapsed.has(group.id)}
          />
        ))}
        {undated.length > 0 && <UndatedRow tasks={undated} />}
      </div>
    </div>
  );
}

interface GroupRowProps extends Pick<TaskTimelineProps, 'today' | 'view'> {
  readonly group: TaskGroup;
  readonly range: DateRange;
  /**
   * The days of the range in order. The position in this list is the column index, so it has to
   * match the range.
   */
  readonly days: readonly IsoDate[];
  readonly collapsed: boolean;
}

/**
 * One group: a rail with its fold button, name and count, and beside it a cell for each day with
 * the bars laid over the cells in the same grid.
 */
function GroupRow({ group, range, days, today, view, collapsed }: GroupRowProps) {
  // A folded group skips the lane work. It then has no bars and no "+n more", and keeps a single
  // empty lane, while its badge still counts all rows.
  const bars = collapsed ? [] : timelineLanes(group.rows, range, days.length - 1);
  // Lanes count from 0, so a limit of 12 draws lanes 0 to 11.
  const drawn = bars.filter(({ lane }) => lane < timelineLaneLimit);
  // Counts bars within the window that found no drawn lane, not tasks dated outside it. Fifteen
  // tasks on one day take fifteen lanes, so 12 are drawn and the name says "+3 more".
  const more = bars.length - drawn.length;
  return (
    <div class="orvu-tl-row">
      <div class="orvu-tl-rail">
        <GroupTwirl collapsed={collapsed} onToggle={() => toggleTaskGroupCollapsed(view, group.id)} />
        <span class="orvu-tl-name">
          {group.label || 'All'}
          {more > 0 && ` +${more} more`}
        </span>
        <span class="orvu-badge mod-count orvu-tnum">{group.rows.length}</span>
      </div>
      <div class="orvu-tl-lanes" style={{ '--orvu-tl-lanes': Math.max(0, ...drawn.map(({ lane }) => lane)) + 1 }}>
        {days.map((day, index) => (
          <div
            key={day}
            class={classNames('orvu-tl-cell', day === today && 'is-now', weekdayIndex(day) > 4 && 'is-weekend')}
            style={{ gridColumn: String(index + 1) }}
          />
        ))}
        {drawn.map((bar) => (
          <DatedBar key={bar.task.path} bar={bar} today={today} />
        ))}
      </div>
    </div>
  );
}

/**
 * Turns day indexes into grid lines, which count from 1 and whose end line is excluded. A span
 * from 5 to 13, both included, becomes "6 / 15", and lane 0 becomes row 1.
 */
function DatedBar({ bar: { task, start, end, lane }, today }: { readonly bar: TimelineBar; readonly today: IsoDate }) {
  // The tooltip shows these dates as they are stored, even where the bar was cut at the edge of
  // the window. With just one of them set, that one stands on both sides of the arrow.
  const { path, title, scheduled, due } = task;
  return (
    <button
      type="button"
      class={classNames('orvu-tl-bar', task.done && 'is-done')}
      data-when={taskWhenClass(task, today)}
      data-orvu-task={path}
      title={`${title} · ${scheduled ?? due ?? ''} → ${due ?? scheduled ?? ''}`}
      style={{ gridColumn: `${start + 1} / ${end + 2}`, gridRow: String(lane + 1) }}
      onClick={(click) => openTaskFromBar(path, click)}
    >
      {title}
    </button>
  );
}

/**
 * These buttons flow without a grid position, as there is no day to place them by. The empty twirl
 * span stands where a group has its fold button, since this row can't be folded.
 */
function UndatedRow({ tasks }: { readonly tasks: readonly TaskRecord[] }) {
  return (
    <div class="orvu-tl-row">
      <div class="orvu-tl-rail">
        <span class="orvu-task-twirl" />
        <span class="orvu-tl-name">No date</span>
        <span class="orvu-badge mod-count orvu-tnum">{tasks.length}</span>
      </div>
      <div class="orvu-tl-undated">
        {tasks.map(({ path, title, done }) => (
          <button
            key={path}
            type="button"
            class={classNames('orvu-tl-bar', done && 'is-done')}
            data-when="none"
            data-orvu-task={path}
            onClick={(click) => openTaskFromBar(path, click)}
          >
            {title}
          </button>
        ))}
      </div>
    </div>
  );
}
