interface Timers {
  set(callback: () => void, ms: number): number;
  clear(handle: number): void;
}

export interface PublishScheduler {
  /** Runs the job once the delay has passed without another call. */
  schedule(): void;
  /** Runs it at once, or once more after the run that is under way. Never fails. */
  now(): Promise<void>;
}

const pageTimers: Timers = {
  set: (callback, ms) => window.setTimeout(callback, ms),
  clear: (handle) => clearTimeout(handle),
};

/** Debounces a job of which at most one run is under way, and at most one waits. */
export function publishScheduler(delayMs: number, job: () => Promise<void>, timers = pageTimers): PublishScheduler {
  let timer: number | null = null;
  let running: Promise<void> | null = null;
  let queued: Promise<void> | null = null;

  function cancelTimer(): void {
    if (timer !== null) timers.clear(timer);
    timer = null;
  }

  function run(): Promise<void> {
    const end = () => {
      running = null;
    };
    queued = null;
    running = job().then(end, end);
    return running;
  }

  function now(): Promise<void> {
    cancelTimer();
    if (running) queued ??= running.then(run);
    return queued ?? run();
  }

  return {
    now,
    schedule() {
      cancelTimer();
      timer = timers.set(() => void now(), delayMs);
    },
  };
}
