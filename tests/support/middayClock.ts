/**
 * Import it first where tests speak of today: the clock runs on from noon of a fixed day, so that no midnight falls into
 * a test. Vitest's own clock would stand still, and end with the first `vi.useRealTimers()`.
 */
const realNow = Date.now;
const shift = new Date(2026, 5, 10, 12).getTime() - realNow();
const now = () => realNow() + shift;

globalThis.Date = new Proxy(Date, {
  construct: (target, args, newTarget) => Reflect.construct(target, args.length > 0 ? args : [now()], newTarget),
});
Date.now = now;
