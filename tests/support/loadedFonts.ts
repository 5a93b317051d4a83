import { beforeAll } from 'vitest';

/** What screens, notes and code are written in. */
const fonts = ['1em "Inter Variable"', 'italic 1em "Inter Variable"', '1em "JetBrains Mono Variable"'];

// Runs before each test file of the page. Letters change their size when a font comes, and all that was measured moves.
beforeAll(() => Promise.all(fonts.map((font) => document.fonts.load(font))));
