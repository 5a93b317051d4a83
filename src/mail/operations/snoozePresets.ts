/*
 * Computes the snooze times on offer from one given moment, as whole hours in local time.
 */
import { hourMs } from '../../shared/dates/clockTexts';
import { hourAfterDays } from '../mailDates';

const saturday = 6;
const monday = 1;

/** 08:00, so many days after the day of `now`. */
export function morningAfter(now: number, days: number): number {
  return hourAfterDays(now, days, 8);
}

function nextMorningOf(weekday: number, now: number): number {
  // Always a later day: on a Wednesday, Saturday is (6 - 3 + 7) % 7 = 3 days off, while on a
  // Saturday the 0 becomes 7.
  return morningAfter(now, (weekday - new Date(now).getDay() + 7) % 7 || 7);
}

function fullHourFrom(time: number): number {
  const date = new Date(time);
  const pastHour = (date.getMinutes() * 60 + date.getSeconds()) * 1000 + date.getMilliseconds();
  // Rounds up: 14:20 becomes 15:00, and exactly 14:00 stays.
  return pastHour === 0 ? time : time - pastHour + hourMs;
}

export function snoozePresets(now: number): readonly { readonly label: string; readonly until: number }[] {
  return [
    { label: 'Later today', until: fullHourFrom(now + 3 * hourMs) },
    { label: 'Tomorrow', until: morningAfter(now, 1) },
    { label: 'This weekend', until: nextMorningOf(saturday, now) },
    { label: 'Next week', until: nextMorningOf(monday, now) },
  ];
}
