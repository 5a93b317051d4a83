import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findBrowser } from './scripts/browser.mjs';

/** Every package that page code imports: one that is missing here reloads the page in the middle of a test run. */
const usedByThePage = [
  'preact',
  'preact/hooks',
  'preact/jsx-runtime',
  'preact/jsx-dev-runtime',
  '@preact/signals',
  '@codemirror/state',
  '@codemirror/view',
  '@codemirror/commands',
  '@codemirror/language',
  '@codemirror/search',
  '@codemirror/autocomplete',
  '@codemirror/lang-markdown',
  '@codemirror/lang-css',
  '@codemirror/lang-html',
  '@codemirror/lang-javascript',
  '@codemirror/lang-json',
  '@codemirror/lang-yaml',
  '@codemirror/legacy-modes/mode/properties',
  '@codemirror/legacy-modes/mode/shell',
  '@codemirror/legacy-modes/mode/toml',
  '@lezer/highlight',
  '@lezer/markdown',
  '@noble/hashes/sha2.js',
  '@noble/hashes/utils.js',
  'dompurify',
  'mermaid',
  'perfect-freehand',
  'pdfjs-dist/legacy/build/pdf.mjs',
  'yjs',
  'y-codemirror.next',
  'y-protocols/awareness',
  'y-protocols/sync',
  'lib0/buffer',
  'lib0/decoding',
  'lib0/encoding',
  '@dagrejs/dagre',
  '@e965/xlsx',
  '@borgar/fx',
  '@formulajs/formulajs',
  'axe-core',
  'node-diff3',
  'yaml',
];

/** CodeMirror takes what Android's keyboards write from an `EditContext`, and knows the system by this name. */
const androidName = 'Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/156.0.0.0 Mobile';

/**
 * The browser's window is as large as its pages. In one of 800 x 600, Chromium (seen in 156) may give a larger page no
 * more room than that: further down a page can't refuse touches, and what a finger carries stays while the page scrolls.
 */
const windowSize = { width: 1280, height: 1000 };

export default defineConfig({
  publicDir: 'static',
  optimizeDeps: { include: usedByThePage },
  test: {
    // The browser and the server of modules need cores, too.
    maxWorkers: '60%',
    // A busy machine takes seconds for a screen's script. Only a test that fails waits this long.
    testTimeout: 180_000,
    hookTimeout: 180_000,
    expect: { poll: { timeout: 60_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: 'host',
          environment: 'node',
          setupFiles: ['tests/support/longWaits.ts'],
          include: ['host/{core,server}/**/*.test.ts', 'scripts/**/*.test.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'page',
          include: ['{src,host/app,tests/page,tests/support}/**/*.test.{ts,tsx}'],
          setupFiles: [
            'tests/support/clearStorage.ts',
            'tests/support/loadedFonts.ts',
            'tests/support/longWaits.ts',
            'tests/support/steadyTyping.ts',
          ],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              launchOptions: {
                executablePath: findBrowser(),
                args: [`--window-size=${windowSize.width},${windowSize.height}`],
              },
              contextOptions: {
                viewport: windowSize,
                hasTouch: true,
                ...(process.env.ANDROID && { userAgent: androidName }),
              },
            }),
            instances: [{ browser: 'chromium', viewport: { width: 390, height: 844 } }],
          },
        },
      },
    ],
  },
});
