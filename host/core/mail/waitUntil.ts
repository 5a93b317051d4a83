import { schedule } from '../schedule';

/** A timer that is set for longer fires at once. */
const longestWait = 2 ** 31 - 1;

function wait(ms: number, work: () => void): void {
  if (ms > longestWait) schedule(longestWait, () => wait(ms - longestWait, work));
  else schedule(Math.max(0, ms), work);
}

/** Runs work at a time, however far ahead. */
export function waitUntil(time: number, work: () => void): void {
  wait(time - Date.now(), work);
}
