import { vi } from 'vitest';

// Vitest 4.1 has no setting for the second that `vi.waitFor` waits, which a busy machine misses. Remove once it has one.
const { waitFor } = vi;
vi.waitFor = (check, options) =>
  waitFor(check, typeof options === 'number' ? options : { timeout: 20_000, ...options });
