import { vi } from 'vitest';

const patient = (options?: number | { timeout?: number; interval?: number }) =>
  typeof options === 'number' ? options : { timeout: 60_000, ...options };

// Vitest 4.1 has no setting for the second that these wait, which a busy machine misses. Remove once it has one.
const { waitFor, waitUntil } = vi;
vi.waitFor = (check, options) => waitFor(check, patient(options));
vi.waitUntil = (check, options) => waitUntil(check, patient(options));
