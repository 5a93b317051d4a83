import { type ReadonlySignal, signal } from '@preact/signals';
import { type IsoDate, todayIso } from '../shared/dates/days';

const day = signal(todayIso());

/** The day on the device's calendar. Whatever draws by it is drawn again when the next one begins. */
export const today: ReadonlySignal<IsoDate> = day;

let midnight: ReturnType<typeof setTimeout> | undefined;

function followClock(): void {
  const now = new Date();
  day.value = todayIso(now);
  clearTimeout(midnight);
  const nextDay = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1);
  midnight = setTimeout(followClock, nextDay.getTime() - now.getTime());
}

/** Timers stand still while the phone sleeps, and it may wake in another time zone: coming back looks at the clock too. */
export function startToday(): void {
  followClock();
  addEventListener('focus', followClock);
  document.addEventListener('visibilitychange', followClock);
}
