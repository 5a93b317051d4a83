const timer = setTimeout;

/** Runs work in a task of its own. On real time even where a test gives the page a clock of its own: the host isn't the page. */
export function schedule(ms: number, work: () => void): void {
  timer(work, ms);
}
