const timer = setTimeout;

/** Runs work in a task of its own. On real time even where a test gives the page a clock of its own: the host isn't the page. */
export function schedule(ms: number, work: () => void): void {
  timer(work, ms);
}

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
