/**
 * Import it before `pageHost`: page and host then share one clock that stands still until the test moves it, with
 * `vi.advanceTimersByTime`. Watch events come 50 ms after a change.
 */
import { vi } from 'vitest';

// Frames and the pauses between them stay the browser's own.
vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
