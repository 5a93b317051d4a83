import { defineConfig } from 'vitest/config';

/** These tests need `npm run build` first, so `npm test` leaves them to `npm run test:built`. */
export default defineConfig({
  test: { include: ['tests/built/*.test.ts'], testTimeout: 1_200_000, hookTimeout: 120_000 },
});
