import { batch, computed, type ReadonlySignal, signal } from '@preact/signals';
import { type CalendarViewKind, calendarViews } from '../shared/dates/calendarRanges';
import { minuteOfDay } from '../shared/dates/clockTexts';
import { type IsoDate, todayIso } from '../shared/dates/days';
import { isPlainObject, isText } from '../shared/recordRules';
import { activeLeaf, type Leaf } from '../state/leaves';
import { type LinkClickIntent, showInActiveLeaf } from '../state/navigate';
import { today } from '../state/today';
import { onUserStateReload, patchUserState, userState } from '../state/userState';
import { normaliseUserState, type UserState } from '../state/userStateFormat';
import { patchWorkspaceState, workspaceState } from '../state/workspaceState';
import { latestStartMin } from './calendarItem';

/** Which kinds of items the calendar shows. */
export type CalendarSources = UserState['calendar']['sources'];

/** What the sources of a calendar are called, in the order in which they are listed. */
export const calendarSourceLabels: Readonly<Record<keyof CalendarSources, string>> = {
  events: 'Events',
  tasks: 'Tasks',
  daily: 'Daily notes',
  notes: 'Dated notes',
  mentions: 'Mentions in text',
  system: 'System calendars',
};

const view = signal<CalendarViewKind>('month');
const sources = signal(normaliseUserState(null).calendar.sources);
const hidden = signal<readonly string[]>([]);
/** Null for today, whichever day that is by now. */
const pickedDay = signal<IsoDate | null>(null);

export const currentCalendarView: ReadonlySignal<CalendarViewKind> = view;
export const calendarSources: ReadonlySignal<CalendarSources> = sources;
/** Names of calendars whose events aren't shown. */
export const hiddenCalendars: ReadonlySignal<readonly string[]> = hidden;
/** Whether something is switched off that is shown at first: whoever forgot that would miss it. */
export const hidesItems: ReadonlySignal<boolean> = computed(() => {
  const { mentions: _, ...usual } = sources.value;
  return hidden.value.length > 0 || Object.values(usual).includes(false);
});
/** The day that the calendar shows its period around. Not stored. */
export const calendarAnchor: ReadonlySignal<IsoDate> = computed(() => pickedDay.value ?? today.value);
/** A new event that waits for the calendar's pane, which takes it away. */
export const pendingNewEvent = signal<{ readonly day: IsoDate; readonly startMin: number } | null>(null);

const viewNamed = (name: string | null | undefined) => calendarViews.find((id) => id === name);

/** The view is this device's; sources and hidden calendars follow the user. */
function saveCalendarState(): void {
  patchWorkspaceState({ calendar: { view: view.peek() } });
  patchUserState({ calendar: { sources: { ...sources.peek() }, hidden: [...hidden.peek()] } });
}

/** What is no view's id is ignored. */
export function setCalendarView(name: string): void {
  const next = viewNamed(name);
  if (!next || next === view.peek()) return;
  view.value = next;
  saveCalendarState();
}

export function patchCalendarSources(patch: Partial<CalendarSources>): void {
  sources.value = { ...sources.peek(), ...patch };
  saveCalendarState();
}

export function setHiddenCalendars(names: readonly string[]): void {
  hidden.value = [...new Set(names)];
  saveCalendarState();
}

export function setCalendarAnchor(day: IsoDate): void {
  pickedDay.value = day === today.peek() ? null : day;
}

/** The view that a leaf shows: the one it names, else the last one. */
export function paneView({ target }: Pick<Leaf, 'target'>): CalendarViewKind {
  return viewNamed(target) ?? view.value;
}

/** How the open calendar is to be found again. */
export function calendarPlace(leaf: Leaf) {
  return { calendar: paneView(leaf) };
}

/** The view of such a place; null when there is none. */
export function calendarViewIn(state: unknown): CalendarViewKind | null {
  const name = isPlainObject(state) ? state.calendar : null;
  return (isText(name) && viewNamed(name)) || null;
}

/** Shows the calendar: in place when it is open, else by asking the host. Without a view, an open one keeps its own. */
export function openCalendar(kind?: CalendarViewKind, day?: IsoDate, _options?: LinkClickIntent): void {
  if (kind) setCalendarView(kind);
  if (day) setCalendarAnchor(day);
  const leaf = activeLeaf.peek();
  showInActiveLeaf('calendar', !kind && leaf?.kind === 'calendar' ? paneView(leaf) : view.peek(), 'Calendar');
}

/** The next half hour, in minutes after midnight, but no later than an hour before the day ends. */
export function nextHalfHour(now = new Date()): number {
  return Math.min(latestStartMin, (Math.floor(minuteOfDay(now) / 30) + 1) * 30);
}

/** Shows the form for an event that begins at the next half hour: today, or on the day that alone is shown. */
export function newEventAtNextHalfHour(): void {
  const now = new Date();
  const leaf = activeLeaf.peek();
  const day = leaf?.kind === 'calendar' && paneView(leaf) === 'day' ? calendarAnchor.peek() : todayIso(now);
  batch(() => {
    openCalendar(undefined, day);
    pendingNewEvent.value = { day, startMin: nextHalfHour(now) };
  });
}

function takeUserState({ calendar }: UserState): void {
  batch(() => {
    sources.value = calendar.sources;
    hidden.value = calendar.hidden;
  });
}

/** Called once by the start-up list. */
export function startCalendarState(): void {
  view.value = workspaceState().calendar.view;
  takeUserState(userState());
  onUserStateReload(takeUserState);
}
