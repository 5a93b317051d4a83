import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { CalendarRangeBar } from '../shared/controls/CalendarRangeBar';
import { type CalendarViewKind, calendarViews, viewRange } from '../shared/dates/calendarRanges';
import { addDays, type DateRange, type IsoDate } from '../shared/dates/days';
import { Icon } from '../shared/icons/Icon';
import { useInnerBack } from '../shared/innerBack';
import { openMenu } from '../shared/menu/menuState';
import { openDailyNote } from '../state/dailyNotes';
import { setLeafTarget } from '../state/leaves';
import { preferences } from '../state/settings/preferences';
import { today } from '../state/today';
import { runCalendarKey } from './calendarKeys';
import {
  calendarAnchor,
  calendarSources,
  hidesItems,
  paneView,
  setCalendarAnchor,
  setCalendarView,
} from './calendarState';
import { CalendarBody } from './grid/CalendarBody';
import { calendarItemsSource } from './itemSources';
import { SyncChip } from './SyncChip';
import { sourcesMenuEntries } from './sourcesMenu';
import { awaitsSystemEvents } from './systemEvents';
import { useEventDraft } from './useEventDraft';

const longestWaitMs = 150;

/** Whether the phone's events are still to come as the calendar opens. Drawn without them, it would jump a moment later. */
function useFirstWait(days: DateRange): boolean {
  const [isOver, setOver] = useState(false);
  const waits = !isOver && calendarSources.value.system && awaitsSystemEvents(days);
  useLayoutEffect(() => {
    const timer = setTimeout(() => setOver(true), waits ? longestWaitMs : 0);
    return () => clearTimeout(timer);
  }, [waits]);
  return waits;
}

/** The calendar's screen; `target` is the id of its view. */
export function CalendarPane({ leafId, target }: { readonly leafId: string; readonly target: string }) {
  const pane = useRef<HTMLDivElement>(null);
  const [draft, setDraft] = useEventDraft(pane, leafId);
  const { weekStart, calendarHourStart } = preferences.value;
  const view = paneView({ target });
  // The host may name a day that its month doesn't have: that counts on into the next.
  const anchor = addDays(calendarAnchor.value, 0);
  const waits = useFirstWait(viewRange(view, anchor, weekStart));
  const period = { anchor, today: today.value, weekStart, onAnchor: setCalendarAnchor };

  // "Today" on a page that shows it already scrolls back to it.
  const [returns, setReturns] = useState(0);
  function showDay(day: IsoDate): void {
    if (day === anchor) setReturns(returns + 1);
    setCalendarAnchor(day);
  }

  // From where days and months have led here. "Back" returns there.
  const [viewsBefore, setViewsBefore] = useState<readonly CalendarViewKind[]>([]);
  function show(next: CalendarViewKind, before: readonly CalendarViewKind[]): void {
    setViewsBefore(before);
    setCalendarView(next);
    setLeafTarget(leafId, next);
  }
  const setView = (next: CalendarViewKind) => show(next, []);
  const last = viewsBefore.at(-1);
  useInnerBack(last && (() => show(last, viewsBefore.slice(0, -1))));

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: shortcuts for what the buttons in it do
    <div
      ref={pane}
      class={waits ? 'orvu-cal-pane is-waiting' : 'orvu-cal-pane'}
      tabIndex={-1}
      onKeyDown={(event) => runCalendarKey(event, { view, anchor, setView })}
    >
      <div class="orvu-cal-pane-head">
        <CalendarRangeBar {...period} onAnchor={showDay} range={view} views={calendarViews} onRange={setView} />
        <span class="orvu-spacer" />
        <button
          type="button"
          class="orvu-btn mod-sm mod-ghost"
          aria-label="Sources"
          aria-haspopup="menu"
          aria-pressed={hidesItems.value}
          onClick={({ currentTarget }) => openMenu(currentTarget, sourcesMenuEntries, { align: 'end' })}
        >
          <Icon name="funnel" size={14} />
          <span>Sources</span>
        </button>
        <SyncChip />
      </div>
      <CalendarBody
        key={returns}
        {...period}
        view={view}
        items={calendarItemsSource}
        editable
        hourStart={calendarHourStart}
        onView={(next) => show(next, [...viewsBefore, view])}
        onOpenDay={(day, newTab) => openDailyNote(day, newTab ? { newTab } : {})}
        draft={draft}
        onDraft={setDraft}
      />
    </div>
  );
}
